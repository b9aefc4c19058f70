import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import { ProgressAnimVo } from './ProgressAnimVo';

/** Design pixels by the length of the number; longer ones have the last size. */
const SIZES = [48, 48, 48, 35, 30, 25];
const FIRST_SIZE = 50;
/** While a number beyond the thousand counts. */
const COUNTING_SIZE = 30;
const UNITS = ['', 'K', 'M', 'B'];

/** How a name of so many characters is broken into lines, and the size of its letters. */
const NAMES: readonly [lines: readonly number[], size: number][] = [
  [[], 50],
  [[1], 50],
  [[2], 40],
  [[3], 30],
  [[2, 2], 30],
  [[3, 2], 26],
  [[3, 3], 26],
  [[3, 2], 26],
];

/** In the middle of the gauge: a number that rolls to its new value, or a name. */
export class ProgressText extends LText {
  /** What is shown, when it's a number. */
  currentNum = 0;
  private _waiting: ProgressAnimVo[] = [];
  private _count: ProgressAnimVo | null = null;
  private _centerX = 0;
  private _centerY = 0;

  constructor() {
    super();
    this.textSize = FIRST_SIZE * WindowStatic.BASE_RATIO_SCALE;
    this.textColor = [255, 255, 255, 255];
    this.setNumber(0);
  }

  /** Takes fractions of the screen. */
  setCenter(x: number, y: number): void {
    this._centerX = x;
    this._centerY = y;
    this._center();
  }

  setNumber(number: number): void {
    this._stop();
    this.setNum(number);
    this.textSize = this.getNumFontSize(this.text.length);
    this._center();
  }

  /** Leaves size and place as they are. */
  setNum(number: number): void {
    this.currentNum = number;
    this.text = this.analysisNumber(number);
  }

  /** Prepares a count from the number on show. */
  setAnim(end: number): void {
    this._stop();
    const start = this.currentNum;
    const isLong = Math.max(Math.abs(end), Math.abs(start)) >= 1000;
    this.textSize = isLong
      ? COUNTING_SIZE * WindowStatic.BASE_RATIO_SCALE
      : this.getNumFontSize(this.analysisNumber(end).length);
    this._waiting.push(new ProgressAnimVo(start, end));
  }

  exeAnim(): void {
    this._stop();
    this._count = this._waiting.shift() ?? null;
    if (this._count) this.addEventListener(LText.ENTER_FREAM, this.runNumAnim, this);
  }

  /** One frame of the count. */
  runNumAnim(): void {
    const count = this._count;
    if (!count) return;
    this.setNum(count.getNextNum());
    if (count.isEnd) {
      this.exeAnim();
      if (!this._count) this.textSize = this.getNumFontSize(this.text.length);
    }
    this._center();
  }

  setText(text: unknown): void {
    const name = String(text);
    if (name === this.text) return;
    const [lengths, size] = NAMES[Math.min(name.length, NAMES.length - 1)];
    const [first = 0, second = 0] = lengths;
    const lines = [name.slice(0, first), name.slice(first, first + second)];
    const isCut = name.length > first + second;
    this.text = lines.join('\n').trimEnd() + (isCut ? '...' : '') || ' ';
    this.textSize = size * WindowStatic.BASE_RATIO_SCALE;
    this._center();
  }

  /** At most four digits: 12345 is "12.3K". Digits are cut off, never rounded. */
  analysisNumber(number: number): string {
    const sign = number <= -1 ? '-' : '';
    const digits = String(Math.trunc(Math.abs(number)));
    const unit = Math.min(Math.floor((digits.length - 1) / 3), UNITS.length - 1);
    if (unit <= 0) return sign + digits;
    const whole = digits.length - unit * 3;
    const decimal = digits[whole] === '0' ? '' : `.${digits[whole]}`;
    return sign + digits.slice(0, whole) + decimal + UNITS[unit];
  }

  /** In screen pixels, for a number of so many characters. */
  getNumFontSize(length: number): number {
    return SIZES[Math.min(length, SIZES.length) - 1] * WindowStatic.BASE_RATIO_SCALE;
  }

  private _stop(): void {
    this._count = null;
    this.removeEventListener(LText.ENTER_FREAM, this.runNumAnim, this);
  }

  private _center(): void {
    this.x = this._centerX - this.width / 2 / WindowStatic.SCREEN_WIDTH;
    this.y = this._centerY - this.height / 2 / WindowStatic.SCREEN_HEIGHT;
  }
}
