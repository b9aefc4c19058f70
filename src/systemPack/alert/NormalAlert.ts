/*
 * Fits a title and a tip into a box of fixed size, and disposes itself when closed.
 */
import type { AlertText } from '../interface/CultivateInterface';
import { BaseAlert } from './BaseAlert';

const WIDTH = 600;
const HEIGHT = 400;
const MARGIN = 40;

/** Tells authors what is wrong with their scenes. */
export class NormalAlert extends BaseAlert {
  private _callback?: () => void;

  init({ title, tipText }: AlertText, callback?: () => void): void {
    this._callback = callback;
    this.setSource({ title });
    this._title.fontSize = 36;
    // Has to follow `setSource`, which was given no text and has just overwritten this one.
    this._text.text = tipText;
    // 600 - 2 * 40 leaves 520 for the text.
    this._text.maxWidth = WIDTH - 2 * MARGIN;
  }

  override customLayout(): void {
    this._box.w = WIDTH;
    this._box.h = HEIGHT;
    this._title.horizontal = 0;
    this._title.y = 20;
    this._text.x = MARGIN;
    this._text.y = 90;
    super.customLayout();
  }

  override close(): void {
    const callback = this._callback;
    // The callback runs after this, when the alert is already disposed.
    this.dispose();
    callback?.();
  }
}
