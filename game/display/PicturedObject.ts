import type { FileEntry } from '../runtime/files';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { ODisplayObject } from './ODisplayObject';

/** How often a picture is asked for that doesn't come; without a network nothing is asked, and nothing counted. */
const TRIES = 5;
const DELAY_MS = 2500;

/** The size that a picture would have uncompressed, when the work's list tells it. */
export function fullSizeOf(file: FileEntry | undefined): [width: number, height: number] | undefined {
  const { w = -1, h = -1 } = (rt.quality === '31' && file?.obj) || {};
  return w === -1 ? undefined : [w, h];
}

/** Shows pictures, which are asked for again when they don't come: a button without one couldn't be tapped. */
export abstract class PicturedObject extends ODisplayObject {
  /** The host forgets a size that was set with the next picture. */
  private _ownSize: [width: number, height: number] | undefined;
  private _content: unknown;
  private _failures = 0;

  /** As the host takes the pictures of the element. */
  protected _show(content: unknown): void {
    this._content = content;
    this._ownSize = undefined;
    this._failures = 0;
    host.SAL_resetElement(this.element, content);
  }

  /** Takes over the size of the picture that has come, unless its owner has given it another. */
  protected _measure(file: FileEntry | undefined): void {
    this.width = host.SAL_getElementWidth(this.element);
    this.height = host.SAL_getElementHeight(this.element);
    const size = fullSizeOf(file);
    if (size && !this._ownSize) this.setSize(...size);
  }

  override setSize(width: number, height: number): void {
    this._ownSize = [width, height];
    super.setSize(width, height);
  }

  override setSizeGrid(insets: readonly number[], width: number, height: number): void {
    this._ownSize = [width, height];
    super.setSizeGrid(insets, width, height);
  }

  protected _askAgain(): void {
    if (++this._failures <= TRIES) this._askLater(this._content);
  }

  private _askLater(content: unknown): void {
    const { tv } = rt;
    host.SAL_setTimeout(() => {
      if (rt.tv !== tv || this._content !== content) return;
      if (rt.offline) {
        this._askLater(content);
        return;
      }
      host.SAL_resetElement(this.element, content);
      if (this._ownSize) super.setSize(...this._ownSize);
    }, DELAY_MS);
  }

  override dispose(): void {
    this._content = undefined;
    super.dispose();
  }
}
