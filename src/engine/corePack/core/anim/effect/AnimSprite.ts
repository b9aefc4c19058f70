import { LSprite } from '../../../../root/LSprite';
import { wallTime } from '../../../../sal/wallTime';
import type { AnimSpriteData } from './AnimSpriteData';
import type { ClickEffectFactory } from './ClickEffectFactory';

const NOT_YET = -1;

/** A sheet of frames, played once in wall time: fast-forward doesn't shorten it. Its factory takes it back then. */
export class AnimSprite extends LSprite {
  /** The frame on show. */
  curIndex = NOT_YET;
  /** When the first frame came up, in milliseconds; 0 before. */
  startTime = 0;
  private _frameData: AnimSpriteData | null = null;
  /** How long a frame stays, in milliseconds. */
  private _time = 1000;

  constructor(private readonly _factory: ClickEffectFactory) {
    super();
  }

  setData(frameData: AnimSpriteData): void {
    this._frameData = frameData;
    this._time = 1000 / frameData.frame_rate;
  }

  play(): void {
    this.addEventListener(LSprite.ENTER_FREAM, this.enterFrame, this);
  }

  enterFrame(): void {
    const sheet = this._frameData;
    if (!sheet) return;
    const now = wallTime();
    if (this.startTime === 0) this.startTime = now;
    else if (now - this.startTime < this._time * this.curIndex) return;
    this.curIndex++;
    if (this.curIndex >= sheet.imageNum) {
      this.finish();
      return;
    }
    if (this.curIndex === 0) this.src = sheet.src;
    this.clip(...this.getRectByIndex(this.curIndex));
  }

  /** The rectangle of a frame in the sheet: x, y, width, height. */
  getRectByIndex(index: number): [number, number, number, number] {
    const { column, w, h, space } = this._frameData!;
    return [(index % column) * (w + space), Math.floor(index / column) * (h + space), w, h];
  }

  /** Leaves the screen, to be played again later. */
  finish(): void {
    this.curIndex = NOT_YET;
    this.startTime = 0;
    this._frameData = null;
    this.src = '';
    this.removeAllListener();
    this.parent?.removeChild(this, false);
    this.parent = null;
    this._factory.recoveryEffect(this);
  }
}
