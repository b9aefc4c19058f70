import { STATIC_RES } from '../resources/STATIC_RES';
import { LSprite } from '../root/LSprite';
import { WindowStatic } from '../root/WindowStatic';
import { SALInterface } from '../sal/SALInterface';

/** The part of its way after which an opening curtain has shown the story for a moment. */
const SEEN = 0.75;

/**
 * The black curtain that hides the change from one chapter to the next. Until the reader has seen what is behind it, the
 * story takes no touches: nobody means what he can't see.
 */
export class StageFall extends LSprite {
  readonly mask = new LSprite();
  /** Lies right over the story, and takes the touches on what can't be seen. */
  readonly shield = new LSprite();
  private _whenFaded?: () => void;
  private _whenSeen?: number;

  constructor() {
    super();
    this.addChild(this.mask);
    this.shield.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    this.shield.mouseEnable = true;
    this.shield.visible = false;
  }

  /** Whether the curtain is on its way. */
  get isFading(): boolean {
    return this._whenFaded !== undefined;
  }

  /** Whether the curtain keeps the reader from seeing the story. */
  get isHiding(): boolean {
    return this.shield.visible;
  }

  override get visible(): boolean {
    return super.visible;
  }

  override set visible(visible: unknown) {
    super.visible = visible;
    if (!visible) this.shield.visible = false;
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
    SALInterface.SAL_clearTimeout(this._whenSeen);
    // The picture may still be on its way, and would begin the last fade once more.
    mask.removeListenerByType(LSprite.LOAD_COMPLETE);
    mask.removeListenerByType(LSprite.LOAD_ERROR);
    this._endFade();
    if (time === 0) {
      callBack();
      return;
    }
    this._whenFaded = callBack;
    mask.alpha = startAlpha;
    const start = () => {
      this._coverScreen();
      // The picture may come long after its fade went on without it.
      if (!this._whenFaded) return;
      this._hide(endAlpha > 0 ? null : time * SEEN);
      mask.fadeTo(endAlpha, time, () => this._endFade());
    };
    mask.addEventListener(LSprite.LOAD_COMPLETE, start);
    // The chapter must change without the picture as well.
    mask.addEventListener(LSprite.LOAD_ERROR, start);
    mask.src = STATIC_RES.get('engine/img/black.png');
  }

  /** From now on, or for so many milliseconds. */
  private _hide(time: number | null): void {
    this.shield.visible = true;
    if (time === null) return;
    this._whenSeen = SALInterface.SAL_setTimeout(() => {
      if (!this._isDispose) this.shield.visible = false;
    }, time);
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
