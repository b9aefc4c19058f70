import { STATIC_RES } from '../../resources/STATIC_RES';
import { across, down } from '../../root/designPixels';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import type { ErrorRequest } from '../../utils/ErrorRequest';
import { NetworkMgr } from '../../utils/NetworkMgr';
import { LostRequests } from './LostRequests';
import { SlowWheel } from './SlowWheel';

/** How far the icons begin before the menu button, which they surround, in design pixels. */
const SPINNER = { x: -29, y: -36 };
const RETRY = { x: -9, y: -11 };

/** Shows around the menu button that pictures are slow, or that the connection was lost. */
export class ErrorNetworkView extends LSprite {
  readonly restartBtn = new SlowWheel();
  readonly resAgainBtn = new LSprite();
  private _menuButton?: { x: number; y: number };
  private _isInit = false;
  private readonly _lost = new LostRequests(isShown => this._offerToSend(isShown));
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
    this.restartBtn.awaitLoad(id);
    if (this._isInit && this._lost.isEmpty) this.restartBtn.visible = true;
  }

  checkCloseStatus(id: number | string): void {
    this.restartBtn.endLoad(id);
  }

  reciveErrorRequest(request: ErrorRequest): void {
    this._lost.keep(request);
  }

  /** The tap that sends again. */
  clickRestart(): void {
    if (!this.restartBtn.visible) this._lost.sendAgain();
  }

  override __update(): void {
    super.__update();
    this._lost.step();
  }

  override dispose(): void {
    if (this._isDispose) return;
    const { observe } = NetworkMgr.instance;
    observe.removeWatch('errorrequest', this._onLost);
    observe.removeWatch('slownetwork', this._onSlow);
    this._lost.clear();
    super.dispose();
  }

  private _offerToSend(isOffered: boolean): boolean {
    if (!this._isInit) return false;
    this.resAgainBtn.visible = isOffered;
    this.mouseEnable = isOffered;
    return true;
  }

  private _place(): void {
    const { restartBtn, resAgainBtn, _menuButton: button } = this;
    if (!button || !restartBtn.relayWdith || !resAgainBtn.relayWdith) return;
    const { BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
    for (const [icon, { x, y }] of [
      [restartBtn, SPINNER],
      [resAgainBtn, RETRY],
    ] as const) {
      icon.x = across(button.x + x) + 2 * BASE_RATIO_X;
      icon.y = down(button.y + y) + 2 * BASE_RATIO_Y;
    }
    this._isInit = true;
  }
}
