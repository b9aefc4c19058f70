import { wantPicture } from '../runtime/awaitPictures';
import type { FileEntry } from '../runtime/files';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import type { Wanted } from '../runtime/Wanted';
import { ODisplayObject } from './ODisplayObject';

/** The size that a picture would have uncompressed, when the work's list tells it. */
export function fullSizeOf(file: FileEntry | undefined): [width: number, height: number] | undefined {
  const { w = -1, h = -1 } = (rt.quality === '31' && file?.obj) || {};
  return w === -1 ? undefined : [w, h];
}

/** Shows pictures. One that got lost on the way is asked for until it comes. */
export abstract class PicturedObject extends ODisplayObject {
  /** The host forgets a size that was set with the next picture. */
  private _ownSize: [width: number, height: number] | undefined;
  private _content: unknown;
  private _lost: Wanted | undefined;
  private _isAsking = false;

  /**
   * For what the host answers. Some hosts do so before the call returns: whoever shows the picture goes on first, and
   * hears it before the next frame.
   */
  protected _heard(hear: () => void): () => void {
    const answer = () => {
      if (this.element) hear();
    };
    return () => {
      if (this._isAsking) void Promise.resolve().then(answer);
      else answer();
    };
  }

  private _ask(content: unknown): void {
    this._isAsking = true;
    host.SAL_resetElement(this.element, content);
    this._isAsking = false;
  }

  /** As the host takes the pictures of the element. */
  protected _show(content: unknown): void {
    this._giveUp();
    this._content = content;
    this._ownSize = undefined;
    this._ask(content);
  }

  /** Takes over the size of the picture that has come, unless its owner has given it another. */
  protected _measure(file: FileEntry | undefined): void {
    const hadSize = this.width > 0;
    this.width = host.SAL_getElementWidth(this.element);
    this.height = host.SAL_getElementHeight(this.element);
    const size = fullSizeOf(file);
    if (size && !this._ownSize) super.setSize(...size);
    if (!hadSize) this._turnAgain();
  }

  override setSize(width: number, height: number): void {
    this._ownSize = [width, height];
    super.setSize(width, height);
  }

  override setSizeGrid(insets: readonly number[], width: number, height: number): void {
    this._ownSize = [width, height];
    super.setSizeGrid(insets, width, height);
  }

  protected get _isLost(): boolean {
    return this._lost !== undefined;
  }

  protected get _hasOwnSize(): boolean {
    return this._ownSize !== undefined;
  }

  /** The picture of an address has got lost. */
  protected _lose(address: string): void {
    const come = () => {
      this._lost = undefined;
      this._fill(this._content);
    };
    this._lost ??= wantPicture(address, come, true);
  }

  /** Shows something else, as large as its owner wants it. */
  protected _fill(content: unknown): void {
    this._ask(content);
    if (this._ownSize) super.setSize(...this._ownSize);
  }

  /** What has got lost isn't asked for any more. */
  private _giveUp(): void {
    this._lost?.end();
    this._lost = undefined;
  }

  override leave(): void {
    super.leave();
    this._giveUp();
  }
}
