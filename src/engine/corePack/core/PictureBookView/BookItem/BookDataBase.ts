import { WindowStatic } from '../../../../root/WindowStatic';

/** What an older save keeps of an entry, beside what its kind adds. */
export interface SavedBookEntry {
  type: 'talk' | 'aside' | 'cg' | 'option';
  itemWidth: number;
  itemHeight: number;
}

/** What the page of a picture book knows of an entry. */
export abstract class BookDataBase {
  /** The entry's place on the page. */
  index = 0;
  private _width = 0;
  private _height = 0;

  /** A fraction of the screen's width; set in screen pixels. */
  get itemWidth(): number {
    return this._width;
  }

  set itemWidth(pixels: number) {
    this._width = pixels / WindowStatic.SCREEN_WIDTH;
  }

  /** A fraction of the screen's height; set in screen pixels. */
  get itemHeight(): number {
    return this._height;
  }

  set itemHeight(pixels: number) {
    this._height = pixels / WindowStatic.SCREEN_HEIGHT;
  }

  /** Takes what an older save has kept of the entry. */
  restore({ itemWidth, itemHeight }: SavedBookEntry): void {
    this._width = itemWidth;
    this._height = itemHeight;
  }
}
