/*
 * Plays the part of the page around the player, with fakes for the storage, the network and the
 * player's own entry points. Each test puts its fakes into the global scope, and `afterEach` takes
 * them out again.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../host/node/MemoryStore';
import { account } from '../../web/game/account';
import { offerTextSpeeds } from '../../web/game/textSpeed';

/**
 * `vi.mock` is moved above the imports, so the function that it hands out has to exist by then,
 * too.
 */
const askReader = vi.hoisted(() => vi.fn());
vi.mock('../../web/game/askReader', () => ({ askReader }));

afterEach(() => vi.unstubAllGlobals());

function stubStorage(): void {
  const store = new MemoryStore();
  const setItem = (key: string, text: string) => store.set(key, text);
  vi.stubGlobal('localStorage', { getItem: (key: string) => store.get(key), setItem });
}

it('tells the player of a new reader, and nothing of the flowers of the last one, when the platform is out of reach', async () => {
  stubStorage();
  const data = { haveFlower: 5, totalFlower: 5 };
  // The first request brings 5 flowers and each later one fails, so a 5 seen with Ben could only
  // be Ann's.
  const fetched = vi
    .fn()
    .mockResolvedValueOnce({ json: async () => ({ data }) })
    .mockRejectedValue('offline');
  vi.stubGlobal('fetch', fetched);
  const changed = vi.fn();
  vi.stubGlobal('WebUserChangeData', changed);
  for (const name of ['Ann', 'Ben']) {
    askReader.mockResolvedValue(name);
    await account.login?.();
    await vi.waitFor(() => expect(changed).toHaveBeenCalled());
    expect(account.user?.()).toMatchObject({ userName: name, haveFlower: name === 'Ann' ? 5 : 0 });
    // Without this, the wait for Ben would end at once on Ann's call.
    changed.mockClear();
  }
});

it('lets lines take the time that their authors give them, until the reader has chosen another speed', () => {
  stubStorage();
  const told = vi.fn();
  vi.stubGlobal('WebFontSpeedControl', told);
  offerTextSpeeds();
  globalThis.keepTextSpeed?.('fast');
  offerTextSpeeds();
  expect(told.mock.calls).toEqual([['low'], ['fast']]);
});
