import { STATIC_RES } from '../resources/STATIC_RES';
import { LSprite } from '../root/LSprite';
import { WindowStatic } from '../root/WindowStatic';
import { SALInterface } from '../sal/SALInterface';

/** The black curtain that hides the change from one chapter to the next. */
export class StageFall extends LSprite {
  readonly mask = new LSprite();
  private _whenFaded?: () => void;

  constructor() {
    super();
    this.addChild(this.mask);
  }

  /** Whether the curtain is on its way. */
  get isFading(): boolean {
    return this._whenFaded !== undefined;
  }

  /** The curtain comes; times in milliseconds. */
  fadeInSence(time = 800): Promise<void> {
    return new Promise(done => this.fadeSence(done, time, 0, 1));
  }

  /** The curtain goes. */
  fadeOutSence(time = 800): Promise<void> {
    return new Promise(done => this.fadeSence(done, time, 1, 0));
  }

  /** Calls back at the end, or when another fade takes over. Without any time, the curtain stays as it is. */
  fadeSence(callBack: () => void, time: number, startAlpha: number, endAlpha: number): void {
    const { mask } = this;
    SALInterface.SAL_stopElementAction(mask.node);
    this._endFade();
    if (time === 0) {
      callBack();
      return;
    }
    this._whenFaded = callBack;
    mask.removeListenerByType(LSprite.LOAD_COMPLETE);
    mask.removeListenerByType(LSprite.LOAD_ERROR);
    mask.alpha = startAlpha;
    const start = () => {
      this._coverScreen();
      mask.fadeTo(endAlpha, time, () => this._endFade());
    };
    mask.addEventListener(LSprite.LOAD_COMPLETE, start);
    // The chapter must change without the picture as well.
    mask.addEventListener(LSprite.LOAD_ERROR, start);
    mask.src = STATIC_RES.get('engine/img/black.png');
  }

  private _coverScreen(): void {
    const { width, height } = this.mask;
    if (!width || !height) return;
    this.mask.scaleX = WindowStatic.SCREEN_WIDTH / width;
    this.mask.scaleY = WindowStatic.SCREEN_HEIGHT / height;
  }

  private _endFade(): void {
    const done = this._whenFaded;
    this._whenFaded = undefined;
    done?.();
  }
}
