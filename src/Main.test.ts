import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type FakeHost, fakeHost } from '../tests/kit/fakeHost';

let host: FakeHost;
let runModes: typeof import('./page/runModes').runModes;
let packageSettings: typeof import('./packageSettings').packageSettings;
let WindowStatic: typeof import('./engine/root/WindowStatic').WindowStatic;
let upper: import('./engine/upper').Upper;
const mounted = vi.fn();

const fail = (): never => {
  throw new Error('broken');
};

/** Loading the entry replaces globals, the console among them; all come back after each test. */
beforeEach(async () => {
  vi.resetModules();
  mounted.mockReset();
  host = fakeHost({
    SAL_setVisibleChangeListener: () => {},
    SALAudio: () => ({ isActive: false }),
    SAL_setAudioVolume: () => {},
  });
  vi.stubGlobal('console', console);
  vi.stubGlobal('windowInfo', { left: 'over' });
  vi.stubGlobal('startRun', undefined);
  await import('./Main');
  ({ runModes } = await import('./page/runModes'));
  ({ packageSettings } = await import('./packageSettings'));
  ({ WindowStatic } = await import('./engine/root/WindowStatic'));
  ({ upper } = await import('./engine/upper'));
  runModes.preview = class {
    mounted = mounted;
  };
});

afterEach(() => vi.unstubAllGlobals());

describe('loading the entry', () => {
  it('starts with an empty record and a console that logs first values', () => {
    expect(windowInfo).toEqual({});
    for (const level of ['log', 'warn', 'error', 'info'] as const) console[level](level, 'lost');
    expect(host.of('SAL_log')).toEqual([['log'], ['warn'], ['error'], ['info']]);
    expect(Object.keys(console)).toHaveLength(4);
  });
});

describe('startRun', () => {
  it.each([
    [undefined, 'android'],
    ['', 'android'],
    ['ios', 'ios'],
  ])('takes the platform %j for %s', (plat, stored) => {
    startRun(720, 1280, plat);
    expect(windowInfo).toMatchObject({ width: 720, height: 1280, plat: stored });
  });

  it('returns before the engine comes up, which is before any timer', async () => {
    mounted.mockImplementation(() => expect(upper.publicWatch).toBeDefined());
    const timer = new Promise<number>(resolve => setTimeout(() => resolve(mounted.mock.calls.length)));
    startRun(1536, 2048, 'h5');
    expect(mounted).not.toHaveBeenCalled();
    expect(await timer).toBe(1);
    expect([WindowStatic.SCREEN_WIDTH, WindowStatic.IS_WIDTH, WindowStatic.Canvas]).toEqual([
      1536,
      true,
      'my_canvas',
    ]);
    expect(WindowStatic.GameInfo).toMatchObject({ token: '', w_ver: 11 });
    expect(host.log).toEqual([]);
  });

  it.each([
    ['error 1', 'a run mode that fails', () => mounted.mockImplementation(fail)],
    ['error 1', 'an unknown page type', () => Object.assign(packageSettings, { pageType: 'Preview' })],
    ['error 2', 'a bring-up that fails', () => vi.stubGlobal('SAL_setVisibleChangeListener', fail)],
    [
      'error 3',
      'a failure without words',
      () =>
        mounted.mockImplementation(() => {
          throw Object.create(null);
        }),
    ],
  ])('reports %s for %s in one line', async (label, _case, arrange) => {
    arrange();
    startRun(720, 1280, 'h5');
    await Promise.resolve();
    expect(host.log).toEqual([expect.stringMatching(`^${label}(Type)?Error: `)]);
  });
});
