import { type FileEntry, fileListFatoObj } from '../runtime/files';
import { host } from '../runtime/host';
import { PicturedObject } from './PicturedObject';

/** Whether an address is a path of the work. */
export function isWorkPath(address: string): boolean {
  return /graphics\//i.test(address);
}

/** A picture, by its address or its path in the work. */
export class OBitmap extends PicturedObject {
  readonly kind = 'OBitmap';
  /** As it was given. */
  url = '';
  /** As the host knows it. */
  imageUrl = '';
  pathObj: FileEntry | undefined;
  successCB: (() => void) | undefined;
  failCB: (() => void) | undefined;

  constructor(url = '', callback?: () => void, callbackFail?: () => void) {
    super();
    this.successCB = callback;
    this.failCB = callbackFail;
    const onLoaded = () => {
      this._measure(this.pathObj);
      this.successCB?.();
    };
    const onFailed = () => {
      this._lose(this.imageUrl);
      this.failCB?.();
    };
    this.element = host.SALSprite('', this._heard(onLoaded), this._heard(onFailed));
    this.setUrl(url);
  }

  setUrl(url: string): void {
    this.imageUrl = url;
    this.pathObj = undefined;
    if (isWorkPath(url)) {
      this.pathObj = fileListFatoObj(url) || undefined;
      this.imageUrl = this.pathObj?.url() ?? '';
      if (!this.pathObj) this.failCB?.();
    }
    if (url === this.url) return;
    this.url = url;
    this._show(this.imageUrl);
    // A picture that the host holds has its size at once; others lay themselves out by it.
    if (host.SAL_getElementWidth(this.element) > 0) this._measure(this.pathObj);
  }

  /** Shows a part of the picture alone. */
  clip(x: number, y: number, width: number, height: number): void {
    this.width = width;
    this.height = height;
    host.SAL_setElementClip(this.element, width, height, x, y);
  }
}
