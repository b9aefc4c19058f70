import { vi } from 'vitest';
import type { HostApi } from '../host/HostApi';

export interface FakeHost {
  /** The arguments of every call of one function, in order. */
  of(name: keyof HostApi): unknown[][];
  /** All that was logged. */
  readonly log: unknown[];
}

/** Puts recorded stand-ins of host functions on the global object, until `vi.unstubAllGlobals`. */
export function fakeHost(functions: Partial<HostApi> = {}): FakeHost {
  const calls = new Map<string, unknown[][]>();
  const of = (name: string) => calls.get(name) ?? [];
  for (const [name, run] of Object.entries({ SAL_log: () => {}, ...functions })) {
    calls.set(name, []);
    vi.stubGlobal(name, (...args: unknown[]) => {
      of(name).push(args);
      return (run as (...args: unknown[]) => unknown)(...args);
    });
  }
  return {
    of,
    get log() {
      return of('SAL_log').map(([line]) => line);
    },
  };
}
