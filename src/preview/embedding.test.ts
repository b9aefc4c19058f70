/*
 * Checks that `hearMessages` registers with a single source of window messages and lets go of it
 * again. Two fake windows stand for `windowInfo` and the global object, and each case decides
 * which of them offers listeners.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { hearMessages } from './embedding';

type Listener = (message: { origin: string; data: unknown }) => void;

/** Whatever offers window messages. */
function messageWindow() {
  const listeners = new Set<Listener>();
  return {
    addEventListener: (_type: string, listener: Listener) => void listeners.add(listener),
    removeEventListener: (_type: string, listener: Listener) => void listeners.delete(listener),
    tell: (data: unknown) => {
      for (const listener of listeners) listener({ origin: '', data });
    },
  };
}

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['a page', false, true],
  ['a host that is no page', true, false],
  ['a host that offers them twice', true, true],
])('messages are heard once on %s, until nobody wants them', (_host, onInfo, onGlobal) => {
  const [info, global] = [messageWindow(), messageWindow()];
  vi.stubGlobal('windowInfo', onInfo ? info : {});
  for (const name of ['addEventListener', 'removeEventListener'] as const) {
    vi.stubGlobal(name, onGlobal ? global[name] : undefined);
  }
  const heard: unknown[] = [];
  const stop = hearMessages(({ data }) => heard.push(data));
  const tell = (data: string) => {
    // Both windows speak each time: a listener registered with both would hear "one" twice in the
    // last case, and one removed from the wrong window would still hear "two".
    for (const window of [info, global]) window.tell(data);
  };
  tell('one');
  stop();
  tell('two');
  expect(heard).toEqual(['one']);
});
