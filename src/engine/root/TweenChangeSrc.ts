import type { TweenEvent } from './TweenEvent';

/** Shows a list of pictures one after the other through the target's `src`. */
export class TweenChangeSrc implements TweenEvent {
  readonly type = 'changeSrc';
  finish = false;
  private _index = 0;
  private _time = 0;

  constructor(
    private readonly _srcs: readonly string[],
    private readonly _msPerImage: number,
    private readonly _loop = true,
  ) {}

  exe(target: object, delta: number): number {
    const { _srcs, _msPerImage } = this;
    const last = _srcs.length - 1;
    this._time += delta;
    if (this._time > _msPerImage * this._index) this._index = Math.floor(this._time / _msPerImage);
    if (this._index > last) this._index = this._loop ? this._index % _srcs.length : last;
    this._show(target as { src?: string }, _srcs[this._index]);
    if (!this._loop && this._index === last) this.finish = true;
    return delta;
  }

  end(): void {
    this.finish = true;
  }

  /** Time and picture stay: an animation that doesn't loop by itself plays once, however often its tween turns. */
  reset(): void {
    this.finish = false;
  }

  dispose(): void {}

  /** A picture node loads anew whenever its address is set, so the one on show is left alone. */
  private _show(target: { src?: string }, src: string): void {
    if (target.src !== src) target.src = src;
  }
}
