import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../tests/kit/fakeUpper';
import { WindowStatic } from '../engine/root/WindowStatic';
import { EngineInterface } from './EngineInterface';
import { runModes } from './runModes';

let mounted: string[];

const mode = (name: string) =>
  class {
    mounted(): void {
      mounted.push(name);
    }
  };

beforeEach(() => {
  mounted = [];
  vi.stubGlobal('windowInfo', { width: 1080, height: 1920, plat: 'h5' });
  runModes.clientpreview = mode('client');
  runModes.editorpreview = mode('editor');
  runModes.realview = mode('real');
  runModes.preview = mode('reader');
});

afterEach(() => {
  WindowStatic.reset();
  fakeUpper({ loadWorkFile: undefined, halfCoreStatic: undefined });
  vi.unstubAllGlobals();
});

const start = (pageType: string) => EngineInterface.start(1080, 1920, 'c', 'test', pageType, { s_id: '4' });

describe('start', () => {
  it.each([
    ['preview', 'reader'],
    ['clientpreview', 'client'],
    ['my editorpreview page', 'editor'],
    ['realview', 'real'],
    ['realpreview', 'reader'],
  ])('mounts for the page type "%s" the %s mode', (pageType, name) => {
    start(pageType);
    expect(mounted).toEqual([name]);
  });

  it('says what is wrong with a page type that no mode serves', () => {
    expect(() => start('Preview')).toThrow('"Preview"');
    runModes.realview = undefined;
    expect(() => start('realview')).toThrow('"realview"');
    expect(mounted).toEqual([]);
  });

  it('lets the loader read the start data before the mount', () => {
    const readStartSwitches = vi.fn(() => expect([WindowStatic.GameInfo?.s_id, mounted]).toEqual(['4', []]));
    fakeUpper({ loadWorkFile: { readStartSwitches } });
    start('preview');
    expect(readStartSwitches).toHaveBeenCalledTimes(1);
  });
});

it('follows a new screen size, unless a side is missing', () => {
  const resetWH = vi.fn();
  fakeUpper({ halfCoreStatic: { resetWH } });
  EngineInterface.resetEngineWH(800, 0);
  expect([WindowStatic.SCREEN_WIDTH, resetWH.mock.calls]).toEqual([1080, []]);
  EngineInterface.resetEngineWH(540, 960);
  expect([WindowStatic.BASE_RATIO_SCALE, resetWH.mock.calls]).toEqual([0.5, [[540, 960]]]);
});
