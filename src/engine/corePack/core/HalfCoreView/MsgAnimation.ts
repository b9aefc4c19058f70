import { down } from '../../../root/designPixels';
import type { Point } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import type { BaseCore } from '../BaseCore';
import { OptionsWatch } from '../ExButton/OptionsWatch';

/** A speech box. It covers the whole screen, and rises when choice buttons need the room of its text. */
export class MsgAnimation extends LSprite {
  /** The mode whose look the box has. */
  readonly coreType: number;
  /** What carries the text: its lower edge makes way for the buttons. */
  protected _textBack!: LSprite;
  /** Holds all that is drawn, when the box shifts it as a whole. */
  protected _headGroup: LSprite | null = null;

  /** Where the first button is; none without buttons. */
  private _button: Point | null = null;
  private readonly _options: OptionsWatch;

  constructor(protected readonly _core?: BaseCore | null) {
    super();
    this.coreType = _core?.coreType ?? 0;
    this._options = new OptionsWatch(_core, {
      move: ([first]) => {
        if (!first) return;
        this._button = first;
        if (this.visible) this._updateItemPos(first);
      },
      leave: time => {
        this._button = null;
        if (this.visible) this._fadeItemPos(time);
      },
    });
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._options.end();
    super.dispose();
  }

  protected get _hasButtons(): boolean {
    return this._button !== null;
  }

  /** The text's back has come, or has another size: the buttons may be there already. */
  protected _makeWay(): void {
    if (this._button) this._updateItemPos(this._button);
  }

  /** Rises until the text ends where the first button begins. */
  protected _updateItemPos(button: Point): void {
    const height = down(this._textBack.height);
    const bottom = this._textBack.getScreenY() - this.relayY + height;
    if (button.y < bottom) this.y = button.y - bottom;
  }

  /** Glides back, in milliseconds. */
  protected _fadeItemPos(time: number): void {
    this.moveTo(this.x, 0, time);
  }
}
