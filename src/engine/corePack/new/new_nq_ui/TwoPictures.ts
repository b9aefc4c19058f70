import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { NqSprite } from './NqSprite';

export const UP = 0;
export const DOWN = 1;

/** A picture with two states: up or off, and down or on. */
export class TwoPictures extends NqSprite {
  private _btnCurStatus = UP;
  private _upSource?: string;
  private _downSource?: string;

  get downSource(): string | undefined {
    return this._downSource;
  }

  set downSource(source: string | undefined) {
    this._downSource = source;
    this.$changeBtnStatus(this._btnCurStatus);
  }

  get upSource(): string | undefined {
    return this._upSource;
  }

  set upSource(source: string | undefined) {
    this._upSource = source;
    this.$changeBtnStatus(this._btnCurStatus);
  }

  get btnStatus(): number {
    return this._btnCurStatus;
  }

  set btnStatus(status: Numeric) {
    this._btnCurStatus = Number(status);
    this.$changeBtnStatus(this._btnCurStatus);
  }

  /** Shows a state's picture. A number that is no state changes nothing. */
  $changeBtnStatus(status: number): void {
    const picture = [this._upSource, this._downSource ?? this._upSource][status];
    if (picture !== undefined && picture !== this._src) this.src = picture;
    this.onSizeGrid();
  }
}
