/*
 * Checks what the facade adds between its callers and the host: scaled places, default arguments,
 * Base64 for stored texts, and answers of its own where the host gives none. Most tests install a
 * fake host with just the functions they need, call the facade, and compare the arguments that the
 * host recorded. The canvas size lives on the facade and outlasts a test, so it goes back to 0
 * after each one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fakeHost } from '../../../tests/kit/fakeHost';
import { SALInterface } from './SALInterface';

const element = { kind: 'container' };

beforeEach(() => vi.stubGlobal('windowInfo', { plat: 'h5' }));
afterEach(() => {
  SALInterface.canvasWidth = 0;
  SALInterface.canvasHeight = 0;
  vi.unstubAllGlobals();
});

describe('places', () => {
  it('are fractions of the canvas once there is one, also through a copy of the facade', () => {
    const host = fakeHost({
      SAL_getCanvas: () => element,
      SAL_setPosition: () => {},
      SAL_setContainerOffset: () => {},
    });
    // With a width of 0 the fractions still pass through unchanged. At 1080 by 1920 the same call
    // gives 0.5 * 1080 = 540 and 0.25 * 1920 = 480.
    SALInterface.SAL_getCanvas('c', true, 0, 1920);
    SALInterface.SAL_setPosition(element, 0.5, 0.25);
    SALInterface.SAL_getCanvas('c', true, 1080, 1920);
    SALInterface.SAL_setPosition(element, 0.5, 0.25);
    // The copy keeps the size it was made with: though the facade then goes to 100 by 100, -0.1
    // becomes -0.1 * 1920 = -192.
    const copy = { ...SALInterface };
    SALInterface.SAL_getCanvas('c', true, 100, 100);
    copy.SAL_setContainerOffset(element, 0, -0.1);
    expect(host.of('SAL_setPosition')).toEqual([
      [element, 0.5, 0.25],
      [element, 540, 480],
    ]);
    expect(host.of('SAL_setContainerOffset')).toEqual([[element, 0, -192]]);
  });
});

it('fills in what callers leave out', () => {
  const host = fakeHost({
    SAL_setRotate: () => {},
    SAL_setElementClip: () => {},
    SAL_preload: () => {},
    SAL_playAudio: () => {},
  });
  SALInterface.SAL_setRotate(element, 90);
  SALInterface.SAL_setElementClip(element, 10, 20);
  SALInterface.SAL_preload(element, []);
  SALInterface.SAL_playAudio(null, 'a.mp3');
  expect(host.of('SAL_setRotate')).toEqual([[element, 90, 0.5, 0.5]]);
  expect(host.of('SAL_setElementClip')).toEqual([[element, 10, 20, 0, 0]]);
  expect(host.of('SAL_preload')[0][3]).toBe(2);
  expect(host.of('SAL_playAudio')[0].slice(2, 4)).toEqual([1, false]);
});

it('makes texts bold and never takes it back', () => {
  const host = fakeHost({ SAL_setTextStyle: () => {} });
  SALInterface.SAL_setTextFontWeight(element, 'bold');
  SALInterface.SAL_setTextFontWeight(element, 'normal');
  SALInterface.SAL_setTextFontStyle(element, 'italic');
  // Three calls, but a single one may reach the host.
  expect(host.of('SAL_setTextStyle').map(([, style]) => style)).toEqual([{ style: 3 }]);
});

it('answers for the host where that has no say', () => {
  const done = vi.fn();
  SALInterface.SAL_drawShape(element, {}, done);
  expect(SALInterface.SAL_setFingerScale(element, 0, 0, 9, 9, done)).toBe(true);
  expect(SALInterface.SAL_getMaskFilledPercentage(element)).toBe(100);
  expect(SALInterface.SAL_getGlobalPosition(element)).toEqual({ x: 0, y: 0 });
  expect(SALInterface.SAL_getTextureList(element)).toEqual([]);
  expect(done).not.toHaveBeenCalled();
});

it('lets an inert shape leave its parent', () => {
  const shape = SALInterface.SALShape(10, 10) as unknown as {
    setContainer(parent: object): void;
    destroy(): void;
  };
  const parent = { children: [element, shape] };
  shape.setContainer(parent);
  shape.destroy();
  // A second destroy must change nothing. A splice at the index -1 of a missing child would take
  // out the last one, here the element that has to stay.
  shape.destroy();
  expect(parent.children).toEqual([element]);
});

it('has an inert shape take any request, and wait for nobody', async () => {
  const shape = SALInterface.SALShape(10, 10) as unknown as { setAlpha(alpha: number): void; alpha?: number };
  shape.setAlpha(0.5);
  shape.alpha = 0.5;
  // Await calls a then method if it finds one. A shape that offered a do-nothing function under
  // that name too would leave the await hanging forever.
  expect([shape.alpha, (await shape) === shape]).toEqual([0.5, true]);
});

describe('storage', () => {
  let store: Map<string, string>;

  const read = (key: string) => {
    let value: string | null | undefined;
    expect(SALInterface.SAL_getStorage(key, text => (value = text))).toBeUndefined();
    return value;
  };

  beforeEach(() => {
    store = new Map();
    fakeHost({
      SAL_setStorage: (key, text, callback) => {
        store.set(key, text);
        callback?.();
      },
      SAL_getStorage: (key, callback) => callback(store.get(key)),
    });
  });

  // The bytes encoded are UTF-8, since btoa throws on characters above 255. The first text has 20
  // bytes, so 7 groups of 4 characters, the last padded with one equals sign.
  it.each([
    ['{"名":"狐狸🦊"}', 'eyLlkI0iOiLni5Dni7jwn6aKIn0='],
    ['', ''],
  ])('keeps %j as Base64', (text, stored) => {
    SALInterface.SAL_setStorage('k', text);
    expect([store.get('k'), read('k')]).toEqual([stored, text]);
  });

  it('reads other spellings of Base64, and nothing where nothing is', () => {
    // Spaces around the text, a line break inside it and the missing padding must all be
    // tolerated.
    store.set('k', ' eyLlkI0iOiLn\ni5Dni7jwn6aKIn0 ');
    expect([read('k'), read('none')]).toEqual(['{"名":"狐狸🦊"}', undefined]);
  });

  it('calls back when the host has written', () => {
    const host = fakeHost({ SAL_setStorage: () => {}, SAL_removeStorage: () => {} });
    const done = vi.fn();
    expect(SALInterface.SAL_setStorage('k', 'text', done)).toBe(true);
    SALInterface.SAL_removeStorage('k', done);
    expect(done).not.toHaveBeenCalled();
    host.callback('SAL_setStorage')();
    host.callback('SAL_removeStorage')();
    expect(done).toHaveBeenCalledTimes(2);
  });

  it('counts as empty where the browser refuses it, with one line in the log', () => {
    const refuse = () => {
      throw new Error('refused');
    };
    const host = fakeHost({
      SAL_setStorage: refuse,
      SAL_getStorage: refuse,
      SAL_removeStorage: refuse,
    });
    expect([read('a'), read('b'), host.log.length]).toEqual([undefined, undefined, 1]);
    const done = vi.fn();
    expect(SALInterface.SAL_setStorage('a', 'text', done)).toBe(false);
    expect(SALInterface.SAL_setStorage('a', 'longer', done)).toBe(false);
    SALInterface.SAL_removeStorage('a', done);
    // The callback runs for both refused writes and the removal, so no caller is left waiting.
    // Those three failures add only two lines to the one from reading.
    expect([done.mock.calls.length, host.log.length]).toEqual([3, 3]);
  });

  it("doesn't take its caller's failures for its own", () => {
    const fail = () => {
      throw new Error('the caller');
    };
    // The fake host calls back inside the facade's own call, so a catch around all of it would
    // swallow this error.
    expect(() => SALInterface.SAL_getStorage('k', fail)).toThrow('the caller');
  });
});

it('captures in whole pixels, at once', () => {
  const host = fakeHost({ SAL_getCapture: () => 'picture' });
  const done = vi.fn();
  SALInterface.SAL_getCapture(element, 162.7, 288.9);
  SALInterface.SAL_screenShotGL([element], 82.5, 148, done, 98);
  expect(done).toHaveBeenCalledWith('picture');
  // Sizes are cut, not rounded: 162.7 gives 162 and 288.9 gives 288. Without a fourth argument the
  // host gets -2.
  expect(host.of('SAL_getCapture')).toEqual([
    [element, 162, 288, -2],
    [[element], 82, 148, 98],
  ]);
});

it('logs its values as one list', () => {
  const host = fakeHost();
  SALInterface.SAL_log('a', 2, null);
  expect(host.of('SAL_log')).toEqual([[['a', 2, null]]]);
});

it.each([
  ['h5', false, false, false],
  ['ios', true, false, true],
  ['android', false, true, true],
])('knows the platform %s', (plat, ios, android, mobile) => {
  windowInfo.plat = plat;
  // Taken off the facade, these functions run without a this, so they can't rely on one.
  const { SAL_isIOS, SAL_isAndroid, SAL_isMobile } = SALInterface;
  expect([SAL_isIOS(), SAL_isAndroid(), SAL_isMobile()]).toEqual([ios, android, mobile]);
});
