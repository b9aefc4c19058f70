import type { HostTouch } from '../../../../host/HostApi';
import { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { ClickEffectFactory } from '../core/anim/effect/ClickEffectFactory';

/**
 * Lies above the story and the curtain and holds what must stay above them. Every touch passes through it: it tells
 * the ring of fast-forward where the finger is, and shows the work's effect there.
 */
export class TopLayer extends LSprite {
  /** The style of the effect; 0 for none. */
  effectType = 0;
  private _effects?: ClickEffectFactory;

  constructor() {
    super();
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    this.mouseEnable = true;
    this.mouseThrough = true;
    const { container } = this;
    SALInterface.SAL_addClick(container, this.handleClick, undefined, this);
    SALInterface.SAL_addTouchDown(container, this._press, undefined, this);
    SALInterface.SAL_addTouchUp(container, this._letGo, 'topLayerUp', this);
    SALInterface.SAL_addTouchCancel(container, this._letGo, 'topLayerCancel', this);
  }

  /** Touches show an effect of this style from now on. */
  registClickEffect(effectType?: number | null): void {
    this.effectType = effectType || 0;
    if (!this.effectType || this._effects) return;
    this._effects = new ClickEffectFactory();
    this._effects.init(this.effectType);
    SALInterface.SAL_addTouchDown(this.container, this.handleTouchDown, undefined, this);
    const { observe } = PublicWatch.instance;
    observe.watch(PublicWatch.CHAPTER_FINISH_ING, this.disableTouch, this);
    observe.watch(PublicWatch.CHAPTER_FINISH_END, this.activeTouch, this);
  }

  handleClick(): void {
    PublicWatch.instance.observe.notice('top_click');
  }

  handleTouchDown(touch: HostTouch): void {
    if (this._effects?.isInit && this.effectType) this.showAnim(touch);
  }

  /** The picture of a chapter's end stalls the screen, which would spoil the effects. */
  disableTouch(): void {
    this.mouseEnable = false;
    this._effects?.endAllEffect();
  }

  activeTouch(): void {
    this.mouseEnable = true;
  }

  showAnim({ x, y }: HostTouch): void {
    const effect = this._effects!.createEffect(this.effectType);
    effect.setAnchor(0.5, 0.5);
    effect.x = x / WindowStatic.SCREEN_WIDTH;
    effect.y = y / WindowStatic.SCREEN_HEIGHT;
    this.addChild(effect);
    effect.play();
    this._effects!.addEffect(effect);
  }

  /** Only a finger that has come down is followed: the wheel drags whatever hears moves before that. */
  private _press(touch: HostTouch): void {
    SALInterface.SAL_removeTouchMove(this.container, this._follow, this);
    SALInterface.SAL_addTouchMove(this.container, this._follow, undefined, this);
    NqCommon.observer.notice('topLayerDown', touch);
  }

  private _follow(touch: HostTouch): void {
    NqCommon.observer.notice('topLayerMove', touch);
  }

  private _letGo(name: string, touch: HostTouch): void {
    SALInterface.SAL_removeTouchMove(this.container, this._follow, this);
    NqCommon.observer.notice(name, touch);
  }

  override dispose(): void {
    if (this._isDispose) return;
    const { observe } = PublicWatch.instance;
    observe.removeWatch(PublicWatch.CHAPTER_FINISH_ING, this.disableTouch);
    observe.removeWatch(PublicWatch.CHAPTER_FINISH_END, this.activeTouch);
    this._effects?.destory();
    super.dispose();
  }
}
