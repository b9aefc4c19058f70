import { actAnew } from '../../../root/actAnew';
import type { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import { NqModel } from '../../NqModel';
import { Side } from './speakerSides';

/** How far beside his place a speaker waits, in widths of the screen; in recordings he comes from close by. */
const OUTSIDE = 1;
const CLOSE_BY = 0.2;

/** A speaker's way to his place, from beyond the edge of the screen on his side, and back. */
export class SpeakerWalk {
  private _isIn = false;
  private _hasArrived = false;

  constructor(
    private readonly _speaker: LSprite,
    private readonly _side: Side,
  ) {
    _speaker.x = this._outside;
  }

  /** Whether he is in his place, or comes. */
  get isIn(): boolean {
    return this._isIn;
  }

  get hasArrived(): boolean {
    return this._hasArrived;
  }

  /** Comes in, in milliseconds. */
  enter(time: number): void {
    const speaker = this._speaker;
    this._isIn = true;
    speaker.x = this._outside;
    speaker.visible = true;
    const arrive = () => {
      this._hasArrived = this._isIn;
    };
    actAnew(speaker, end => speaker.moveTo(0, speaker.y, time, end), arrive);
  }

  /** Leaves, in milliseconds. */
  leave(time: number): void {
    const speaker = this._speaker;
    this._isIn = false;
    this._hasArrived = false;
    const hide = () => {
      if (!this._isIn) speaker.visible = false;
    };
    actAnew(speaker, end => speaker.moveTo(this._outside, speaker.y, time, end), hide);
  }

  private get _outside(): number {
    const way = NqCommon.model === NqModel.RECORD ? CLOSE_BY : OUTSIDE;
    return this._side === Side.RIGHT ? way : -way;
  }
}
