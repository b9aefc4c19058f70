import { type Confirm, CoreObserver } from '../engine/corePack/CoreObserver';
import { SALInterface } from '../engine/sal/SALInterface';
import { upper } from '../engine/upper';
import type { ErrorRequest } from '../engine/utils/ErrorRequest';
import { NetworkMgr } from '../engine/utils/NetworkMgr';

/** How long a reader who goes on without a network is left alone, in milliseconds. */
const PUT_OFF = 30_000;

/** Keeps the requests that found no network, and asks the reader when to send them again. */
export class LostRequests {
  private _requests: ErrorRequest[] = [];
  private _question?: Confirm;
  private _isPutOff = false;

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
  }

  /** A question that can be closed isn't enough any more once the story stands still. */
  private _isTold(canWait: boolean): boolean {
    if (canWait && this._isPutOff) return true;
    return Boolean(this._question?.show && (canWait || !this._question.rightCallBack));
  }

  /** Those that are lost once more are announced anew; until then nobody has to answer for them. */
  private _sendAgain(): void {
    this._isPutOff = false;
    if (this._question) this._question.show = false;
    const requests = this._requests;
    this._requests = [];
    for (const request of requests) request.reStart();
  }

  /** A command of the story may wait for one of them: they are never given up. */
  private _putOff(): void {
    this._isPutOff = true;
    SALInterface.SAL_setTimeout(() => this._sendAgain(), PUT_OFF);
  }
}

/** Whether there is something to read meanwhile. */
function isStoryGoingOn(): boolean {
  const stage = upper.coreMgrFun!;
  return Boolean(stage.getCurrentCore()) && !stage.checkParseGame();
}
