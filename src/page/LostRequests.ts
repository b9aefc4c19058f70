import { type Confirm, CoreObserver } from '../engine/corePack/CoreObserver';
import { SALInterface } from '../engine/sal/SALInterface';
import { upper } from '../engine/upper';
import type { ErrorRequest } from '../engine/utils/ErrorRequest';
import { NetworkMgr } from '../engine/utils/NetworkMgr';

// Milliseconds until lost requests are sent again by themselves
/** A reader goes on without a network. */
const PUT_OFF = 30_000;
/** The stage, on which somebody could be asked, isn't there yet, or shows no questions. */
const UNSEEN = 3000;

/** Keeps the requests that found no network, and asks the reader when to send them again. */
export class LostRequests {
  private _requests: ErrorRequest[] = [];
  private _question?: Confirm;
  private _isPutOff = false;
  private _timer?: number;

  watch(): void {
    NetworkMgr.instance.watchErrorRequest(request => this._add(request));
  }

  private _add(request: ErrorRequest): void {
    this._requests.push(request);
    const canWait = isStoryGoingOn();
    if (this._isTold(canWait)) return;
    if (this._question) this._question.show = false;
    this._question = CoreObserver.instance.confirm(
      '提示',
      canWait ? '网络连接已断开' : '网络连接已断开,请检查网络后重试。',
      '重试',
      '',
      () => this._sendAgain(),
      canWait ? () => this._putOff() : undefined,
    );
    if (!this._question.show) this._sendLater(UNSEEN);
  }

  /** A question that can be closed isn't enough any more once the story stands still. */
  private _isTold(canWait: boolean): boolean {
    if (canWait && this._isPutOff) return true;
    return Boolean(this._question?.show && (canWait || !this._question.rightCallBack));
  }

  /** Those that are lost once more are announced anew; until then nobody has to answer for them. */
  private _sendAgain(): void {
    SALInterface.SAL_clearTimeout(this._timer);
    this._timer = undefined;
    this._isPutOff = false;
    if (this._question) this._question.show = false;
    const requests = this._requests;
    this._requests = [];
    for (const request of requests) request.reStart();
  }

  /** A command of the story may wait for one of them: they are never given up. */
  private _putOff(): void {
    this._isPutOff = true;
    this._sendLater(PUT_OFF);
  }

  private _sendLater(delay: number): void {
    this._timer ??= SALInterface.SAL_setTimeout(() => this._sendAgain(), delay);
  }
}

/** Whether there is something to read meanwhile. */
function isStoryGoingOn(): boolean {
  const stage = upper.coreMgrFun;
  return Boolean(stage.getCurrentCore()) && !stage.checkParseGame();
}
