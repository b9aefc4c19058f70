import type { ErrorRequest } from '../../utils/ErrorRequest';
import { CoreMgr } from '../CoreMgr';
import { type Confirm, CoreObserver } from '../CoreObserver';
import { ParseGameView } from '../ParseGameView';

/** Frames that the story stands still before the reader is asked: chapters change in less. */
const STANDSTILL = 120;

/**
 * Tells the reader of the requests that find no answer, until they have one: they are sent again by themselves, and at
 * once when he wants it.
 */
export class LostRequests {
  private readonly _requests = new Set<ErrorRequest>();
  private _question?: Confirm;
  private _isPutOff = false;
  private _stillFrames = 0;

  /** Shows an icon that sends them again, or takes it away; false while there is no place for it. */
  constructor(private readonly _showIcon: (isShown: boolean) => boolean) {}

  get isEmpty(): boolean {
    return this._requests.size === 0;
  }

  /** While there is something to read an icon is enough; a story that stands still asks after a moment. */
  keep(request: ErrorRequest): void {
    this._requests.add(request);
    if (isStoryGoingOn() && !this._showIcon(true)) this._ask(true);
  }

  /** Those that are lost once more are announced anew. */
  sendAgain(): void {
    const requests = [...this._requests];
    this.clear();
    for (const request of requests) request.reStart();
  }

  /** Counts the frames in which the story stands still. */
  step(): void {
    const hasStood = this._stillFrames > 0;
    this._stillFrames = isStoryGoingOn() ? 0 : this._stillFrames + 1;
    if (this.isEmpty) return;
    for (const request of this._requests) if (!request.isOpen) this._requests.delete(request);
    if (this.isEmpty) this.clear();
    else if (this._stillFrames >= STANDSTILL) this._ask(false);
    else if (hasStood && this._stillFrames === 0) this._goOn();
  }

  /** Nothing is left to tell of. */
  clear(): void {
    this._requests.clear();
    this._isPutOff = false;
    this._stillFrames = 0;
    this._showIcon(false);
    if (this._question) this._question.show = false;
  }

  /** The story has found what it waited for, and others are still missing. */
  private _goOn(): void {
    if (this._question && !this._question.rightCallBack) this._question.show = false;
    if (!this._showIcon(true)) this._ask(true);
  }

  private _ask(canWait: boolean): void {
    if (this._isTold(canWait)) return;
    if (this._question) this._question.show = false;
    const putOff = () => {
      this._isPutOff = true;
    };
    this._question = CoreObserver.instance.confirm(
      '提示',
      canWait ? '网络连接已断开' : '网络连接已断开,请检查网络后重试。',
      '重试',
      '',
      () => this.sendAgain(),
      canWait ? putOff : undefined,
    );
  }

  /** A question that can be closed isn't enough any more once the story stands still. */
  private _isTold(canWait: boolean): boolean {
    if (canWait && this._isPutOff) return true;
    return Boolean(this._question?.show && (canWait || !this._question.rightCallBack));
  }
}

/** Whether there is something to read meanwhile. */
function isStoryGoingOn(): boolean {
  return Boolean(CoreMgr.instance.core) && !ParseGameView.checkParseGame();
}
