import type { MaybeElement } from '../../../../../host/HostApi';
import { down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import { SALInterface } from '../../../sal/SALInterface';
import { wallTime } from '../../../sal/wallTime';
import type { BarSection } from '../../file/valueBarRecord';
import type { TrackLook } from './barLook';

const COLOUR = 1;
/** What a name leaves free at the ends of its section, in design pixels: more where a bound may stand beside it. */
const NAME_MARGIN = 6;
const BOUND_MARGIN = 36;
/** The height of its line, as a multiple of its letters'. */
const LINE = 1.25;

/** Where a section lies: its values, and its place and size in screen pixels. */
export interface SectionPlace {
  minNum: number;
  maxNum: number;
  /** From the bar's left end. */
  left: number;
  itemWidth: number;
  itemHeight: number;
  /** The value that the bar fills from. */
  startValue: number;
  isShowAni: boolean;
  isShowText: boolean;
  /** The section's bounds are written below it. */
  hasBounds: boolean;
}

/** The filled part reaches so far right of its anchor, or left of it when negative; in pixels of the section. */
interface Filling {
  anchor: number;
  reach: number;
}

interface Change {
  start: number;
  duration: number;
  from: number;
  to: number;
}

/**
 * A section of the value bar. Ground and filling are drawn as if they went on to both ends of the bar; the section cuts
 * out its own part.
 */
export class ProgressItem extends LSprite {
  itemHeight = 0;
  private readonly _ground = new LSprite();
  private readonly _top = new LSprite();
  private readonly _name = new LText();
  private _section!: BarSection;
  private _look!: TrackLook;
  private _place!: SectionPlace;
  /** What the filling leaves free at the ends of the bar, above and below; in screen pixels. */
  private _inset = 0;
  private _topHeight = 0;
  private _filling: Filling = { anchor: 0, reach: 0 };
  private _change: Change | null = null;
  private _done: (() => void) | null = null;

  get minValue(): number {
    return this._place.minNum;
  }

  get maxValue(): number {
    return this._place.maxNum;
  }

  /** Calls back once the section has its height: at once, unless its ground is a picture. */
  init(section: BarSection, look: TrackLook, place: SectionPlace, ready: () => void): void {
    this._section = section;
    this._look = look;
    this._place = place;
    for (const part of [this._ground, this._top, this._name]) this.addChild(part);
    this.reSetHeight(place.itemHeight);
    this._initTop();
    this._initName();
    this._drawGround(ready);
  }

  /** Fills the section as the value wants it; the speed is in milliseconds for each pixel. */
  refresh(value: number, speed: number, done?: () => void, isQuick = true): void {
    if (done) this._done = done;
    const { anchor, reach } = this._fillingFor(value);
    this._filling.anchor = anchor;
    this._endChange();
    if (isQuick || !this._place.isShowAni) {
      this._finish(reach);
      return;
    }
    const from = this._filling.reach;
    this._change = { start: wallTime(), duration: speed * Math.abs(reach - from), from, to: reach };
    this.addEventListener(LSprite.ENTER_FREAM, this._grow, this);
  }

  reSetHeight(height: number): void {
    this.itemHeight = height;
    this._placeName();
    // One pixel over the next section, so that no seam shows between the two.
    this.resizeWidthHeight(this._place.itemWidth + 1, height + this._nameRoom);
  }

  /** One that is too long for its section is written smaller. */
  showName(name: string): void {
    const { _name } = this;
    const { BASE_RATIO_SCALE } = WindowStatic;
    const margin = this._place.hasBounds && this._nameRoom ? BOUND_MARGIN : NAME_MARGIN;
    const room = this._place.itemWidth - 2 * margin * BASE_RATIO_SCALE;
    const size = this._look.progressItem.name.text_size * BASE_RATIO_SCALE;
    _name.textSize = Math.floor(size);
    _name.text = name;
    if (_name.width > room) _name.textSize = Math.floor((size * room) / _name.width);
    this._placeName();
  }

  /** Its area follows as soon as it has its place. */
  protected override _createContainer(): MaybeElement {
    return SALInterface.SALShowContainer(1, 1);
  }

  /** Below the section, in screen pixels; none where names stand on it. */
  private get _nameRoom(): number {
    const { below, text_size } = this._look.progressItem.name;
    return below === undefined ? 0 : (below + text_size * LINE) * WindowStatic.BASE_RATIO_SCALE;
  }

  private _placeName(): void {
    const { _name, _nameRoom } = this;
    const { text_size } = this._look.progressItem.name;
    const line = text_size * LINE * WindowStatic.BASE_RATIO_SCALE;
    const middle = _nameRoom ? this.itemHeight + _nameRoom - line / 2 : this._place.itemHeight / 2;
    _name.x = (this._place.itemWidth - _name.width) / 2 / WindowStatic.SCREEN_WIDTH;
    _name.y = (middle - _name.height / 2) / WindowStatic.SCREEN_HEIGHT;
  }

  private get _barWidth(): number {
    return this._look.maxWidth * WindowStatic.BASE_RATIO_SCALE;
  }

  private _drawGround(ready: () => void): void {
    const ground = this._ground;
    const { section_bottom_style_type: type, section_bottom_style_value: style } = this._section;
    const { itemHeight, left } = this._place;
    ground.x = -left / WindowStatic.SCREEN_WIDTH;
    if (type === COLOUR) {
      ground.drawBorderRadiusRect(itemHeight / 2, this._barWidth, itemHeight, style);
      ready();
      return;
    }
    ground.scale = WindowStatic.BASE_RATIO_SCALE;
    ground.addEventListener(LSprite.LOAD_COMPLETE, () => {
      if (!ground.height) return;
      this.reSetHeight(ground.height * WindowStatic.BASE_RATIO_SCALE);
      ready();
    });
    ground.src = String(style);
  }

  private _initTop(): void {
    const { section_top_style_type: type, section_top_style_value: style } = this._section;
    const { BASE_RATIO_SCALE } = WindowStatic;
    const top = this._top;
    top.visible = false;
    if (type === COLOUR) {
      const { diff } = this._look.progressItem;
      this._inset = diff * BASE_RATIO_SCALE;
      this._topHeight = this._look.maxHeight * BASE_RATIO_SCALE - 2 * this._inset;
      top.y = down(diff);
      return;
    }
    top.scale = BASE_RATIO_SCALE;
    top.addEventListener(LSprite.LOAD_COMPLETE, () => {
      this._topHeight = top.height;
      this._drawTop();
    });
    top.src = String(style);
  }

  private _initName(): void {
    this._name.textColor = this._look.progressItem.name.text_color;
    this._name.visible = this._place.isShowText;
    this.showName(this._section.section_name);
  }

  /** The bar is filled between the start value and the current one. */
  private _fillingFor(value: number): Filling {
    const { minNum, maxNum, itemWidth, startValue } = this._place;
    const within = (number: number) => Math.min(Math.max(number, minNum), maxNum);
    const placeOf = (number: number) => ((within(number) - minNum) / (maxNum - minNum)) * itemWidth;
    const anchor = placeOf(startValue);
    return { anchor, reach: placeOf(value) - anchor };
  }

  private _grow(): void {
    const { start, duration, from, to } = this._change!;
    const elapsed = wallTime() - start;
    if (elapsed >= duration) {
      this._endChange();
      this._finish(to);
      return;
    }
    this._filling.reach = from + ((to - from) * elapsed) / duration;
    this._drawTop();
  }

  private _endChange(): void {
    this._change = null;
    this.removeEventListener(LSprite.ENTER_FREAM, this._grow, this);
  }

  private _finish(reach: number): void {
    this._filling.reach = reach;
    this._drawTop();
    const done = this._done;
    this._done = null;
    done?.();
  }

  private _drawTop(): void {
    const { left, itemWidth } = this._place;
    const { anchor, reach } = this._filling;
    const barWidth = this._barWidth;
    const from = Math.max(Math.min(anchor, anchor + reach), this._inset - left);
    const to = Math.min(Math.max(anchor, anchor + reach), barWidth - this._inset - left);
    this._top.visible = to > from && this._topHeight > 0;
    if (!this._top.visible) return;
    if (this._section.section_top_style_type !== COLOUR) {
      this._cutPicture(from, to);
      return;
    }
    const isAtBorder = (place: number) => place > 0.5 - left && place < barWidth - left - 0.5;
    const goesOnLeft = from <= 0 && isAtBorder(0);
    const goesOnRight = to >= itemWidth && isAtBorder(itemWidth);
    this._drawPill(from, to, goesOnLeft, goesOnRight);
  }

  /** Ends are round, but where the filling goes on in the next section. */
  private _drawPill(from: number, to: number, goesOnLeft: boolean, goesOnRight: boolean): void {
    const { diff } = this._look.progressItem;
    const full = this._topHeight;
    const start = goesOnLeft ? from - full : from;
    const width = (goesOnRight ? to + full : to) - start;
    // A short one is a dot, which stays within the round end of the bar.
    const height = Math.min(full, width);
    this._top.drawBorderRadiusRect(height / 2, width, height, this._section.section_top_style_value);
    this._top.x = start / WindowStatic.SCREEN_WIDTH;
    this._top.y = down(diff) + (full - height) / 2 / WindowStatic.SCREEN_HEIGHT;
  }

  private _cutPicture(from: number, to: number): void {
    const { BASE_RATIO_SCALE, SCREEN_WIDTH } = WindowStatic;
    const start = (this._place.left + from) / BASE_RATIO_SCALE;
    this._top.clip(start, 0, (to - from) / BASE_RATIO_SCALE, this._topHeight);
    this._top.x = from / SCREEN_WIDTH;
  }
}
