import { STATIC_RES } from '../../resources/STATIC_RES';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { SALInterface } from '../../sal/SALInterface';
import type { ErrorRequest } from '../../utils/ErrorRequest';
import { NetworkMgr } from '../../utils/NetworkMgr';
import { CoreMgr } from '../CoreMgr';
import { type Confirm, CoreObserver } from '../CoreObserver';
import { ParseGameView } from '../ParseGameView';

// Milliseconds until lost requests are sent again by themselves
/** A reader goes on without a network. */
const PUT_OFF = 30_000;
/** The page shows no questions. */
const UNSEEN = 3000;
/** Frames that the story stands still before the reader is asked: chapters change in less. */
const STANDSTILL = 120;

/** How far the icons begin before the menu button, which they surround, in design pixels. */
const SPINNER = { x: -29, y: -36 };
const RETRY = { x: -9, y: -11 };

/** Degrees a frame, and the angle from which on the wheel is slow. */
const FAST_TURN = 5;
const SLOW_TURN = 2;
const SLOW_FROM = 290;
const FULL_TURN = 360;

/**
 * Shows around the menu button that pictures are slow or that the connection was lost, and keeps the requests that
 * found none until they have been sent again.
 */
export class ErrorNetworkView extends LSprite {
  readonly restartBtn = new LSprite();
  readonly resAgainBtn = new LSprite();
  private _menuButton?: { x: number; y: number };
  private _isInit = false;
  /** What loads slowly, by the keys of `sendSlowNetWork`. */
  private readonly _slow: (number | string)[] = [];
  private _angle = 0;
  private _requests: ErrorRequest[] = [];
  private _question?: Confirm;
  private _isPutOff = false;
  private _timer?: number;
  private _stillFrames = 0;
  private readonly _onSlow = (id: number | string, state: unknown) => this.reciveSlowNetWork(id, state);
  private readonly _onLost = (request: ErrorRequest) => this.reciveErrorRequest(request);

  constructor() {
    super();
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    // The tap that sends again also goes on reading.
    this.mouseThrough = true;
    this.addEventListener(LSprite.CLICK, this.clickRestart, this);
    for (const icon of [this.restartBtn, this.resAgainBtn]) {
      icon.visible = false;
      icon.scale = WindowStatic.BASE_RATIO_SCALE;
      icon.addEventListener(LSprite.LOAD_COMPLETE, this._place, this);
      this.addChild(icon);
    }
    // At once: they can't be had any more when they are needed.
    this.restartBtn.src = STATIC_RES.get('engine/img/tryslow.png');
    this.resAgainBtn.src = STATIC_RES.get('engine/img/tryagain.png');
    NetworkMgr.instance.watchErrorRequest(this._onLost);
    NetworkMgr.instance.watchSlowNetWork(this._onSlow);
  }

  /** Takes the place of the menu button in design pixels, and its size once its picture is there. */
  setPosInfo(x: number, y: number, width: number, height: number): void {
    if (!width || !height) return;
    this._menuButton = { x, y };
    this._place();
  }

  /** State 0 ends a slow load, any other begins one. */
  reciveSlowNetWork(id: number | string, state: unknown): void {
    if (state === 0) {
      this.checkCloseStatus(id);
      return;
    }
    if (id !== '') this._slow.push(id);
    if (this._isInit && this._requests.length === 0) this.restartBtn.visible = true;
  }

  checkCloseStatus(id: number | string): void {
    const at = this._slow.indexOf(id);
    if (at >= 0) this._slow.splice(at, 1);
    if (this._slow.length > 0 || !this.restartBtn.visible) return;
    this.restartBtn.visible = false;
    this._angle = 0;
  }

  /** While there is something to read an icon is enough; a story that stands still asks. */
  reciveErrorRequest(request: ErrorRequest): void {
    this._requests.push(request);
    const canWait = isStoryGoingOn();
    if (canWait && this._isInit) {
      this.resAgainBtn.visible = true;
      this.mouseEnable = true;
    } else this._ask(canWait);
    // A command of the story may wait for one of them: they are never given up.
    this._timer ??= SALInterface.SAL_setTimeout(() => this._sendAgain(), this._isUnseen ? UNSEEN : PUT_OFF);
  }

  /** The tap that sends again. */
  clickRestart(): void {
    if (!this.restartBtn.visible) this._sendAgain();
  }

  override __update(): void {
    super.__update();
    if (this.restartBtn.visible) this._turn();
    if (this._requests.length === 0) return;
    this._stillFrames = isStoryGoingOn() ? 0 : this._stillFrames + 1;
    if (this._stillFrames === STANDSTILL) this._ask(false);
  }

  override dispose(): void {
    if (this._isDispose) return;
    const { observe } = NetworkMgr.instance;
    observe.removeWatch('errorrequest', this._onLost);
    observe.removeWatch('slownetwork', this._onSlow);
    SALInterface.SAL_clearTimeout(this._timer);
    if (this._question) this._question.show = false;
    const requests = this._requests;
    super.dispose();
    for (const request of requests) NetworkMgr.instance.pushStack(request);
  }

  private _place(): void {
    const { restartBtn, resAgainBtn, _menuButton: button } = this;
    if (!button || !restartBtn.relayWdith || !resAgainBtn.relayWdith) return;
    const { BASE_RATIO_SCALE, BASE_RATIO_X, BASE_RATIO_Y, SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    for (const [icon, { x, y }] of [
      [restartBtn, SPINNER],
      [resAgainBtn, RETRY],
    ] as const) {
      icon.x = ((button.x + x) * BASE_RATIO_SCALE) / SCREEN_WIDTH + 2 * BASE_RATIO_X;
      icon.y = ((button.y + y) * BASE_RATIO_SCALE) / SCREEN_HEIGHT + 2 * BASE_RATIO_Y;
    }
    this._isInit = true;
  }

  private _turn(): void {
    this._angle += this._angle > SLOW_FROM ? SLOW_TURN : FAST_TURN;
    if (this._angle > FULL_TURN) this._angle = 0;
    this.restartBtn.rotate(this._angle);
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
      () => this._sendAgain(),
      canWait ? putOff : undefined,
    );
  }

  /** Whether the question reached nobody. */
  private get _isUnseen(): boolean {
    return this._question?.show === undefined && !this.resAgainBtn.visible;
  }

  /** A question that can be closed isn't enough any more once the story stands still. */
  private _isTold(canWait: boolean): boolean {
    if (canWait && this._isPutOff) return true;
    return Boolean(this._question?.show && (canWait || !this._question.rightCallBack));
  }

  /** Those that are lost once more are announced anew; until then nobody has to answer for them. */
  private _sendAgain(): void {
    if (this._isDispose) return;
    SALInterface.SAL_clearTimeout(this._timer);
    this._timer = undefined;
    this._isPutOff = false;
    this._stillFrames = 0;
    this.resAgainBtn.visible = false;
    this.mouseEnable = false;
    if (this._question) this._question.show = false;
    const requests = this._requests;
    this._requests = [];
    for (const request of requests) request.reStart();
  }
}

/** Whether there is something to read meanwhile. */
function isStoryGoingOn(): boolean {
  return Boolean(CoreMgr.instance.core) && !ParseGameView.checkParseGame();
}
