import type { HostTouch } from '../../../../../host/HostApi';
import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { NqEvent } from '../common/NqEvent';
import { Nq } from '../components/Nq';
import { NqSprite } from './NqSprite';

const { LOAD_COMPLETE, PROGRESS_CHANGE, RESIZE } = NqEvent.UIEVENT;

/** A picture without a width would be shown whole. */
const NO_WIDTH = 0.001;

/** A track, how far it's filled, and a knob that the finger takes along. Its value goes from 0 to 1. */
export class NqProgressBar extends NqSprite {
  private readonly _bottomImg = new NqSprite();
  private readonly _topImg = new NqSprite();
  private readonly _cursor = new NqSprite();
  private readonly _maxNum = 1;
  private _currentNum?: number;

  constructor() {
    super();
    this.init();
  }

  init(): void {
    const parts = [this._bottomImg, this._topImg, this._cursor];
    let missing = parts.length;
    for (const part of parts) {
      part.touchEable = false;
      this.addChild(part);
      part.once(LOAD_COMPLETE, () => {
        if (--missing === 0) this.onCreated();
      });
    }
    this.touchDown(this._press, this);
    this.touchCancel(this._letGo, this);
  }

  /** All three pictures are there. */
  onCreated(): void {
    const { _topImg, height } = this;
    for (const part of [this._bottomImg, _topImg, this._cursor]) part.y = (height - part.height) / 2;
    // Its round ends keep their shape.
    const thickness = _topImg.height;
    _topImg.height = thickness;
    _topImg.ninePartNum = [thickness / 2, thickness / 2, 0, 0];
    this.changeProgress(this._currentNum);
    this.dispatch(RESIZE);
  }

  /** As it was last set, also beyond the ends. */
  get currentNum(): number | undefined {
    return this._currentNum;
  }

  set currentNum(value: Numeric) {
    this._currentNum = Number(value);
    this.changeProgress(this._currentNum);
  }

  get topSrc(): string {
    return this._topImg.src;
  }

  set topSrc(source: string) {
    this._topImg.src = source;
  }

  get bottomSrc(): string {
    return this._bottomImg.src;
  }

  set bottomSrc(source: string) {
    this._bottomImg.src = source;
  }

  get cursorSrc(): string {
    return this._cursor.src;
  }

  set cursorSrc(source: string) {
    this._cursor.src = source;
  }

  changeProgress(value = 0): void {
    const share = value > 0 ? Math.min(value / this._maxNum, 1) : 0;
    const reach = this._bottomImg.width * share;
    this._topImg.width = reach || NO_WIDTH;
    this._cursor.x = reach - this._cursor.width / 2;
    this.dispatch(PROGRESS_CHANGE);
  }

  /** Hears nothing of a finger that hasn't come down here, nor of the wheel, which drags what always hears moves. */
  private _press(): void {
    this._letGo();
    this.touchMove(this._drag, this);
    this.touchUp(this._drop, this);
  }

  private _drag({ x }: HostTouch): void {
    this.currentNum = (x / Nq.BaseScale - this.localToGlobal().x) / this._bottomImg.width;
  }

  private _drop(touch: HostTouch): void {
    this._drag(touch);
    this._letGo();
  }

  private _letGo(): void {
    this.removeTouchMove(this._drag, this);
    this.removeTouchUp(this._drop, this);
  }
}
