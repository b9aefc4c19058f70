import type { MaybeElement } from '../../../host/HostApi';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import type { LDisplayObject } from './LDisplayObject';
import { LEventListener } from './LEventListener';
import { PublicWatch } from './PublicWatch';
import { Timer } from './Timer';
import { TweenMgr } from './TweenMgr';

const LOAD_ASSETS = 'loadAssets';
/** What the engine's clock advances at each frame, however long the frame really took. */
const FRAME_TIME = 1000 / 60;
/** Tells the host to keep preloaded pictures for this channel. */
const KEEP_CHANNEL = 1;

/**
 * The root of the display tree, over the host's canvas. At each frame of the host all nodes on the stage get
 * theirs first, then the engine's clock steps on, and the tweens with it.
 */
export class LCanvas extends LEventListener {
  private _canvas: MaybeElement = null;
  private _curTime = 0;
  private readonly _onFrame = () => this.update();
  private readonly _stepTweens = (delta: number) => TweenMgr.update(delta);
  private readonly _loadFun = (sources: string[], done?: () => void, progress?: (part: number) => void) =>
    this._loadAssets(sources, done, progress);

  /** Size in pixels. */
  constructor(canvasId?: string, width = 0, height = 0) {
    super();
    if (canvasId) {
      this.canvas = SALInterface.SAL_getCanvas(canvasId, true, width, height);
      upper.resMgr.canvas = this._canvas;
      PublicWatch.instance.observe.watch(LOAD_ASSETS, this._loadFun);
    }
    Timer.instance.start();
    Timer.instance.watch('ticker', this._stepTweens);
  }

  /** The canvas itself holds the children. */
  protected override _createContainer(): MaybeElement {
    return null;
  }

  get canvas(): MaybeElement {
    return this._canvas;
  }

  set canvas(canvas: MaybeElement) {
    this._canvas = canvas;
    SALInterface.SAL_globalUpdate(canvas, this._onFrame);
  }

  override get node(): MaybeElement {
    return this._canvas;
  }

  /** Adds a layer of the stage; it isn't taken from a former parent. */
  override addChild(child: LDisplayObject): void {
    this._childList ??= [];
    this._childList.push(child);
    child.parent = this;
    SALInterface.SAL_addElement(this._canvas, child.node);
  }

  /** Ends the stage, but not the nodes on it. */
  override dispose(): void {
    if (this._isDispose) return;
    PublicWatch.instance.observe.removeWatch(LOAD_ASSETS, this._loadFun);
    // A later stage starts the clock from 0 again and steps the tweens itself.
    Timer.instance.removeWatch('ticker', this._stepTweens);
    Timer.instance.stop();
    this._childList = null;
    SALInterface.SAL_globalUpdate(this._canvas, null);
    SALInterface.SAL_destroyElement(this._canvas);
    this._canvas = null;
    super.dispose();
  }

  /** One frame of the host. */
  update(): void {
    this.__update();
    this._curTime += FRAME_TIME;
    Timer.instance.update(this._curTime);
  }

  private _loadAssets(sources: string[], done?: () => void, progress?: (part: number) => void): void {
    if (NqCommon.isRealView) {
      // Live preview shows each picture as it comes; whoever waits for the loading must still go on.
      done?.();
      return;
    }
    SALInterface.SAL_preload(
      this._canvas,
      sources,
      part => {
        if (part < 1) progress?.(part);
        else done?.();
      },
      KEEP_CHANNEL,
    );
  }
}
