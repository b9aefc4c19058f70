import { STATIC_RES } from '../../resources/STATIC_RES';
import { across, down } from '../../root/designPixels';
import { LSprite } from '../../root/LSprite';
import { LText } from '../../root/LText';
import { PublicWatch } from '../../root/PublicWatch';
import { WindowStatic } from '../../root/WindowStatic';
import { SALInterface } from '../../sal/SALInterface';
import { CoreMgr } from '../CoreMgr';

/** Milliseconds that the tip stays. */
const TIME = 8000;
/** Frames between two of its texts. */
const TURN = 20;
const WIDTH = 350;
const HEIGHT = 85;
const EDGES = [20, 20, 20, 20];
const FONT_SIZE = 34;

/** Says for some seconds that an ending is near. It lies above the curtain, so that it outlasts the chapter. */
export class TopLeftLayerTip extends LSprite {
  private static _instance?: TopLeftLayerTip;

  /** Started and not ended yet; it may be held back. */
  isActive = false;
  readonly tipText = new LText();
  private _rebackVisible = false;
  private _timer?: number | null;
  private readonly _end = () => PublicWatch.instance.observe.notice('changeJumpEndChapterTip', false);

  /** Made on first use, when the stage stands. */
  static get instance(): TopLeftLayerTip {
    TopLeftLayerTip._instance ??= new TopLeftLayerTip();
    return TopLeftLayerTip._instance;
  }

  constructor() {
    super();
    const { BASE_RATIO_SCALE } = WindowStatic;
    const plate = new LSprite();
    plate.src = STATIC_RES.get('engine/弹窗/1080图/公共资源/进入结局提示底图.png');
    plate.scale = BASE_RATIO_SCALE;
    plate.alpha = 0.7;
    plate.sizeGrid(EDGES, WIDTH, HEIGHT);
    this.tipText.textColor = [255, 255, 255, 255];
    this.tipText.textSize = Math.floor(FONT_SIZE * BASE_RATIO_SCALE);
    this.tipText.x = across(50);
    this.tipText.y = down(21);
    this.addChild(plate);
    this.addChild(this.tipText);
    this.visible = false;
    CoreMgr.instance.addChildToTopLayer(this);
  }

  /** Starts with texts that take turns. */
  init(texts: readonly string[]): void {
    this.isActive = true;
    this.tipText.textAnimation(texts, TURN, true);
    this.visible = !this._rebackVisible;
    if (this.visible) this.setTimeoutInit();
  }

  /** Stays for its whole time from now on, unless another chapter begins in fast-forward. */
  setTimeoutInit(): void {
    this._stopTiming();
    PublicWatch.instance.observe.watch(PublicWatch.STAGE_SHOW, this._end);
    this._timer = SALInterface.SAL_setTimeout(this._end, TIME);
  }

  hide(): void {
    this._stopTiming();
    this.isActive = false;
    this.tipText.stopAni();
    this.visible = false;
  }

  /** While it's held back nobody sees it; then it has its whole time. */
  setRebackView(isHeld: boolean): void {
    this._rebackVisible = isHeld;
    if (!this.isActive) return;
    this.visible = !isHeld;
    if (isHeld) this._stopTiming();
    else this.setTimeoutInit();
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.hide();
    if (TopLeftLayerTip._instance === this) TopLeftLayerTip._instance = undefined;
    super.dispose();
  }

  private _stopTiming(): void {
    PublicWatch.instance.observe.removeWatch(PublicWatch.STAGE_SHOW, this._end);
    SALInterface.SAL_clearTimeout(this._timer);
    this._timer = null;
  }
}
