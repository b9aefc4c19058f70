import { SALInterface } from '../src/engine/sal/SALInterface';

type Call = [name: string, ...values: unknown[]];
type Answer = (...values: never[]) => unknown;

/**
 * A host that draws nothing and writes every call down, for tests of what a node sends. Its elements are readable
 * names ("container 1"), numbered by kind as they're made.
 */
export class RecordedHost {
  calls: Call[] = [];
  private readonly _global = globalThis as unknown as Record<string, unknown>;
  private readonly _names = Object.keys(SALInterface).filter(name => name.startsWith('SAL'));
  private readonly _counts = new Map<string, number>();

  /** Puts the host's functions on the global object; `answers` says what some of them do. */
  constructor(answers: Record<string, Answer> = {}, width = 1080, height = 1920) {
    globalThis.windowInfo = { width, height, plat: 'h5' };
    for (const name of this._names) {
      const answer = answers[name] as ((...values: unknown[]) => unknown) | undefined;
      this._global[name] = (...values: unknown[]) => {
        while (values.length > 0 && values.at(-1) === undefined) values.pop();
        this.calls.push([name, ...values]);
        return answer ? answer(...values) : this._answer(name, values);
      };
    }
  }

  /** What was called since the last time, all of it or some functions only. */
  take(...names: string[]): Call[] {
    const { calls } = this;
    this.calls = [];
    return names.length ? calls.filter(([name]) => names.includes(name)) : calls;
  }

  /** The callback that the last call of a function brought along. */
  callback(name: string, at = 0): (...values: unknown[]) => void {
    const callbacks = this.last(name).filter(value => typeof value === 'function');
    return callbacks[at] as (...values: unknown[]) => void;
  }

  last(name: string): Call {
    return this.calls.filter(call => call[0] === name).at(-1)!;
  }

  remove(): void {
    for (const name of this._names) delete this._global[name];
  }

  private _answer(name: string, values: unknown[]): unknown {
    if (name === 'SALAction') return values[0];
    if (name === 'SALColor') return values.join(' ');
    if (name.startsWith('SAL_get')) return name === 'SAL_getCanvas' ? 'canvas' : 0;
    if (name === 'SAL_setTimeout') return this.calls.length;
    if (name.startsWith('SAL_')) return undefined;
    const kind = name.slice(3).toLowerCase();
    const count = (this._counts.get(kind) ?? 0) + 1;
    this._counts.set(kind, count);
    return `${kind} ${count}`;
  }
}
