import { rt } from './globals';
import { host } from './host';
import type { Scene } from './scenes';

/** Where the ring of a long press lies: above all but toasts. */
const RING_LEVEL = 9600;
const NO_SCREEN = -1;

/** The running story. It's made anew each time a screen hands the story back, and keeps nothing. */
export class SGame implements Scene {
  readonly kind = 'SGame';

  constructor() {
    this.init();
  }

  init(): void {
    rt.tv.CUIFromIndex = NO_SCREEN;
    rt.tv.customScreen = null;
    if (rt.fastImg) return;
    rt.fastImg = host.SALSprite('');
    host.SAL_setElementIndex(rt.g, rt.fastImg, RING_LEVEL);
  }

  /** Pictures ahead come first; then the story takes its step, and the stage shows it. */
  update(): void {
    const isFree = rt.tv.storyList.isFree() && !rt.sVLoadImg?.isLoad;
    if (isFree && rt.gLoadAssets?.isNeedLoad()) rt.gLoadAssets.update();
    // Asked for pictures, a command may have led away from here.
    if (rt.gLoadAssets?.bloadAssets || rt.tv.scene !== this) return;
    rt.tv.storyList.update();
    rt.tv?.canvas.update();
  }

  dispose(): void {}
}
