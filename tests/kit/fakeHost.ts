import { vi } from 'vitest';
import type { HostApi } from '../../host/HostApi';
import { SALInterface } from '../../src/engine/sal/SALInterface';
import { findLast, findLastIndex } from '../../src/engine/utils/lists';

type Call = [name: string, ...values: unknown[]];
type HostFunctions = Record<string, ((...values: never[]) => unknown) | undefined>;

/** A host that writes every call down, without arguments that are left out at the end. Its functions stand on the global object until `vi.unstubAllGlobals`. */
export class FakeHost {
  calls: Call[] = [];

  constructor(functions: HostFunctions) {
    for (const [name, run] of Object.entries(functions)) {
      vi.stubGlobal(name, (...values: unknown[]) => {
        const given = values.slice(0, findLastIndex(values, value => value !== undefined) + 1);
        this.calls.push([name, ...given]);
        return (run as (...values: unknown[]) => unknown)(...given);
      });
    }
  }

  /** The arguments of every call of one function, in order. */
  of(name: keyof HostApi): unknown[][] {
    return this.calls.filter(([called]) => called === name).map(([, ...values]) => values);
  }

  /** All that was logged. */
  get log(): unknown[] {
    return this.of('SAL_log').map(([line]) => line);
  }

  /** What was called since the last time, all of it or some functions only. */
  take(...names: string[]): Call[] {
    const { calls } = this;
    this.calls = [];
    return names.length ? calls.filter(([name]) => names.includes(name)) : calls;
  }

  last(name: string): Call {
    return findLast(this.calls, ([called]) => called === name)!;
  }

  /** The callback that the last call of a function brought along. */
  callback(name: string, at = 0): (...values: unknown[]) => void {
    const callbacks = this.last(name).filter(value => typeof value === 'function');
    return callbacks[at] as (...values: unknown[]) => void;
  }
}

/** A host that has these functions, a log and timers that never run out, and lacks all others. */
export function fakeHost(functions: Partial<HostApi> = {}): FakeHost {
  globalThis.windowInfo ??= { width: 1080, height: 1920, plat: 'h5' };
  vi.stubGlobal('SAL_setTimeout', () => 0);
  vi.stubGlobal('SAL_clearTimeout', () => {});
  return new FakeHost({ SAL_log: () => {}, ...functions });
}

/**
 * A host with every function, for tests of what a node sends. It draws nothing; its elements are readable names
 * ("container 1"), numbered by kind as they're made. `answers` says what some functions do.
 */
export function blindHost(answers: HostFunctions = {}, width = 1080, height = 1920): FakeHost {
  globalThis.windowInfo = { width, height, plat: 'h5' };
  const counts = new Map<string, number>();
  const nameElement = (name: string): string => {
    const kind = name.slice(3).toLowerCase();
    const count = (counts.get(kind) ?? 0) + 1;
    counts.set(kind, count);
    return `${kind} ${count}`;
  };
  let timers = 0;
  const answerTo = (name: string) => {
    if (name === 'SALAction') return (action: unknown) => action;
    if (name === 'SALColor') return (...parts: unknown[]) => parts.join(' ');
    if (name === 'SAL_getCanvas') return () => 'canvas';
    if (name === 'SAL_setTimeout') return () => ++timers;
    if (name.startsWith('SAL_get')) return () => 0;
    return name.startsWith('SAL_') ? () => undefined : () => nameElement(name);
  };
  const names = Object.keys(SALInterface).filter(name => name.startsWith('SAL'));
  return new FakeHost(Object.fromEntries(names.map(name => [name, answers[name] ?? answerTo(name)])));
}
