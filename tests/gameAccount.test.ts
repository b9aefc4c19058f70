import { afterEach, expect, it, vi } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import { account } from '../web/game/account';

const askReader = vi.hoisted(() => vi.fn());
vi.mock('../web/game/askReader', () => ({ askReader }));

afterEach(() => vi.unstubAllGlobals());

it('tells the player of a new reader, and nothing of the flowers of the last one, when the platform is out of reach', async () => {
  const store = new MemoryStore();
  const setItem = (key: string, text: string) => store.set(key, text);
  vi.stubGlobal('localStorage', { getItem: (key: string) => store.get(key) ?? null, setItem });
  const data = { haveFlower: 5, totalFlower: 5 };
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
    changed.mockClear();
  }
});
