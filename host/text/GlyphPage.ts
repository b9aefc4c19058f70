import { CanvasSource, Rectangle, Texture } from 'pixi.js';
import { Pen } from './Pen';

/** Cell heights are rounded up to this many pixels, so that fonts of nearly one size share their shelves. */
const HEIGHT_STEP = 8;

function roundHeight(height: number): number {
  return Math.ceil(height / HEIGHT_STEP) * HEIGHT_STEP;
}

/** Letters take half a cell, ideographs a whole one: few widths, so few half-empty shelves. */
function roundWidth(width: number, cellHeight: number): number {
  return Math.ceil((2 * width) / cellHeight) * (cellHeight / 2);
}

/** A row of equal cells across a page. */
interface Shelf {
  y: number;
  height: number;
  cellWidth: number;
  nextX: number;
  readonly free: GlyphCell[];
  used: number;
}

/** Room for one glyph. Its texture serves every glyph that stands there in turn and shows no more than that. */
export interface GlyphCell {
  readonly page: GlyphPage;
  readonly shelf: Shelf;
  readonly x: number;
  readonly y: number;
  readonly texture: Texture;
}

/** One canvas full of glyphs, and the texture source that PixiJS draws them from. */
export class GlyphPage {
  readonly pen: Pen;
  private readonly _source: CanvasSource;
  private readonly _side: number;
  private _shelves: Shelf[] = [];
  private _changed = false;

  /** All is counted in the player's pixels, each of which has `density` of the canvas along a side. */
  constructor(canvas: HTMLCanvasElement, density: number) {
    this._side = canvas.width / density;
    this.pen = Pen.on(canvas);
    this.pen.context.scale(density, density);
    this._source = new CanvasSource({ resource: canvas, resolution: density });
  }

  /** The smallest page that holds a glyph of this size. */
  static cellSide(width: number, height: number): number {
    const cellHeight = roundHeight(height);
    return Math.max(roundWidth(width, cellHeight), cellHeight);
  }

  get isEmpty(): boolean {
    return this._shelves.length === 0;
  }

  /** Finds room for a glyph and clears it; nothing when the page is full. */
  take(width: number, height: number): GlyphCell | null {
    const cellHeight = roundHeight(height);
    const cellWidth = roundWidth(width, cellHeight);
    const shelf = this._shelfFor(cellWidth, cellHeight);
    if (!shelf) return null;
    shelf.used++;
    this._changed = true;
    const cell = shelf.free.pop() ?? this._cut(shelf);
    this.pen.context.clearRect(cell.x, cell.y, cellWidth, cellHeight);
    cell.texture.frame.width = width;
    cell.texture.frame.height = height;
    cell.texture.updateUvs();
    return cell;
  }

  give(cell: GlyphCell): void {
    cell.shelf.used--;
    cell.shelf.free.push(cell);
  }

  /** Lets go of the empty shelves at the foot of the page, so that other sizes can stand there. */
  trim(): void {
    while (this._shelves.length > 0 && this._shelves[this._shelves.length - 1].used === 0) {
      for (const cell of this._shelves.pop()!.free) cell.texture.destroy();
    }
  }

  /** Hands the page to the renderer again when glyphs were drawn on it. */
  upload(): void {
    if (!this._changed) return;
    this._changed = false;
    this._source.update();
  }

  dispose(): void {
    for (const shelf of this._shelves) for (const cell of shelf.free) cell.texture.destroy();
    this._shelves = [];
    this._source.destroy();
  }

  private _shelfFor(cellWidth: number, height: number): Shelf | null {
    let foot = 0;
    for (const shelf of this._shelves) {
      foot = shelf.y + shelf.height;
      if (shelf.height !== height || shelf.cellWidth !== cellWidth) continue;
      if (shelf.free.length > 0 || shelf.nextX + cellWidth <= this._side) return shelf;
    }
    if (foot + height > this._side || cellWidth > this._side) return null;
    const shelf: Shelf = { y: foot, height, cellWidth, nextX: 0, free: [], used: 0 };
    this._shelves.push(shelf);
    return shelf;
  }

  private _cut(shelf: Shelf): GlyphCell {
    const x = shelf.nextX;
    shelf.nextX += shelf.cellWidth;
    const frame = new Rectangle(x, shelf.y, shelf.cellWidth, shelf.height);
    return { page: this, shelf, x, y: shelf.y, texture: new Texture({ source: this._source, frame }) };
  }
}
