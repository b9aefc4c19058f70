import type { HostClock } from '../Machine';

/** Real time: frames come with the browser's own, which rest while the page is hidden. */
export class PageClock implements HostClock {
  private readonly _frames = new Set<() => void>();
  private _running = false;

  now(): number {
    return performance.now();
  }

  wallTime(): number {
    return Date.now();
  }

  setTimeout(callback: () => void, delay: number): number {
    return window.setTimeout(callback, delay);
  }

  setInterval(callback: () => void, period: number): number {
    return window.setInterval(callback, period);
  }

  /** Timeouts and intervals share their numbers, so one call ends either. */
  clear(id: number): void {
    window.clearTimeout(id);
  }

  onFrame(callback: () => void): () => void {
    this._frames.add(callback);
    if (!this._running) this._next();
    return () => this._frames.delete(callback);
  }

  private _next(): void {
    this._running = this._frames.size > 0;
    if (this._running) requestAnimationFrame(this._step);
  }

  /** Asks for the next frame first: an error in one frame must not be the last. */
  private readonly _step = (): void => {
    this._next();
    for (const callback of this._frames) callback();
  };
}
