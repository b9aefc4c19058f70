import type { Host } from '../Host';
import type { WheelCallback } from '../HostApi';
import type { Surface } from '../Machine';
import { ParentElement } from './Element';

const DEFAULT_RATE = 60;

/** Browsers' frames come a little early or late: part of a period by which one may be early and still count. */
const TOLERANCE = 0.25;

/** The root of a scene graph on one drawing surface; it draws and calls the player once per frame. */
export class CanvasElement extends ParentElement {
  override readonly kind = 'canvas';
  /** Called before each picture. */
  onFrame: (() => void) | null = null;
  readonly wheelListeners = new Set<WheelCallback>();
  /** Milliseconds between frames; 0 for none. */
  private _period = 1000 / DEFAULT_RATE;
  private _due = Number.NEGATIVE_INFINITY;

  constructor(
    private readonly _host: Host,
    readonly surface: Surface,
  ) {
    super();
    // The first picture would make it one; parts may be captured before that, and must find their place again.
    this.view.enableRenderGroup();
    _host.canvases.push(this);
    _host.painter.open(surface.canvas);
    surface.onPointer((kind, touch, finger) => {
      if (kind === 'down') _host.wheel.letGo();
      _host.touches.handle(this, kind, touch, finger);
    });
    surface.onWheel(({ amount, at, way }) => {
      for (const listener of [...this.wheelListeners]) listener(amount);
      if (_host.machine.dragsByWheel && !_host.touches.isHeld) _host.wheel.turn(this, at, way);
    });
  }

  override get width(): number {
    return this.surface.canvas.width / this._host.machine.density;
  }

  override get height(): number {
    return this.surface.canvas.height / this._host.machine.density;
  }

  /** The canvas keeps the size it was made with. */
  setSize(_width: number, _height: number): void {}

  /** Frames per second; 0 stops them until another rate is set. */
  setRate(rate: number): void {
    this._period = rate > 0 ? 1000 / rate : 0;
    this._due = Number.NEGATIVE_INFINITY;
  }

  /** One frame of the clock: calls the player and draws, unless its rate says that it's too early. */
  frame(now: number): void {
    const period = this._period;
    if (period === 0 || now < this._due - period * TOLERANCE) return;
    // A late frame doesn't make the next one late, and a long pause isn't made up for.
    this._due = (now - this._due < period ? this._due : now) + period;
    try {
      this.onFrame?.();
    } finally {
      if (!this.destroyed) this._draw();
    }
  }

  protected override _free(): void {
    const { canvases, glyphs, painter } = this._host;
    canvases.splice(canvases.indexOf(this), 1);
    // The font belongs to the work that was played here.
    glyphs.bitmapFont = null;
    super._free();
    painter.close(this.surface.canvas);
    this.surface.dispose();
  }

  private _draw(): void {
    for (const element of this._host.moving) element.step();
    this._host.painter.draw(this.view, this.surface.canvas);
  }
}
