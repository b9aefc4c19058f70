import { afterEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { SYSInterface, type SystemPack } from './SYSInterface';

/** A package that answers every call with its name and arguments. */
function fakePack(active: boolean): SystemPack {
  return new Proxy({} as SystemPack, {
    get:
      (_pack, name) =>
      (...args: unknown[]) =>
        name === 'isActive' ? active : [name, ...args],
  });
}

const functions = SYSInterface as unknown as Record<string, (...args: unknown[]) => unknown>;

/** What the functions are called in the package, and whether they need an open scene. */
const TABLE: [name: string, member: string, guarded: boolean][] = [
  ['sys_set_sal', 'sal', false],
  ['sys_init_system', 'init_system', false],
  ['sys_show_scene', 'show_scene', false],
  ['sys_close_scene', 'close_scene', true],
  ['sys_update', 'update', true],
  ['sys_initCDNurl', 'initCDNurl', false],
  ['sys_stop_quick', 'stop_quick', false],
  ['sys_dispose', 'dispose', true],
  ['sys_save', 'save', true],
  ['sys_restore', 'restore', false],
  ['sys_reset', 'reset', true],
  ['sys_hasHoverButton', 'hasHoverButton', false],
  ['sys_jumpStoryFun', 'setjumpStoryFun', false],
  ['sys_setGetResourcePathHandler', 'setGetResourcePathHandler', false],
  ['sys_saveStaticData', 'saveStaticData', false],
  ['sys_getStaticData', 'getStaticData', false],
  ['sys_dipatchChangeRootData', 'dipatchChangeRootData', true],
  ['sys_setCheckUrlLegalHandler', 'setCheckUrlLegalHandler', false],
  ['sys_onResize', 'onResize', false],
  ['sys_setUsePixScale', 'setUsePixScale', false],
];

afterEach(() => {
  fakeUpper({ systemPack: undefined });
});

it.each(TABLE)('%s reaches %s', (name, member, guarded) => {
  expect(functions[name]()).toBe(name === 'sys_hasHoverButton' ? false : undefined);
  fakeUpper({ systemPack: fakePack(true) });
  expect(functions[name]()).toEqual([member]);
  fakeUpper({ systemPack: fakePack(false) });
  expect(functions[name]()).toEqual(guarded ? undefined : [member]);
});

it('hands arguments on in their order', () => {
  const show_scene = vi.fn();
  fakeUpper({ systemPack: { ...fakePack(false), show_scene } });
  SYSInterface.sys_show_scene(2, 'shop', [], ['a'], null, undefined);
  expect(show_scene).toHaveBeenCalledWith(2, 'shop', [], ['a'], null, undefined);
});

it('asks the package each time whether a scene is open', () => {
  expect(SYSInterface.sys_isActive()).toBe(false);
  fakeUpper({ systemPack: fakePack(true) });
  expect(SYSInterface.sys_isActive()).toBe(true);
});
