/*
 * Builds a value bar from its record and its look, then moves the filling and the cursor to the
 * values it is given. `init` has to come before `refresh`, since it sets the limits, makes the
 * sections and puts the settled value at the start. `refresh` passes the filling from one section
 * to its neighbour through callbacks until there is none left, and only then settles the value.
 * Sections report their heights in the same way, and the last report lines them up.
 */
import { across, down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { findLastIndex } from '../../../utils/lists';
import type { BarSections, ValueBarRecord } from '../../file/valueBarRecord';
import type { BarLook, TrackLook } from './barLook';
import { ProgressCursorView } from './ProgressCursorView';
import { ProgressItem } from './ProgressItem';
import { ProgressMarkItem } from './ProgressMarkItem';
import { ProgressSectionItem } from './ProgressSectionItem';

const SHOWN = 1;
const HIDDEN = 0;
const FROM_POSITION = 2;

/** The value bar itself: its sections from the smaller limit to the larger one, its scale and its cursor. */
export class ProgressView extends LSprite {
  private _bar!: ValueBarRecord;
  private _look!: TrackLook;
  private _min = 0;
  private _max = 0;
  /** The value that the filling has settled on. */
  private _value = 0;
  private _isShowAni = true;
  /** By the places of their sections; one without room is missing. */
  private readonly _items = new Map<number, ProgressItem>();
  /**
   * Sections with room. `_countReady` waits for this many reports.
   */
  private _sectionCount = 0;
  private _readyCount = 0;
  private readonly _cursor = new ProgressCursorView();
  private _bounds?: ProgressSectionItem;
  private _onReady?: (extraHeight: number) => void;
  /**
   * Waits for the filling to settle. A refresh without a callback of its own leaves it in place.
   */
  private _onDone: (() => void) | null = null;

  /** Calls back when all sections have their height, with what that is more than described; in screen pixels. */
  init(bar: ValueBarRecord, { progressView }: BarLook, onReady?: (extraHeight: number) => void): void {
    this._bar = bar;
    this._look = progressView;
    this._onReady = onReady;
    const { value_area, section_area, animation_area } = bar;
    const limits = [Number(value_area.min_value), Number(value_area.max_value)];
    this._min = Math.min(...limits);
    this._max = Math.max(...limits);
    // Only an explicit 0 turns the animation off; a missing status leaves it on.
    this._isShowAni = animation_area.value_change_animation_status !== HIDDEN;
    this.x = across(progressView.x);
    this.y = down(progressView.progressCurson.y);
    // The sections come first, because `_addItems` also sets `_value`, which `_addCursor` passes
    // on as the cursor's start.
    this._addItems();
    this._addCursor();
    if (value_area.mark_status === SHOWN) this._addScale();
    if (section_area.section_value_mark_status === SHOWN) this._addBounds(section_area);
    if (value_area.init_pos_type === FROM_POSITION) this._addStart();
  }

  /** Goes to a value. Whoever asks for the next one waits for the callback. */
  refresh(value: number, done?: () => void, isQuick = false): void {
    if (done) this._onDone = done;
    // Sections with room, from left to right. These indexes are not the keys of the map, which
    // keep the places in the record.
    const items = [...this._items.values()];
    const isInside = (item: ProgressItem) => item.minValue <= this._value && this._value <= item.maxValue;
    // On a bound two sections hold the value and the right one is taken. Going up, it is the one
    // to fill; going down, the chain passes from it to its left neighbour.
    const first = Math.max(findLastIndex(items, isInside), 0);
    const direction = value < this._value ? -1 : 1;
    const { animation_speed } = this._look;
    // With sections 0 to 50 and 50 to 100, the way from 20 to 80 runs `fill(0)`, `fill(1)` and
    // `fill(2)`, which finds no section and settles. Downwards it ends at `fill(-1)`. Sections
    // beyond the target are asked too, with the same value.
    const fill = (at: number) => {
      if (items[at]) {
        items[at].refresh(value, animation_speed, () => fill(at + direction), isQuick);
        return;
      }
      this._value = value;
      const callBack = this._onDone;
      // Cleared before the call, so that the callback may start another refresh with a callback of
      // its own.
      this._onDone = null;
      callBack?.();
    };
    this._cursor.refresh(value, animation_speed, isQuick);
    fill(first);
  }

  /**
   * The index is the section's place in the record. A section without room has no entry, and its
   * name is ignored.
   */
  refreshSectionName(index: number, name: string): void {
    this._items.get(index)?.showName(name);
  }

  /**
   * Kept within the limits: with 0 to 100, a start of 150 becomes 100.
   */
  private get _startValue(): number {
    const { init_pos_type, init_pos } = this._bar.value_area;
    const start = init_pos_type === FROM_POSITION ? Number(init_pos) : this._min;
    return Math.min(Math.max(start, this._min), this._max);
  }

  /** Each section ends at its bound, the last one with the bar; one that's pushed out of the bar isn't drawn. */
  private _addItems(): void {
    const { section_list, section_length } = this._bar.section_area;
    const range = this._max - this._min;
    const bounds = section_list.slice(0, section_length).map(({ section_value }, at) => {
      const isLast = at === section_length - 1;
      return isLast ? this._max : Math.min(Math.max(Number(section_value), this._min), this._max);
    });
    // With limits 50 and 100, the bounds 40, 70 and 100 become 50, 70 and 100, and the spans 0, 20
    // and 30. The first section is left out, and on a bar of 780 pixels the others get 312 and
    // 468.
    const spans = bounds.map((bound, at) => bound - (bounds[at - 1] ?? this._min));
    // Counted before the sections are made, so that one that is ready early isn't taken for the
    // last.
    this._sectionCount = spans.filter(span => span > 0).length;
    this._value = this._startValue;
    const { BASE_RATIO_SCALE, SCREEN_WIDTH } = WindowStatic;
    const { maxWidth, maxHeight, progressItem } = this._look;
    let left = 0;
    let minNum = this._min;
    for (const [at, span] of spans.entries()) {
      if (span <= 0) continue;
      const item = new ProgressItem();
      const itemWidth = maxWidth * (span / range) * BASE_RATIO_SCALE;
      this.addChild(item);
      this._items.set(at, item);
      // `left` is in screen pixels, but places of sprites are fractions of the screen.
      item.x = left / SCREEN_WIDTH;
      item.y = down(progressItem.y);
      const place = {
        minNum,
        maxNum: minNum + span,
        left,
        itemWidth,
        itemHeight: maxHeight * BASE_RATIO_SCALE,
        startValue: this._value,
        isShowAni: this._isShowAni,
        isShowText: this._bar.section_area.section_name_mark_status !== HIDDEN,
        hasBounds: this._bar.section_area.section_value_mark_status === SHOWN,
      };
      item.init(section_list[at], this._look, place, () => this._countReady());
      left += itemWidth;
      minNum += span;
    }
  }

  private _addCursor(): void {
    const { progressCurson, maxWidth } = this._look;
    const barWidth = maxWidth * WindowStatic.BASE_RATIO_SCALE;
    const cursor = this._cursor;
    cursor.isShowAni = this._isShowAni;
    this.addChild(cursor);
    // The larger limit goes before the smaller one, here as in both calls of `initMark`.
    cursor.init(this._bar.cursor_area, progressCurson, this._max, this._min, barWidth, this._value);
  }

  private _addScale(): void {
    const { mark_type, mark_section_value } = this._bar.value_area;
    const scale = new ProgressMarkItem(this._look);
    scale.initMark(this._max, this._min, mark_type, mark_section_value);
    this.addChild(scale);
  }

  private _addBounds(sections: BarSections): void {
    this._bounds = new ProgressSectionItem(this._look);
    this._bounds.initMark(sections, this._max, this._min);
    this.addChild(this._bounds);
  }

  private _addStart(): void {
    const { startSectionItem, maxWidth } = this._look;
    const { width, height, color, y } = startSectionItem;
    const { BASE_RATIO_SCALE } = WindowStatic;
    const mark = new LSprite();
    mark.drawRect(width * BASE_RATIO_SCALE, height * BASE_RATIO_SCALE, color);
    const share = (Number(this._bar.value_area.init_pos) - this._min) / (this._max - this._min);
    // Half the mark's width is taken off, so that its middle stands on the value: a start of 50
    // between 0 and 100 lies at half the bar.
    mark.x = share * across(maxWidth) - across(width) / 2;
    mark.y = down(y);
    this.addChild(mark);
  }

  /** Sections of different heights stand in a line. */
  private _countReady(): void {
    // A section may report after the bar is disposed; nothing is moved or called back then.
    if (this._isDispose || ++this._readyCount < this._sectionCount) return;
    const items = [...this._items.values()];
    const { SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    const tallest = Math.max(...items.map(({ itemHeight }) => itemHeight));
    for (const item of items) {
      // The tallest section keeps its upper edge and the others move down by half the difference:
      // beside one of 100 pixels, one of 30 moves by 35.
      item.y = down(this._look.progressItem.y) + (tallest - item.itemHeight) / 2 / SCREEN_HEIGHT;
    }
    const extraHeight = tallest - this._look.maxHeight * BASE_RATIO_SCALE;
    // The tallest section grows downwards from its upper edge, so the bounds go down by the whole
    // extra height and not by half.
    if (this._bounds && extraHeight) this._bounds.y += extraHeight / SCREEN_HEIGHT;
    this._onReady?.(extraHeight);
  }
}
