import type { Host } from '../Host';
import { TouchListeners } from '../touch/TouchListeners';
import { ParentElement } from './Element';
import { SpriteElement } from './SpriteElement';
import { TextElement } from './TextElement';

type Callback = (() => void) | null | undefined;

/** A picture with a caption in its middle; while it's pressed, another picture. It reports the first one's loads. */
export class ButtonElement extends ParentElement {
  override readonly kind = 'button';
  readonly caption: TextElement;
  /** Touches on transparent pixels of the normal picture go through to what lies below. */
  onlyOpaque = false;
  private readonly _normal: SpriteElement;
  private readonly _pressed: SpriteElement;

  constructor(
    host: Host,
    content: readonly string[],
    onLoaded?: Callback,
    onFailed?: Callback,
    bitmapFont = false,
  ) {
    super();
    this._normal = new SpriteElement(host, onLoaded, onFailed);
    this._pressed = new SpriteElement(host);
    this.caption = new TextElement(host, '', bitmapFont);
    this._press(false);
    for (const part of [this._normal, this._pressed, this.caption]) this.add(part);
    // The caption changes its size with its text, font and style. The button's own hook belongs to its anchor.
    this.caption.view.onRender = () => this._center();
    this.listeners = new TouchListeners();
    this.listeners.add('down', () => this._press(true), this, undefined);
    this.listeners.add('up', () => this._press(false), this, undefined);
    this.listeners.add('cancel', () => this._press(false), this, undefined);
    this.reset(content);
  }

  override get width(): number {
    return this._normal.width;
  }

  override get height(): number {
    return this._normal.height;
  }

  /** The size is the picture's, not a measured one that may be unknown: every change of it goes on to the parents. */
  override forgetSize(): void {
    this.parent?.forgetSize();
  }

  setSize(width: number, height: number): void {
    this._normal.setSize(width, height);
    this._pressed.setSize(width, height);
  }

  divide(insets: readonly number[] | null | undefined, width?: number, height?: number): void {
    this._normal.divide(insets, width, height);
    this._pressed.divide(insets, width, height);
  }

  isOpaqueAt(x: number, y: number): boolean {
    return this._normal.isOpaqueAt(x, y);
  }

  /** A list: the normal picture, the pressed one (the normal one when absent) and the caption. */
  override reset(content: unknown): void {
    if (!Array.isArray(content)) return;
    const [normal = '', pressed, caption = ''] = content as (string | undefined)[];
    this._normal.reset(normal);
    this._pressed.reset(pressed || normal);
    this.caption.reset(caption);
  }

  /** Without a second picture the first one stays. */
  private _press(down: boolean): void {
    const isSeen = down && this._pressed.width > 0;
    this._normal.setVisible(!isSeen);
    this._pressed.setVisible(isSeen);
  }

  private _center(): void {
    const { caption } = this;
    const x = Math.round((this.width - caption.width) / 2);
    const y = Math.round((this.height - caption.height) / 2);
    if (x !== caption.x || y !== caption.y) caption.setPosition(x, y);
  }
}
