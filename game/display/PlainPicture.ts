import { host } from '../runtime/host';
import { PicturedObject } from './PicturedObject';

/** A picture by its address, as large as its file. */
export class PlainPicture extends PicturedObject {
  private _address = '';

  constructor(onLoaded: () => void = () => {}) {
    super();
    const onFailed = () => this._lose(this._address);
    this.element = host.SALSprite('', this._heard(onLoaded), this._heard(onFailed));
  }

  show(address: string): void {
    this._address = address;
    this._show(address);
  }
}
