import type { Easing } from './Ease';
import type { TweenEvent, TweenProps } from './TweenEvent';

/** Moves numeric properties of the target from where it finds them to their end values. */
export class TweenObjEvent implements TweenEvent {
  finish = false;
  private readonly _names: string[];
  private readonly _ends: number[];
  /** Read at the first run, if not before, and kept when the step runs again. */
  private readonly _starts: number[] = [];
  private _time = 0;

  constructor(
    props: TweenProps,
    private readonly _duration: number,
    private readonly _ease: Easing,
    readonly type?: string,
  ) {
    this._names = Object.keys(props);
    this._ends = Object.values(props);
  }

  /** How far it has come, in milliseconds; absent once it's there. */
  get progress(): { from: TweenProps; time: number; duration: number } | undefined {
    if (this.finish) return undefined;
    const from = Object.fromEntries(this._names.map((name, at) => [name, this._starts[at]]));
    return { from, time: this._time, duration: this._duration };
  }

  /** Takes the values of this moment as the beginning, unless there is one. */
  begin(target: object): void {
    const { _names, _starts } = this;
    if (_starts.length < _names.length) for (const name of _names) _starts.push((target as TweenProps)[name]);
  }

  exe(target: object, delta: number): number {
    const values = target as TweenProps;
    const { _names, _starts, _ends, _duration } = this;
    this.begin(target);
    this._time += delta;
    if (this._time > _duration || _duration === 0) {
      this.end(target);
      return this._time - _duration;
    }
    const done = this._ease(this._time / _duration);
    for (let i = 0; i < _names.length; i++) {
      values[_names[i]] = _starts[i] + done * (_ends[i] - _starts[i]);
    }
    return 0;
  }

  end(target: object): void {
    const values = target as TweenProps;
    for (let i = 0; i < this._names.length; i++) values[this._names[i]] = this._ends[i];
    this.finish = true;
  }

  reset(): void {
    this._time = 0;
    this.finish = false;
  }

  dispose(): void {
    this._names.length = 0;
  }
}
