import type { MaybeElement } from '../../../host/HostApi';
import { Container } from '../middleWidget/Container';
import { ImgView } from '../middleWidget/picture/ImgView';
import { UIBaseView } from '../middleWidget/UIBaseView';
import { SALInterface } from '../sal/SALInterface';
import { SystemViewStatic } from '../tool/SystemViewStatic';

/** Milliseconds before a wait is worth telling of. */
const PATIENCE = 800;
/** Milliseconds of a turn of the icon. */
const TURN = 2000;
/** How far the icon's picture reaches over the edges: it turns around the menu button, which may lie above it. */
const ICON_OVERHANG = { right: 5, bottom: 22 };

/** Covers the screen with a turning icon while a scene, or a purchase, lets the reader wait for long. */
export class LoadingManeger {
  private readonly _stage = new Container();
  private readonly _loadStage = new Container();
  private readonly _loadBg = new ImgView();
  private readonly _loadIcon = new ImgView();
  private _delayTimeOut: unknown = null;

  constructor(parent: MaybeElement) {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE_16_9: scale } = SystemViewStatic;
    SALInterface.SAL_addElement(parent, this._stage.node);
    SALInterface.SAL_setElementScale(this._stage.node, scale, scale);
    this._stage.width = SCREEN_WIDTH / scale;
    this._stage.height = SCREEN_HEIGHT / scale;
    this._stage.addChild(this._loadStage);
    this._loadStage.w = SCREEN_WIDTH / scale;
    this._loadStage.h = SCREEN_HEIGHT / scale;
    this._loadStage.horizontal = 0;
    this._loadStage.vertical = 0;
    this._loadStage.addChild(this._loadBg);
    this._loadStage.addChild(this._loadIcon);
    this._loadIcon.setAnchor(0.5, 0.5);
    this._loadStage.visible = false;
    this._loadStage.complete();
  }

  setLoadingConfig(background: string, icon: string): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = SystemViewStatic;
    this._loadBg.src = background;
    this._loadBg.sizeGrid([1, 1, 1, 1], SCREEN_WIDTH / BASE_RATIO_SCALE, SCREEN_HEIGHT / BASE_RATIO_SCALE);
    this._loadIcon.visible = false;
    this._loadIcon.once(UIBaseView.LOAD_COMPLETE, () => {
      this._loadIcon.bottom = -ICON_OVERHANG.bottom;
      this._loadIcon.right = -ICON_OVERHANG.right;
      this._loadIcon.refreshLayout();
      this._loadIcon.visible = true;
    });
    this._loadIcon.src = icon;
  }

  showLoading(): void {
    this._stopWaiting();
    this._delayTimeOut = SALInterface.SAL_setTimeout(() => {
      this._delayTimeOut = null;
      this._loadStage.visible = true;
      this._loadIcon.stopRotateTween();
      this._loadIcon.rotateAni(360, TURN, true);
    }, PATIENCE);
  }

  closeLoading(): void {
    this._stopWaiting();
    this._loadIcon.stopRotateTween();
    this._loadStage.visible = false;
  }

  dispose(): void {
    this._stopWaiting();
    this._stage.dispose();
  }

  private _stopWaiting(): void {
    if (this._delayTimeOut !== null) SALInterface.SAL_clearTimeout(this._delayTimeOut as never);
    this._delayTimeOut = null;
  }
}
