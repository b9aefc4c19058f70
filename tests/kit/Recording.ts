import type { HostApi } from '../../host/HostApi';
import { Element } from '../../host/scene/Element';

/** One call: the function's name, then its arguments. */
export type RecordedCall = [name: keyof HostApi, ...values: unknown[]];

/**
 * What a player asks of its host, call by call. An element reads as its kind and a number in order of appearance
 * ("container 2"), a function as "function", any other object with a class as that class; arguments left out at
 * the end are cut off.
 */
export class Recording {
  calls: RecordedCall[] = [];
  private readonly _names = new Map<Element, string>();
  private readonly _counts = new Map<string, number>();
  private readonly _originals = new Map<string, unknown>();

  /** Listens in on the functions of a host that stand on `target`. */
  constructor(
    names: string[],
    private readonly _target: Record<string, unknown>,
  ) {
    for (const name of names) this._wrap(name as keyof HostApi);
  }

  /** The calls of some functions only. */
  of(...names: (keyof HostApi)[]): RecordedCall[] {
    return this.calls.filter(([name]) => names.includes(name));
  }

  /** The calls so far; the recording goes on empty. */
  take(): RecordedCall[] {
    const { calls } = this;
    this.calls = [];
    return calls;
  }

  stop(): void {
    for (const [name, original] of this._originals) this._target[name] = original;
    this._originals.clear();
  }

  private _wrap(name: keyof HostApi): void {
    const original = this._target[name] as (...values: unknown[]) => unknown;
    this._originals.set(name, original);
    this._target[name] = (...values: unknown[]) => {
      const shown = values.map(value => this._show(value));
      while (shown.length > 0 && shown.at(-1) === undefined) shown.pop();
      this.calls.push([name, ...shown]);
      const answer = original(...values);
      // New elements are numbered as they're made, not when they're first used.
      this._show(answer);
      return answer;
    };
  }

  private _show(value: unknown): unknown {
    if (value instanceof Element) return this._nameOf(value);
    if (typeof value === 'function') return 'function';
    if (Array.isArray(value)) return value.map(each => this._show(each));
    if (typeof value !== 'object' || value === null) return value;
    const maker = value.constructor;
    return maker && maker !== Object ? maker.name : value;
  }

  private _nameOf(element: Element): string {
    const known = this._names.get(element);
    if (known) return known;
    const count = (this._counts.get(element.kind) ?? 0) + 1;
    const name = `${element.kind} ${count}`;
    this._counts.set(element.kind, count);
    this._names.set(element, name);
    return name;
  }
}
