import type { DSaveData } from '../data/screenRecords';
import { OContainer } from '../display/OContainer';
import { OSlideContainer } from '../display/OSlideContainer';
import { SaveItem } from './SaveItem';

/** The slots of the save screen, by their numbers from 0: all in a list that scrolls, or page by page. */
export class SaveSlots {
  readonly area: OSlideContainer | OContainer;
  readonly pageCount: number;
  /** Slots on a page. */
  readonly pageSize: number;
  page = 1;
  private readonly _items = new Map<number, SaveItem>();
  private readonly _columns: number;

  /** `fill` makes a slot show its save. */
  constructor(
    private readonly _look: DSaveData,
    private readonly _pictures: [normal: string, pressed: string] | undefined,
    private readonly _fill: (slot: number, item: SaveItem) => void,
    private readonly _onTap: ((slot: number) => void) | undefined,
  ) {
    const { viewport, column, max, spanRow, turnPageSwitch } = _look;
    const { width, height } = viewport;
    this._columns = Math.max(1, column);
    if (turnPageSwitch === 1) {
      this.area = new OContainer(width, height);
      this.pageSize = this._columns * Math.floor(height / spanRow);
      this.pageCount = this.pageSize ? Math.ceil(max / this.pageSize) : 0;
    } else {
      this.area = new OSlideContainer(width, height);
      this.area.setSlideEnable(Math.ceil(max / this._columns) * spanRow > height);
      this.pageSize = max;
      this.pageCount = 1;
    }
    this.area.setPosition(viewport.x, viewport.y);
  }

  /** Whether a page is on show: none is until it's known what the slots hold. */
  get isShown(): boolean {
    return this._items.size > 0;
  }

  clear(): void {
    for (const item of this._items.values()) {
      this.area.removeChild(item);
      item.dispose();
    }
    this._items.clear();
  }

  /** Draws the present page anew. */
  draw(): void {
    this.clear();
    const first = this.pageCount ? (this.page - 1) * this.pageSize : 0;
    const end = Math.min(first + this.pageSize, this._look.max);
    for (let slot = first; slot < end; slot++) this._add(slot, slot - first);
    if (this.area instanceof OSlideContainer) this.area.resetScrollBar();
  }

  private _add(slot: number, place: number): void {
    if (!this._pictures) return;
    const item = new SaveItem(this._look, this._pictures);
    const { spanCol, spanRow } = this._look;
    item.setPosition((place % this._columns) * spanCol, Math.floor(place / this._columns) * spanRow);
    item.btn.settle();
    item.btn.addClick(() => this._tap(slot));
    this._items.set(slot, item);
    this.area.addChild(item);
    this._fill(slot, item);
  }

  /** The save in a slot has changed. */
  redraw(slot: number): void {
    const item = this._items.get(slot);
    if (item) this._fill(slot, item);
  }

  /** Whether a slot is still the one that was drawn: what it shows may come late. */
  has(slot: number, item: SaveItem): boolean {
    return this._items.get(slot) === item;
  }

  /** The end of a drag is no tap. */
  private _tap(slot: number): void {
    if (this.area instanceof OSlideContainer && this.area.hasMoved) return;
    this._onTap?.(slot);
  }
}
