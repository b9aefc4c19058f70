import type { LDisplayObject } from '../../../root/LDisplayObject';
import { Tween } from '../../../root/Tween';

interface Fade {
  alpha: number;
  /** Milliseconds of the engine's clock. */
  time: number;
  done?: () => void;
}

/** Fades a node in and out, each time to the end; it's visible whenever there is anything to see. */
export class FadeQueue {
  private _waiting: Fade[] = [];
  private _running: Fade | null = null;
  private _tween?: Tween;

  constructor(private readonly _node: LDisplayObject) {}

  get isRunning(): boolean {
    return this._running !== null;
  }

  add(alpha: number, time: number, done?: () => void): void {
    this._waiting.push({ alpha, time, done });
    if (!this._running) this._next();
  }

  /** Drops all fades; answers what should have followed them. */
  clear(): (() => void)[] {
    const dropped = this._running ? [this._running, ...this._waiting] : this._waiting;
    this._tween?.remove();
    this._tween = undefined;
    this._running = null;
    this._waiting = [];
    return dropped.flatMap(({ done }) => done ?? []);
  }

  private _next(): void {
    const fade = this._waiting.shift() ?? null;
    this._running = fade;
    if (!fade) return;
    const { alpha, time } = fade;
    const node = this._node;
    if (alpha > 0) node.visible = true;
    if (node.alpha === alpha) this._end(fade);
    else {
      this._tween = Tween.get(node)
        .to({ alpha }, time)
        .call(() => this._end(fade));
    }
  }

  private _end(fade: Fade): void {
    if (this._running !== fade) return;
    this._tween = undefined;
    if (fade.alpha === 0) this._node.visible = false;
    fade.done?.();
    // What followed may have ended all fades.
    if (this._running === fade) this._next();
  }
}
