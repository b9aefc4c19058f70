import { SALInterface } from '../../sal/SALInterface';
import { Container } from '../Container';
import type { CultivateDisplayObject } from '../CultivateDisplayObject';
import type { UIBaseView } from '../UIBaseView';

export interface ListCell extends UIBaseView {
  /** Whether its next step would change nothing, as far as it knows. */
  readonly isAtRest?: boolean;
  /** Set by the list. One that can rest calls it when somebody has given it something to do. */
  $wake?: () => void;
  /** Leaves the list for a while, empty. */
  recover?(): void;
}

/** Pixels beyond the screen in which cells are kept: some show more than their size. */
const MARGIN = 200;
/** Pixels; farther than any list goes. */
const EVERYWHERE = 1e9;
/** Pixels that the screen may move over the cells before they are looked at anew. */
const SLACK = 100;
/** Resting cells out of view that step in a frame all the same: what nobody has told of comes out sooner or later. */
const TURNS = 4;

/**
 * Holds the cells of a list. In one that scrolls those beyond the screen leave the host's tree, and don't step while
 * they're at rest: a frame costs what is on show, however long the list.
 */
export class ListContent extends Container {
  /** Whether cells may come and go with the view. */
  isScrolled = false;
  private readonly _away = new Set<ListCell>();
  /** The cells that step in each frame: those in view, and those that are busy. */
  private readonly _active = new Set<ListCell>();
  /** The cells by which the host measures whatever holds the list: they never leave. */
  private _rightmost?: ListCell;
  private _lowest?: ListCell;
  /** Where the cells end, free room in them included. */
  private _cellsWidth = 0;
  private _cellsHeight = 0;
  private _nextTurn = 0;
  // What the screen shows, in the content's own pixels: now, and when the cells were looked at
  private readonly _view = { left: 0, top: 0, right: 0, bottom: 0 };
  private readonly _seen = { left: Number.NaN, top: 0, right: 0, bottom: 0 };

  get cells(): ListCell[] {
    return this._childList as ListCell[];
  }

  /** Cells lie over each other in their order, whenever they come back. */
  override addChild(child: CultivateDisplayObject): void {
    const cell = child as ListCell;
    this._active.add(cell);
    cell.$wake ??= () => {
      if (this._away.has(cell)) this._active.add(cell);
    };
    super.addChild(cell);
    SALInterface.SAL_setElementIndex(this._node, cell.node, this._childList.length - 1);
    this.$resize = true;
  }

  override removeChild(child: CultivateDisplayObject): void {
    const cell = child as ListCell;
    super.removeChild(cell);
    this._away.delete(cell);
    this._active.delete(cell);
    this.$resize = true;
  }

  override update(): void {
    if (this.isScrolled) this._followView();
    for (const cell of this._active) this._step(cell);
    for (let turn = 0; turn < TURNS && this._active.size < this.cells.length; turn++) {
      this._nextTurn = (this._nextTurn + 1) % this.cells.length;
      const cell = this.cells[this._nextTurn];
      if (!this._active.has(cell)) this._step(cell);
    }
    this.layoutUpdate();
  }

  private _step(cell: ListCell): void {
    cell.update();
    if (!this._away.has(cell)) return;
    if (cell.isAtRest) this._active.delete(cell);
    else this._active.add(cell);
  }

  override refreshDisplayObjectWH(): void {
    this._findEdges();
    this._autoW = this._cellsWidth;
    this._autoH = this._cellsHeight;
    this._isRefreshAutoWH = false;
  }

  private _followView(): void {
    const { _view: view, _seen: seen } = this;
    this._measureView();
    const isNear = (side: keyof typeof view) => Math.abs(view[side] - seen[side]) <= SLACK;
    this._findEdges();
    if (isNear('left') && isNear('top') && isNear('right') && isNear('bottom')) return;
    Object.assign(seen, view);
    this.cells.forEach((cell, place) => {
      const isSeen = this._isInView(cell) || cell === this._rightmost || cell === this._lowest;
      if (isSeen !== this._away.has(cell)) return;
      if (isSeen) {
        this._away.delete(cell);
        this._active.add(cell);
        SALInterface.SAL_addElement(this._node, cell.node);
        SALInterface.SAL_setElementIndex(this._node, cell.node, place);
      } else {
        this._away.add(cell);
        SALInterface.SAL_removeElement(this._node, cell.node);
      }
    });
  }

  /** The outermost widget is as large as the screen. */
  private _measureView(): void {
    let [x, y, scaleX, scaleY] = [0, 0, 1, 1];
    let node: CultivateDisplayObject = this;
    let isPlain = true;
    for (; node.parent; node = node.parent) {
      isPlain &&= node.isPlainlyPlaced;
      x = x * node.scaleX + node.x;
      y = y * node.scaleY + node.y;
      scaleX *= node.scaleX;
      scaleY *= node.scaleY;
    }
    const { _view: view } = this;
    // A list that is turned or mirrored is left whole.
    view.left = isPlain ? -x / scaleX : -EVERYWHERE;
    view.top = isPlain ? -y / scaleY : -EVERYWHERE;
    view.right = isPlain ? (node.innerWidth - x) / scaleX : EVERYWHERE;
    view.bottom = isPlain ? (node.innerHeight - y) / scaleY : EVERYWHERE;
  }

  private _isInView(cell: ListCell): boolean {
    const { left, top, right, bottom } = this._view;
    const isApart =
      cell.x > right + MARGIN ||
      cell.y > bottom + MARGIN ||
      cell.x + cell.width < left - MARGIN ||
      cell.y + cell.height < top - MARGIN;
    return !isApart;
  }

  /** After cells have come, gone, moved or grown. */
  private _findEdges(): void {
    if (!this.$resize) return;
    this.$resize = false;
    // The cells are to be looked at anew.
    this._seen.left = Number.NaN;
    let [right, bottom] = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY];
    this._rightmost = undefined;
    this._lowest = undefined;
    this._cellsWidth = 0;
    this._cellsHeight = 0;
    for (const cell of this.cells) {
      const drawnRight = cell.x + SALInterface.SAL_getElementWidth(cell.node) * cell.scaleX;
      const drawnBottom = cell.y + SALInterface.SAL_getElementHeight(cell.node) * cell.scaleY;
      if (drawnRight > right) {
        right = drawnRight;
        this._rightmost = cell;
      }
      if (drawnBottom > bottom) {
        bottom = drawnBottom;
        this._lowest = cell;
      }
      this._cellsWidth = Math.max(this._cellsWidth, drawnRight, cell.x + cell.width);
      this._cellsHeight = Math.max(this._cellsHeight, drawnBottom, cell.y + cell.height);
    }
  }
}
