import type { HostTouch, WheelCallback } from '../HostApi';
import type { PointerKind, Surface } from '../Machine';

const KINDS: Record<string, PointerKind> = {
  pointerdown: 'down',
  pointermove: 'move',
  pointerup: 'up',
  pointercancel: 'cancel',
  pointerleave: 'cancel',
};

/** What browsers count the wheel in, by `deltaMode`, and how many of that make a notch: pixels, lines, pages. */
const NOTCH = [100, 3, 1];

/** A canvas of the page. Its size on the page is the page's business; touches arrive in the player's pixels. */
export class PageSurface implements Surface {
  private readonly _listeners: ((kind: PointerKind, touch: HostTouch) => void)[] = [];
  private readonly _wheels: WheelCallback[] = [];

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

  onPointer(listener: (kind: PointerKind, touch: HostTouch) => void): void {
    this._listeners.push(listener);
  }

  onWheel(listener: WheelCallback): void {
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
    for (const listener of this._listeners) listener(kind, touch);
  };

  /** Browsers count upwards when the wheel turns towards the reader. */
  private readonly _onWheel = ({ deltaY, deltaMode }: WheelEvent): void => {
    for (const listener of this._wheels) listener(-deltaY / NOTCH[deltaMode]);
  };

  private _toCanvas(event: PointerEvent): HostTouch {
    const { canvas, _density: density } = this;
    const box = canvas.getBoundingClientRect();
    return {
      x: ((event.clientX - box.left) * canvas.width) / box.width / density,
      y: ((event.clientY - box.top) * canvas.height) / box.height / density,
    };
  }
}

function preventDefault(event: Event): void {
  event.preventDefault();
}
