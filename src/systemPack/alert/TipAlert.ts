/*
 * Shows a variable's name, key and value in an alert that outlives its closing. `init` sets what
 * stays the same, and `showAlert` fills in one variable and makes the alert visible. `close` hides
 * it and puts it into the pool that `showAlert` was given, from where the pool's owner can take it
 * again.
 */
import type { DebugAlert } from '../interface/CultivateInterface';
import { RichTextView } from '../middleWidget/text/RichTextView';
import { TextView } from '../middleWidget/text/TextView';
import { BaseAlert } from './BaseAlert';

const WIDTH = 700;
const HEIGHT = 900;
const TEXT_SIZE = 40;

/** Shows authors the value of a variable. It's used again for the next one. */
export class TipAlert extends BaseAlert {
  private readonly _nameText = new TextView();
  private readonly _keyText = new TextView();
  private readonly _caption = new TextView();
  private readonly _valueText = new RichTextView();
  private _callback?: () => void;
  private _pool: TipAlert[] = [];

  constructor() {
    super();
    for (const text of [this._nameText, this._keyText, this._caption]) {
      text.fontSize = TEXT_SIZE;
      this._box.addChild(text);
    }
    this._box.addChild(this._valueText);
  }

  init({ title }: { title: string }): void {
    // The empty `mainBg` gives the default panel picture.
    this.setSource({ title, mainBg: '' });
    this._text.text = ' ';
    this._caption.text = '当前值是：';
  }

  showAlert(
    { nameType, name, key, value }: DebugAlert,
    callback: (() => void) | undefined,
    pool: TipAlert[],
  ): void {
    this._pool = pool;
    this._callback = callback;
    this._nameText.text = `${nameType}: ${name}`;
    this._keyText.text = `变量的key: ${key}`;
    this._valueText.text = value;
    this.visible = true;
    this.update();
  }

  override customLayout(): void {
    this._box.w = WIDTH;
    this._box.h = HEIGHT;
    this._panel.sizeGrid([1, 1, 1, 1], WIDTH, HEIGHT);
    this._nameText.setAttributes({ x: 30, y: 50 });
    this._keyText.setAttributes({ x: 30, y: 100, w: 660 });
    this._caption.setAttributes({ x: 30, y: 200 });
    this._valueText.setAttributes({ x: 225, y: 205, w: 440, h: 500, fontSize: 32 });
    this._valueText.mouseThrough = true;
    super.customLayout();
  }

  override close(): void {
    // Several parts call `close` when touched. A second call must not put the same alert into the
    // pool twice.
    if (!this.visible) return;
    this.visible = false;
    this._pool.push(this);
    const callback = this._callback;
    // Cleared before the call and not after it: the callback may show this alert again, as it is
    // in the pool by now, and the new callback has to survive.
    this._callback = undefined;
    callback?.();
  }
}
