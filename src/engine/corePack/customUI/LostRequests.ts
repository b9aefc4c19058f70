import { SALInterface } from '../../sal/SALInterface';
import type { ErrorRequest } from '../../utils/ErrorRequest';
import { NetworkMgr } from '../../utils/NetworkMgr';
import { CoreMgr } from '../CoreMgr';
import { type Confirm, CoreObserver } from '../CoreObserver';
import { ParseGameView } from '../ParseGameView';

// Milliseconds until they are sent again by themselves
/** A reader goes on without a network. */
const PUT_OFF = 30_000;
/** The page shows no questions. */
const UNSEEN = 3000;
/** Frames that the story stands still before the reader is asked: chapters change in less. */
const STANDSTILL = 120;

/**
 * The requests that found no connection. They are kept until they have been sent again: a command of the story may wait
 * for one of them.
 */
export class LostRequests {
  private _requests: ErrorRequest[] = [];
  private _question?: Confirm;
  private _isPutOff = false;
  private _hasIcon = false;
  private _timer?: number;
  private _stillFrames = 0;

  /** Shows an icon that sends them again, or takes it away; false while there is no place for it. */
  constructor(private readonly _showIcon: (isShown: boolean) => boolean) {}

  get isEmpty(): boolean {
    return this._requests.length === 0;
  }

  /** While there is something to read an icon is enough; a story that stands still asks. */
  keep(request: ErrorRequest): void {
    this._requests.push(request);
    const canWait = isStoryGoingOn();
    if (canWait && this._showIcon(true)) this._hasIcon = true;
    else this._ask(canWait);
    this._timer ??= SALInterface.SAL_setTimeout(() => this.sendAgain(), this._isUnseen ? UNSEEN : PUT_OFF);
  }

  /** Those that are lost once more are announced anew; until then nobody has to answer for them. */
  sendAgain(): void {
    for (const request of this._letGo()) request.reStart();
  }

  /** Counts the frames in which the story stands still. */
  step(): void {
    if (this.isEmpty) return;
    this._stillFrames = isStoryGoingOn() ? 0 : this._stillFrames + 1;
    if (this._stillFrames === STANDSTILL) this._ask(false);
  }

  /** Hands them over to whoever hears of lost requests next. */
  dispose(): void {
    for (const request of this._letGo()) NetworkMgr.instance.pushStack(request);
  }

  private _letGo(): ErrorRequest[] {
    SALInterface.SAL_clearTimeout(this._timer);
    this._timer = undefined;
    this._isPutOff = false;
    this._stillFrames = 0;
    this._showIcon(false);
    this._hasIcon = false;
    if (this._question) this._question.show = false;
    const requests = this._requests;
    this._requests = [];
    return requests;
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

  /** Whether the question reached nobody. */
  private get _isUnseen(): boolean {
    return this._question?.show === undefined && !this._hasIcon;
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
