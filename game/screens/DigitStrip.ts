import { OContainer } from '../display/OContainer';
import { fullSizeOf } from '../display/PicturedObject';
import { PlainPicture } from '../display/PlainPicture';
import { type FileEntry, fileListFatoObj } from '../runtime/files';
import { host } from '../runtime/host';

const DIGITS = 10;

/** A number written with a picture of the work that has the ten digits side by side. */
export class DigitStrip extends OContainer {
  private _text = '';
  private _path = '';
  private _file: FileEntry | undefined;
  /** The whole picture; it's never seen and tells how large the digits are. */
  private readonly _strip = new PlainPicture(() => this._layOut());

  constructor() {
    super();
    this._strip.setVisible(false);
    host.SAL_addElement(this.element, this._strip.element);
  }

  show(path: string, text: string): void {
    this._text = text;
    if (path !== this._path) {
      this._path = path;
      this._file = fileListFatoObj(path) || undefined;
      this._strip.show(this._address);
    }
    this._layOut();
  }

  override leave(): void {
    super.leave();
    this._strip.leave();
  }

  private get _address(): string {
    return this._file?.url() ?? '';
  }

  /** Characters that are no digits leave their cells empty. */
  private _layOut(): void {
    this.clearChildren();
    const width = host.SAL_getElementWidth(this._strip.element);
    const height = host.SAL_getElementHeight(this._strip.element);
    if (!(width > 0)) return;
    const cell = Math.round(width / DIGITS);
    const [fullWidth, fullHeight] = fullSizeOf(this._file) ?? [width, height];
    const shownCell = Math.round(fullWidth / DIGITS);
    [...this._text].forEach((character, at) => {
      if (!/\d/.test(character)) return;
      const digit = host.SALSprite(this._address);
      host.SAL_setElementClip(digit, cell, height, Number(character) * cell, 0);
      if (shownCell !== cell) host.SAL_setElementSize(digit, shownCell, fullHeight);
      host.SAL_setPosition(digit, at * shownCell, 0);
      this.addChild(digit);
    });
  }
}
