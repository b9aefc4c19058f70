import type { MaybeElement } from '../../../host/HostApi';
import { STATIC_RES } from '../../engine/resources/STATIC_RES';
import { Container } from '../middleWidget/Container';
import { SALInterface } from '../sal/SALInterface';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { BuyTipView } from './BuyTipView';
import { LoadingManeger } from './LoadingManager';

/** The package's own layers on the one that the engine lends, from the scenes up to the purchase dialogs. */
export class Layers {
  /** The scenes, and above them the alerts about what is wrong with them. */
  readonly stage: Container;
  readonly sceneStage = new Container();
  /** Lies over all scenes, and takes their taps while it's there. */
  private readonly _glass = new Container();
  readonly loading: LoadingManeger;
  readonly alerts: Container;
  private _buyTips?: BuyTipView;
  /** Holds them all. It comes onto the stage when they stand: half of them would take the story's taps for good. */
  private readonly _holder = SALInterface.SALContainer();

  constructor(
    private readonly _canvas: MaybeElement,
    private readonly _parent: MaybeElement,
  ) {
    this.stage = this._addLayer();
    this.stage.addChild(this.sceneStage);
    // No touch beside a scene's widgets reaches the story, however small they are.
    this.sceneStage.setWH(this.stage.width, this.stage.height);
    this.sceneStage.touchEable = true;
    this.sceneStage.click(() => {}, this);
    this.stage.addChild(this._glass);
    this._glass.setWH(this.stage.width, this.stage.height);
    this._glass.mouseThrough = false;
    this._glass.visible = false;
    this.loading = new LoadingManeger(this._holder);
    this.loading.setLoadingConfig(STATIC_RES.get('loadbg.png'), STATIC_RES.get('engine/img/tryslow.png'));
    this.alerts = this._addLayer();
    SALInterface.SAL_addElement(_parent, this._holder);
  }

  /** Few works sell anything: the dialogs are made for the first purchase. */
  get buyTips(): BuyTipView {
    this._buyTips ??= new BuyTipView(this._holder);
    return this._buyTips;
  }

  /** Nobody hears of the dialogs that this ends. */
  closeDialogs(): void {
    this._buyTips?.reset();
  }

  /** Where among the canvas's layers the package is drawn. */
  raise(index: number): void {
    SALInterface.SAL_setElementIndex(this._canvas, this._parent, index);
  }

  /** Whether their taps come to nothing. */
  coverScenes(isCovered: boolean): void {
    if (this._glass.visible !== isCovered) this._glass.visible = isCovered;
  }

  showScenes(isShown: boolean): void {
    this.sceneStage.visible = isShown;
    if (!isShown) this.coverScenes(false);
  }

  dispose(): void {
    for (const layer of [this.stage, this.loading, this.alerts, this._buyTips]) layer?.dispose();
    SALInterface.SAL_destroyElement(this._holder);
  }

  /** A layer in the units of scenes. The scale stays out of the widgets' own measures. */
  private _addLayer(): Container {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = SystemViewStatic;
    const layer = new Container();
    SALInterface.SAL_addElement(this._holder, layer.node);
    SALInterface.SAL_setElementScale(layer.node, BASE_RATIO_SCALE, BASE_RATIO_SCALE);
    layer.width = SCREEN_WIDTH / BASE_RATIO_SCALE;
    layer.height = SCREEN_HEIGHT / BASE_RATIO_SCALE;
    return layer;
  }
}
