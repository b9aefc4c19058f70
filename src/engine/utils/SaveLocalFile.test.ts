/*
 * Runs the shared SaveLocalFile against a storage made of a Map and a clock that moves only when a
 * test moves it. The instance keeps no values itself, so a new Map before each test is enough to
 * separate them.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { base64Encode } from '../../../codec/base64';
import { SaveLocalFile } from './SaveLocalFile';

const { instance } = SaveLocalFile;
let store: Map<string, string>;
let now: number;

beforeEach(() => {
  store = new Map();
  now = 1000;
  vi.stubGlobal('SAL_wallTime', () => now);
  vi.stubGlobal('SAL_setStorage', (key: string, text: string) => store.set(key, text));
  vi.stubGlobal('SAL_getStorage', (key: string, callback: (text?: string) => void) =>
    callback(store.get(key)),
  );
  vi.stubGlobal('SAL_getStorageInfo', () => [...store.keys()]);
  vi.stubGlobal('SAL_log', () => {});
});

/**
 * The stubbed storage answers within the call, so the one answer can be read straight after `get`.
 */
function read(key: string): unknown {
  const callback = vi.fn();
  instance.get(key, callback);
  expect(callback).toHaveBeenCalledTimes(1);
  return callback.mock.calls[0][0];
}

// Stored at 1000 for 10 seconds, 'short' expires at 11000: it is still there at exactly 11000 and
// gone at 11001. That read overwrites it with an empty value without expiry, which is why the next
// one gives ''.
it('a value is there until it expires, and one without expiry for good', () => {
  instance.set('short', { a: 1 }, 10);
  instance.set('long', 'x');
  now += 10_000;
  expect(read('short')).toEqual({ a: 1 });
  now += 1;
  expect(read('short')).toBeUndefined();
  expect(read('short')).toBe('');
  now += 1e12;
  expect(read('long')).toBe('x');
});

it('what was never stored, or was stored by somebody else, reads as absent', () => {
  store.set('null', base64Encode('null'));
  store.set('broken', base64Encode('{"val":'));
  expect([read('none'), read('null'), read('broken')]).toEqual([undefined, undefined, undefined]);
  // The first read could not parse the text and left an empty value in its place.
  expect(read('broken')).toBe('');
});

it('a full storage is an error for who writes, and none for who reads', () => {
  instance.set('short', 1, 1);
  now += 2000;
  vi.stubGlobal('SAL_setStorage', () => {
    throw new Error('full');
  });
  expect(() => instance.set('key', 1)).toThrow('key');
  // Expired at 2000 and read at 3000, so the read tries to write the empty value as well; that
  // failure must not reach the reader.
  expect(read('short')).toBeUndefined();
});
