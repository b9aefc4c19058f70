/*
 * Moves a pointer and its number along the value bar. `init` comes first, as it stores the range
 * and bar width that turn a value into a place. Each `refresh` then either jumps or starts a
 * glide, which runs on frame events and `wallTime`, and, if the number counts, an interval beside
 * it. Both write `_value`, which the next `refresh` starts from.
 */
import { down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import { SALInterface } from '../../../sal/SALInterface';
import { wallTime } from '../../../sal/wallTime';
import type { BarCursor } from '../../file/valueBarRecord';
import type { CursorLook } from './barLook';

const TEXT = 1;
const PICTURE = 2;
const HIDDEN = 0;
const COUNTING = 1;
/** Milliseconds. */
const TICK = 20;
const SHORT_GLIDE = 100;

interface Glide {
  start: number;
  duration: number;
  /** Fractions of the screen. */
  from: number;
  to: number;
  value: number;
}

/** Stands on the bar at the current value, with the number, and glides to the next one. */
export class ProgressCursorView extends LSprite {
  /** Whether it takes its time. */
  isShowAni = true;
  private _label = new LText();
  private _look!: CursorLook;
  private _cursor!: BarCursor;
  private _min = 0;
  private _max = 0;
  /** Of the bar, in screen pixels. */
  private _barWidth = 0;
  /** Where cursor and number stand; the count moves it on. */
  private _value = 0;
  /**
   * Set just as long as `_move` listens for frames, so `_move` can read it without a check.
   */
  private _glide: Glide | null = null;
  private _interval: number | undefined;

  init(
    cursor: BarCursor,
    look: CursorLook,
    max: number,
    min: number,
    barWidth: number,
    startValue: number,
  ): void {
    // Stored before the parts are built, since `_addLabel`, `_addCursor` and `_placeOf` read these
    // fields.
    this._cursor = cursor;
    this._look = look;
    this._max = max;
    this._min = min;
    this._barWidth = barWidth;
    this._value = startValue;
    this._addLabel();
    this._addCursor();
    this.x = this._placeOf(startValue);
  }

  /** The speed is in milliseconds for each pixel of the screen. */
  refresh(value: number, speedTime: number, isQuick = false): void {
    // After a glide cut short, the cursor goes back to the place of `_value`, so that adding `way`
    // to `x` below ends exactly at the new value's place.
    if (this._glide) {
      this._endGlide();
      this.x = this._placeOf(this._value);
    }
    const way = this._placeOf(value) - this._placeOf(this._value);
    // `way` is a fraction of the screen, hence the width: at 2 ms a pixel, a way of 0.25 on 800
    // pixels takes 400 ms.
    const duration = this.isShowAni ? Math.abs(speedTime * way * WindowStatic.SCREEN_WIDTH) : SHORT_GLIDE;
    const to = this.x + way;
    this._endCount();
    const isCounted = this._cursor.cursor_show_number === COUNTING;
    if (isQuick) {
      this.x = to;
      this._value = value;
      if (isCounted) this._label.text = String(value);
      return;
    }
    this._glide = { start: wallTime(), duration, from: this.x, to, value };
    this.addEventListener(LSprite.ENTER_FREAM, this._move, this);
    if (isCounted) this._countTo(value, duration);
  }

  override dispose(): void {
    if (this._isDispose) return;
    // The interval runs apart from the frame events and would go on writing to the label.
    this._endCount();
    super.dispose();
  }

  private _addLabel(): void {
    const { color, text_size, y } = this._look.label;
    const label = this._label;
    label.textSize = Math.floor(text_size * WindowStatic.BASE_RATIO_SCALE);
    label.textColor = color;
    label.text = String(this._value);
    label.setAnchor(0.5, 0);
    label.y = down(y);
    label.visible = this._cursor.cursor_show_number !== HIDDEN;
    this.addChild(label);
  }

  private _addCursor(): void {
    const { cursor_style_type, cursor_style_value = '', cursor_color = '#ffffff' } = this._cursor;
    const { curson_sprite, curson_character_y } = this._look;
    if (cursor_style_type === TEXT) {
      const text = new LText();
      text.textSize = Math.floor(curson_sprite.text_size * WindowStatic.BASE_RATIO_SCALE);
      text.textColor = cursor_color;
      text.text = cursor_style_value;
      text.setAnchor(0.5, 0);
      text.y = down(curson_character_y);
      this.addChild(text);
      return;
    }
    if (cursor_style_type !== PICTURE) return;
    const picture = new LSprite();
    picture.setAnchor(0.5, 0);
    picture.scale = WindowStatic.BASE_RATIO_SCALE;
    picture.addEventListener(LSprite.LOAD_COMPLETE, () => {
      picture.y = down(curson_sprite.y);
    });
    // Set after the listener, so that even a load that completes at once is heard.
    picture.src = cursor_style_value;
    this.addChild(picture);
  }

  /**
   * With a range of 0 to 200, a bar of 600 pixels and a screen of 750, the value 50 gives 0.25 *
   * 600 / 750 = 0.2. Values out of range aren't held back and land beyond the bar; `_max` must
   * differ from `_min`.
   */
  private _placeOf(value: number): number {
    const share = (value - this._min) / (this._max - this._min);
    return (share * this._barWidth) / WindowStatic.SCREEN_WIDTH;
  }

  private _move(): void {
    const { start, duration, from, to, value } = this._glide!;
    const elapsed = wallTime() - start;
    if (elapsed < duration) {
      this.x = from + ((to - from) * elapsed) / duration;
      return;
    }
    this._endGlide();
    this.x = to;
    this._value = value;
  }

  private _endGlide(): void {
    this._glide = null;
    this.removeEventListener(LSprite.ENTER_FREAM, this._move, this);
  }

  private _endCount(): void {
    SALInterface.SAL_clearInterval(this._interval);
    this._interval = undefined;
  }

  /** The number comes along in whole steps; it's exact at the end. */
  private _countTo(value: number, duration: number): void {
    // From 0 to 100 in 200 ms the step is 10. The ninth tick shows 90 and sees that the next would
    // reach 100, so the tenth writes the exact value. With a duration of 0 the step is unusable,
    // but the first tick ends the count before adding it.
    const step = ((value - this._value) / duration) * TICK;
    let elapsed = 0;
    let isLast = false;
    this._interval = SALInterface.SAL_setInterval(() => {
      elapsed += TICK;
      if (elapsed >= duration || isLast) {
        this._endCount();
        this._value = value;
        this._label.text = String(value);
        return;
      }
      this._value += step;
      const next = this._value + step;
      isLast = step > 0 ? next >= value : step < 0 && next <= value;
      this._label.text = String(Math.floor(this._value));
    }, TICK);
  }
}
