import { Element } from './Element';

/** A text drawn from the shared glyph pages. */
export class TextElement extends Element {
  override readonly kind = 'text';

  get width(): number {
    throw new Error('not built yet');
  }

  get height(): number {
    throw new Error('not built yet');
  }

  setSize(_width: number, _height: number): void {
    throw new Error('not built yet');
  }
}
