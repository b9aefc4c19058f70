import type { HostTouch } from '../HostApi';
import type { PointerKind, PointerListener, Surface, WheelTurn } from '../Machine';

const KINDS: Record<string, PointerKind> = {
  pointerdown: 'down',
  pointermove: 'move',
  pointerup: 'up',
  pointercancel: 'cancel',
  pointerleave: 'cancel',
};

/** What a finger covers, in pixels of the page. */
const FINGER = 44;

/** What browsers count the wheel in, by `deltaMode`, and how many of that make a notch: pixels, lines, pages. */
const NOTCH = [100, 3, 1];
/** How far a notch moves a page, in its pixels. */
const NOTCH_WAY = 100;

/** A canvas of the page. Its size on the page is the page's business; touches arrive in the player's pixels. */
export class PageSurface implements Surface {
  private readonly _listeners: PointerListener[] = [];
  private readonly _wheels: ((turn: WheelTurn) => void)[] = [];

  constructor(
    readonly canvas: HTMLCanvasElement,
    private readonly _density = 1,
  ) {
    // Without this the browser takes a drag for scrolling and cancels the touch.
    canvas.style.touchAction = 'none';
    for (const type of Object.keys(KINDS)) canvas.addEventListener(type, this._onPointer as EventListener);
    canvas.addEventListener('wheel', this._onWheel, { passive: true });
    canvas.addEventListener('contextmenu', preventDefault);
  }

  onPointer(listener: PointerListener): void {
    this._listeners.push(listener);
  }

  onWheel(listener: (turn: WheelTurn) => void): void {
    this._wheels.push(listener);
  }

  dispose(): void {
    const { canvas } = this;
    for (const type of Object.keys(KINDS)) canvas.removeEventListener(type, this._onPointer as EventListener);
    canvas.removeEventListener('wheel', this._onWheel);
    canvas.removeEventListener('contextmenu', preventDefault);
    canvas.remove();
  }

  /** One finger plays: further ones and other mouse buttons are passed by. */
  private readonly _onPointer = (event: PointerEvent): void => {
    if (!event.isPrimary || event.button > 0) return;
    const kind = KINDS[event.type];
    // A drag that leaves the canvas still ends here.
    if (kind === 'down') this.canvas.setPointerCapture(event.pointerId);
    const touch = this._toCanvas(event);
    const finger = event.pointerType === 'mouse' ? 0 : this._scaled(FINGER, 0).x;
    for (const listener of this._listeners) listener(kind, touch, finger);
  };

  /** Browsers count upwards when the wheel turns towards the reader. */
  private readonly _onWheel = (event: WheelEvent): void => {
    // It zooms the page.
    if (event.ctrlKey) return;
    const notch = NOTCH[event.deltaMode];
    const [across, amount] = [-event.deltaX / notch, -event.deltaY / notch];
    const way = this._scaled(across * NOTCH_WAY, amount * NOTCH_WAY);
    for (const listener of this._wheels) listener({ amount, at: this._toCanvas(event), way });
  };

  private _toCanvas({ clientX, clientY }: MouseEvent): HostTouch {
    const { left, top } = this.canvas.getBoundingClientRect();
    return this._scaled(clientX - left, clientY - top);
  }

  /** The player's pixels for those of the page. */
  private _scaled(x: number, y: number): HostTouch {
    const { canvas, _density: density } = this;
    const { width, height } = canvas.getBoundingClientRect();
    return { x: (x * canvas.width) / width / density, y: (y * canvas.height) / height / density };
  }
}

function preventDefault(event: Event): void {
  event.preventDefault();
}
