import { host } from '../runtime/host';
import { PicturedObject } from './PicturedObject';

/** A picture by its address, as large as its file. */
export class PlainPicture extends PicturedObject {
  private _address = '';

  constructor(onLoaded?: () => void) {
    super();
    this.element = host.SALSprite('', onLoaded, () => this._lose(this._address));
  }

  show(address: string): void {
    this._address = address;
    this._show(address);
  }
}
