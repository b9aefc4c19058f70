import type { Host } from '../Host';
import type { WheelCallback } from '../HostApi';
import type { Surface } from '../Machine';
import { ParentElement } from './Element';

const DEFAULT_RATE = 60;

/** Browsers' frames come a little early or late: part of a period by which one may be early and still count. */
const TOLERANCE = 0.25;

/**
 * How far each picture draws the next frame to its own beat, of 1. Screens have nearly 60 pictures a second, and pages hear
 * of them late: frames with a beat of their own would by turns be two for one picture and none for the next.
 */
const PULL = 0.02;

/** A slow device shows a picture for so many frames at the most. Whatever else a pause has left out isn't made up for. */
const MOST_FRAMES = 6;

/**
 * The root of a scene graph on one drawing surface. Players count frames: however seldom a device draws, they're called for
 * each frame that is due.
 */
export class CanvasElement extends ParentElement {
  override readonly kind = 'canvas';
  /** Called for each frame, before the picture that shows it. */
  onFrame: (() => void) | null = null;
  readonly wheelListeners = new Set<WheelCallback>();
  /** Milliseconds between frames; 0 for none. */
  private _period = 1000 / DEFAULT_RATE;
  /** When the next frame is due; absent: at once. */
  private _due?: number;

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
    this._due = undefined;
  }

  /** A new picture of the clock: it shows the frames that are due, if there are any. */
  frame(now: number): void {
    const period = this._period;
    if (period === 0) return;
    const due = this._due ?? now;
    const frames = Math.floor((now - due) / period + TOLERANCE) + 1;
    if (frames < 1) return;
    const wasPaused = frames > MOST_FRAMES;
    const next = now + period;
    const planned = due + frames * period;
    this._due = wasPaused ? next : planned + (next - planned) * PULL;
    const steps = wasPaused ? MOST_FRAMES : frames;
    try {
      for (let step = 0; step < steps && this._isRunningAt(period); step++) this._step();
    } finally {
      if (!this.destroyed) this._host.painter.draw(this.view, this.surface.canvas);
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

  /** A frame may end the canvas, or change its rate. */
  private _isRunningAt(period: number): boolean {
    return !this.destroyed && this._period === period;
  }

  private _step(): void {
    this.onFrame?.();
    for (const element of this._host.moving) element.step();
  }
}
