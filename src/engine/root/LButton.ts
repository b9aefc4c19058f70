import { SALInterface } from '../sal/SALInterface';
import { LEventListener } from './LEventListener';
import { type Insets, LSprite } from './LSprite';

type Hook = (() => void) | null;

/**
 * A button with two skins. It shows the second one while pressed, or, as a switch, changes between them at each
 * click. Dispatches "down", "click", and "loadcomplete" when both skins are there.
 */
export class LButton extends LEventListener {
  static readonly LOAD_COMPLETE = 'loadcomplete';

  upSprite: LSprite | null;
  downSprite: LSprite | null;
  /** Whether the second skin is on show. */
  isChoose = false;
  /** Whether touches change the skin. */
  clickChangeBg = true;

  private _isSwitch = false;
  private _isPressed = false;
  private _initBeforeCallBack?: Hook;
  private _disposeBeforeCallBack?: Hook;

  /** The size comes from the skins. */
  constructor(_width?: number, _height?: number) {
    super();
    this.upSprite = this._addSkin();
    this.downSprite = this._addSkin();
    this.cheakUp();
    SALInterface.SAL_addTouchDown(this.container, this.mouseDown, this, this);
    SALInterface.SAL_addTouchUp(this.container, this.mouseUp, this, this);
    SALInterface.SAL_addTouchCancel(this.container, this._cancel, this, this);
    this.initBefore();
  }

  /** Whether touches also reach what lies below. */
  set mouseThrough(through: boolean) {
    SALInterface.SAL_setElementBlockTouch(this.container, !through);
  }

  /** The end of the construction: for subclasses, since no callback can be set by then. */
  initBefore(): void {
    this._initBeforeCallBack?.();
  }

  setInitBeforeCallBack(callBack: Hook): void {
    this._initBeforeCallBack = callBack;
  }

  /** Runs the callback at once; owners begin to watch there what the button shows. */
  setRunCallBack(callBack: Hook): void {
    callBack?.();
  }

  disposeBefore(): void {
    this._disposeBeforeCallBack?.();
  }

  /** Owners stop watching there. */
  setDesposeBeforeCallBack(callBack: Hook): void {
    this._disposeBeforeCallBack = callBack;
  }

  isLoadAll(): void {
    if (!this.upSprite?.loadComplete || !this.downSprite?.loadComplete) return;
    this.dispatch(LButton.LOAD_COMPLETE);
  }

  sizeGrid(insets: Insets, width: number, height: number): void {
    this.upSprite?.sizeGrid(insets, width, height);
    this.downSprite?.sizeGrid(insets, width, height);
  }

  /** A whole picture, or the rectangle x, y, width, height of an atlas. */
  setUpSrc(src: string, option?: readonly number[] | null): void {
    this._setSkin(this.upSprite, src, option);
  }

  setDownSrc(src: string, option?: readonly number[] | null): void {
    this._setSkin(this.downSprite, src, option);
  }

  mouseDown(): void {
    this._isPressed = true;
    this.dispatch(LButton.DOWN);
    if (this.clickChangeBg && !this._isSwitch) this.cheakDown();
  }

  mouseUp(): void {
    if (!this._isPressed) return;
    this._isPressed = false;
    if (this.clickChangeBg) this.selected = this._isSwitch && !this.isChoose;
    this.dispatch(LButton.CLICK);
  }

  /** A click without a finger. */
  click(): void {
    if (this._isSwitch) this.selected = !this.isChoose;
    this.dispatch(LButton.CLICK);
  }

  cheakUp(): void {
    this._choose(false);
  }

  cheakDown(): void {
    this._choose(true);
  }

  set selected(selected: boolean) {
    if (selected) this.cheakDown();
    else this.cheakUp();
  }

  set isSwitch(isSwitch: boolean) {
    this._isSwitch = isSwitch;
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.disposeBefore();
    this.upSprite?.dispose();
    this.downSprite?.dispose();
    this.upSprite = null;
    this.downSprite = null;
    super.dispose();
  }

  private _addSkin(): LSprite {
    const skin = new LSprite();
    skin.addEventListener(LSprite.LOAD_COMPLETE, this.isLoadAll, this);
    this.addChild(skin);
    return skin;
  }

  private _setSkin(skin: LSprite | null, src: string, option?: readonly number[] | null): void {
    if (!skin) return;
    if (option) skin.setAtlas(src, option);
    else skin.src = src;
  }

  private _choose(isChoose: boolean): void {
    // A listener of "down" may have disposed the button.
    if (!this.upSprite || !this.downSprite) return;
    this.isChoose = isChoose;
    this.upSprite.visible = !isChoose;
    this.downSprite.visible = isChoose;
  }

  /** The finger has left the button; its skin stays as it is. */
  private _cancel(): void {
    this._isPressed = false;
  }
}
