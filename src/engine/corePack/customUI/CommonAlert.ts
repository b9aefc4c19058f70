import { LSprite } from '../../root/LSprite';
import { LText } from '../../root/LText';
import type { Handler } from '../../utils/Handler';

/** What a button does. A truthy result keeps the dialog open. */
type ButtonHandler = Pick<Handler, 'run' | 'clear'>;

/** A dialog with two buttons before a darkened stage. Subclasses bring the pictures and the layout. */
export abstract class CommonAlert extends LSprite {
  /** Those that are open, oldest first. */
  static readonly pool: CommonAlert[] = [];

  protected readonly content = new LSprite();
  protected readonly _backBg = new LSprite();
  protected readonly _contentBg = new LSprite();
  protected readonly _title = new LText();
  protected readonly _content = new LText();
  protected readonly _leftBtn = new LSprite();
  protected readonly _rightBtn = new LSprite();
  private _leftHandler?: ButtonHandler | null;
  private _rightHandler?: ButtonHandler | null;
  private _loadComponent: LSprite[] = [];
  private _loadNum = 0;

  constructor() {
    super();
    this.initTheme();
    this.onAddparted();
    this.registEvent();
    this.mouseEnable = true;
    this._backBg.mouseEnable = true;
    CommonAlert.addAlert(this);
  }

  static addAlert(alert: CommonAlert): void {
    CommonAlert.pool.push(alert);
  }

  static clearAllAlert(): void {
    for (const alert of [...CommonAlert.pool].reverse()) alert.dispose();
  }

  /** Pictures, text sizes and touches of the parts; `waitLoadComplete` takes those that the layout waits for. */
  protected abstract onAddparted(): void;

  /** Places the parts, once the awaited pictures are there. */
  protected abstract refreshView(): void;

  initTheme(): void {
    this.addChild(this.content);
    for (const part of [
      this._backBg,
      this._contentBg,
      this._title,
      this._content,
      this._leftBtn,
      this._rightBtn,
    ]) {
      this.content.addChild(part);
    }
    this._backBg.alpha = 0.5;
  }

  registEvent(): void {
    this._backBg.addEventListener(LSprite.CLICK, this.close, this);
    this._leftBtn.addEventListener(LSprite.CLICK, this.onTouchLeftBtn, this);
    this._rightBtn.addEventListener(LSprite.CLICK, this.onTouchRightBtn, this);
  }

  /** Subclasses show what they are given. */
  init(_dataSource: unknown, leftHandler?: ButtonHandler | null, rightHandler?: ButtonHandler | null): void {
    this.registBtnHandler(leftHandler, rightHandler);
  }

  registBtnHandler(leftHandler?: ButtonHandler | null, rightHandler?: ButtonHandler | null): void {
    this._leftHandler = leftHandler;
    this._rightHandler = rightHandler;
  }

  onTouchLeftBtn(): void {
    if (this._leftHandler && !this._leftHandler.run()) this.close();
  }

  onTouchRightBtn(): void {
    if (this._rightHandler && !this._rightHandler.run()) this.close();
  }

  close(): void {
    this.dispose();
  }

  override dispose(): void {
    if (this._isDispose) return;
    const at = CommonAlert.pool.indexOf(this);
    if (at >= 0) CommonAlert.pool.splice(at, 1);
    this._rightHandler?.clear();
    this._leftHandler?.clear();
    super.dispose();
  }

  /** Calls `refreshView` once all of them have loaded or failed. */
  waitLoadComplete(...sprites: LSprite[]): void {
    this.removeChildLoadEvent();
    this._loadComponent = sprites;
    this._loadNum = 0;
    for (const sprite of sprites) {
      sprite.addEventListener(LSprite.LOAD_COMPLETE, this.checkLoadComplete, this);
      sprite.addEventListener(LSprite.LOAD_ERROR, this.checkLoadComplete, this);
    }
  }

  checkLoadComplete(): void {
    if (++this._loadNum < this._loadComponent.length) return;
    this.removeChildLoadEvent();
    this.refreshView();
  }

  removeChildLoadEvent(): void {
    for (const sprite of this._loadComponent) {
      sprite.removeEventListener(LSprite.LOAD_COMPLETE, this.checkLoadComplete, this);
      sprite.removeEventListener(LSprite.LOAD_ERROR, this.checkLoadComplete, this);
    }
  }
}
