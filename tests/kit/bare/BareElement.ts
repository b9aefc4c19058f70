import type { HostTouch } from '../../../host/HostApi';

export type Kind =
  | 'canvas'
  | 'container'
  | 'fixed-area container'
  | 'picture'
  | 'button'
  | 'text'
  | 'shape'
  | 'animation'
  | 'weather'
  | 'video';

export interface Listener {
  readonly kind: string;
  readonly callback: (...values: unknown[]) => void;
  readonly parameter: unknown;
  readonly caller: unknown;
}

interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Nothing lies in it; it grows with what it's joined to. */
const EMPTY: Box = { left: 0, top: 0, right: 0, bottom: 0 };

const HOLDS: ReadonlySet<Kind> = new Set(['canvas', 'container', 'fixed-area container']);

/** What a player has put on the stage, as far as it can be read, touched or asked for. Nothing turns. */
export class BareElement {
  parent: BareElement | null = null;
  readonly children: BareElement[] = [];
  /** Its place among its parent's children. */
  index = 0;
  isDestroyed = false;

  x = 0;
  y = 0;
  anchor = { x: 0, y: 0 };
  scale = { x: 1, y: 1 };
  /** By how much the children are shifted. */
  offset = { x: 0, y: 0 };
  opacity = 1;
  isVisible = true;

  takesTouch = true;
  blocksTouch = true;
  listeners: Listener[] = [];
  /** One for each action that runs on it. */
  actions: object[] = [];

  /** An address or a text. */
  content = '';
  /** As the player has set it; 0 for its own. */
  width = 0;
  height = 0;
  /** The same for a picture that keeps its edges. */
  stretch: { width: number; height: number } | null = null;
  /** What its picture measures. */
  own = { width: 0, height: 0 };
  /** The frame of the picture that is shown. */
  clip: { width: number; height: number } | null = null;
  font = { size: 20, lineHeight: 0 };
  /** What calls back for each of its pictures. */
  onLoaded?: () => void;
  onFailed?: () => void;

  constructor(readonly kind: Kind) {}

  get holdsOthers(): boolean {
    return HOLDS.has(this.kind);
  }

  /** Its unscaled size: that of a container is the extent of its children. */
  get size(): { width: number; height: number } {
    if (this.kind === 'canvas') return { width: this.width, height: this.height };
    if (this.holdsOthers) {
      const boxes = this.children.map(child => child._boxInParent);
      return {
        width: Math.max(0, ...boxes.map(({ right }) => right)),
        height: Math.max(0, ...boxes.map(({ bottom }) => bottom)),
      };
    }
    if (this.kind === 'text') return this.textSize;
    const { width, height } = this.clip ?? this.own;
    return {
      width: this.stretch?.width || this.width || width,
      height: this.stretch?.height || this.height || height,
    };
  }

  /** Letters are as wide as high, or half of that in narrow scripts; a box breaks the lines. */
  get textSize(): { width: number; height: number } {
    const { size, lineHeight } = this.font;
    const widths = this.content
      .split('\n')
      .map(line => [...line].reduce((width, letter) => width + (letter > '\u2e7f' ? size : size / 2), 0));
    const room = this.width || Number.POSITIVE_INFINITY;
    const lines = widths.reduce((count, width) => count + Math.max(Math.ceil(width / room), 1), 0);
    return {
      width: Math.min(Math.max(...widths), room),
      height: this.content ? lines * (lineHeight || size * 1.25) : 0,
    };
  }

  /** Where it's seen on the canvas. */
  get box(): Box {
    let { left, top, right, bottom } = this._area;
    for (let element: BareElement = this; element.parent; element = element.parent) {
      const { parent } = element;
      [left, top] = element._toParent(left, top);
      [right, bottom] = element._toParent(right, bottom);
      left += parent.offset.x;
      right += parent.offset.x;
      top += parent.offset.y;
      bottom += parent.offset.y;
    }
    return { left, top, right, bottom };
  }

  get middle(): HostTouch {
    const { left, top, right, bottom } = this.box;
    return { x: (left + right) / 2, y: (top + bottom) / 2 };
  }

  /** Whether the reader can see its middle; what lies over it doesn't count. */
  get isSeen(): boolean {
    const { x, y } = this.middle;
    for (let element: BareElement = this; ; element = element.parent) {
      if (!element.isVisible || element.opacity <= 0) return false;
      if (element._cutsOff && !element.covers(x, y)) return false;
      if (!element.parent) return element.kind === 'canvas';
    }
  }

  covers(x: number, y: number): boolean {
    const { left, top, right, bottom } = this.box;
    return x >= left && x < right && y >= top && y < bottom;
  }

  /** What a touch reaches, topmost first, down to the first element that blocks it. */
  reachedAt(x: number, y: number, reached: BareElement[] = []): BareElement[] {
    if (!this.isVisible || (this._cutsOff && !this.covers(x, y))) return reached;
    for (const child of [...this.children].reverse()) {
      child.reachedAt(x, y, reached);
      if (reached.at(-1)?.blocksTouch) return reached;
    }
    if (this.takesTouch && this.listeners.length > 0 && this.covers(x, y)) reached.push(this);
    return reached;
  }

  /** Equal indexes keep the order in which they were added. */
  add(child: BareElement, index = child.index): void {
    child.parent?.remove(child);
    child.parent = this;
    child.index = index;
    const above = this.children.findIndex(other => other.index > index);
    this.children.splice(above < 0 ? this.children.length : above, 0, child);
  }

  remove(child: BareElement): void {
    if (child.parent !== this) return;
    child.parent = null;
    this.children.splice(this.children.indexOf(child), 1);
  }

  destroy(): void {
    this.parent?.remove(this);
    for (const child of [...this.children]) child.destroy();
    this.isDestroyed = true;
    this.listeners = [];
  }

  private get _cutsOff(): boolean {
    return this.kind === 'canvas' || this.kind === 'fixed-area container';
  }

  /** Where it takes touches, in its own pixels. */
  private get _area(): Box {
    const { width, height } = this.holdsOthers && this.width && this.height ? this : this.size;
    return { ...EMPTY, right: width, bottom: height };
  }

  private get _boxInParent(): Box {
    const { width, height } = this.size;
    const [left, top] = this._toParent(0, 0);
    const [right, bottom] = this._toParent(width, height);
    return { left, top, right, bottom };
  }

  private _toParent(x: number, y: number): [x: number, y: number] {
    const { anchor, scale } = this;
    const { width, height } = anchor.x || anchor.y ? this.size : { width: 0, height: 0 };
    return [this.x + (x - anchor.x * width) * scale.x, this.y + (y - anchor.y * height) * scale.y];
  }
}
