/*
 * Follows a scene call from the story into the system package and back: the dispatcher saves and
 * opens the scene, and the callback given to `show_scene` brings values and the news of its
 * closing. The package and the saving are fakes, while the data store is the story's own, so
 * returned values can be read from it. Most cases call `call` first and then `closed`, which
 * answers through the callback that the first recorded opening received.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { commandOf, dispatcherOf, endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import type { SceneClosed, SystemPack } from '../../../sal/SYSInterface';
import { CoreObserver } from '../../CoreObserver';
import type { DataStore } from '../../data/DataStore';

let store: DataStore;
const show_scene = vi.fn<SystemPack['show_scene']>();
const autoSave = vi.fn();
/**
 * The package reads this through a closure, so a case can change it after the package is in place.
 */
let isActive: boolean;

beforeEach(() => {
  ({ store } = quietStory());
  // A reset also removes implementations, so an answer prepared by one case can't serve the next.
  show_scene.mockReset();
  autoSave.mockReset();
  isActive = true;
  const pack = { show_scene, isActive: () => isActive, dipatchChangeRootData: vi.fn() };
  fakeUpper({ systemPack: pack, saveLoad: { autoSave } });
});
afterEach(endStory);

/**
 * `updateCmd` and `update` together are one step of the story, so counting them tells whether it
 * was stepped on.
 */
const coreOf = () => ({ updateCmd: vi.fn(), update: vi.fn(), isDispose: false });

function call(argv: Record<string, unknown> = {}, core = coreOf()) {
  const scene = commandOf(ScriptCode.SHOW_SCENE, { sceneCode: 3, ...argv }, { core });
  dispatcherOf().run(scene);
  return scene;
}

/**
 * Looks at the first recorded call, so `show_scene` must be cleared before a second scene is
 * opened in the same case.
 */
const closed = (...answer: Parameters<SceneClosed>) => show_scene.mock.calls[0][4]!(...answer);

it('opens a scene with values, constants and plain texts, after the story is saved', () => {
  store.setVal('root.int-1', 7);
  call({
    paramsInKeys: ['root.int-1', 'root.constant_lib-2.0', 'root.int-1', ''],
    paramsInCustom: [0, 0, 1, 0],
    paramsInItem: [{ syncUpdate: 1 }, null, { syncUpdate: 1 }],
    paramsOutKeys: ['root.int-2'],
  });
  // The entries follow the keys by position. The first is bound and carries 7; the constant is
  // handed over as its key, not its value; the third is flagged as custom, so its text stays as it
  // is and its `syncUpdate` of 1 drops to 0; the empty key gives null.
  const unbound = { syncUpdate: 0 };
  expect(show_scene.mock.calls[0].slice(0, 4)).toEqual([
    0,
    3,
    [
      { key: 'root.int-1', value: 7, paramsInItem: { syncUpdate: 1 } },
      { key: 'root.constant_lib-2.0', value: { sourceKey: 'root.constant_lib-2.0' }, paramsInItem: unbound },
      { key: 'root.int-1', value: 'root.int-1', paramsInItem: unbound },
      { key: '', value: null, paramsInItem: unbound },
    ],
    ['root.int-2'],
  ]);
  // `invocationCallOrder` counts across all mocks, so the two numbers can be compared.
  expect(autoSave.mock.invocationCallOrder[0]).toBeLessThan(show_scene.mock.invocationCallOrder[0]);
});

it('takes values whenever the scene hands them back, and goes on in the frame in which it closes', () => {
  const core = coreOf();
  const scene = call({}, core);
  // The last argument says whether the scene has finished. With false the values are stored, but
  // the story neither ends its command nor steps.
  closed([1], ['root.int-2'], false);
  expect([store.getVal('root.int-2'), scene.finish, core.update.mock.calls.length]).toEqual([1, false, 0]);
  closed([2], ['root.int-2'], true);
  expect([store.getVal('root.int-2'), scene.finish]).toEqual([2, true]);
  expect([core.updateCmd.mock.calls.length, core.update.mock.calls.length]).toEqual([1, 1]);
});

it('does not step the story from within its own step, nor one that has been left', () => {
  const core = coreOf();
  // Answers while `show_scene` is still running. The command ends, but the node's step under way
  // goes on by itself, and a step from here would nest in it.
  show_scene.mockImplementationOnce((_isSys, _code, _in, _out, done) => done!(null, null, true));
  expect(call({}, core).finish).toBe(true);
  const left = coreOf();
  show_scene.mockClear();
  call({}, left);
  // The story is left between opening and closing, so the late answer must not step it.
  left.isDispose = true;
  closed(null, null, true);
  expect([core.update.mock.calls, left.update.mock.calls]).toEqual([[], []]);
});

it('tells the screen when a shop or the last scene closes', () => {
  const notices: unknown[] = [];
  const { observe } = PublicWatch.instance;
  const watch = (isShop: boolean) => notices.push(isShop);
  observe.watch('show_scene_btn', watch);
  call({ isSys: 1 });
  closed(null, null, true);
  expect(notices).toEqual([true, false]);
  show_scene.mockClear();
  call();
  closed();
  // The two answers of the story's scene, one before and one after this switch, add a single
  // notice in all.
  isActive = false;
  closed(null, null, true);
  expect(notices).toEqual([true, false, false]);
  // The watch list belongs to a shared instance and would otherwise go on calling this watcher in
  // later cases.
  observe.removeWatch('show_scene_btn', watch);
});

it('opens no shop of the game platform on the reading platform', () => {
  const toast = vi.spyOn(CoreObserver.instance, 'toast');
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1, SYS_PLAT: 1, PLAT: 0 } });
  expect(call({ isSys: 1 }).finish).toBe(true);
  expect(toast).toHaveBeenCalledWith('请在Pelora平台使用鲜花', 800, 'center');
  // With `SYS_PLAT` 2 the reader is told nothing, yet the call still ends without a scene; the
  // toast count therefore stays at 1. The last call lacks `isSys`, so neither check applies and it
  // opens.
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1, SYS_PLAT: 2, PLAT: 0 } });
  expect(call({ isSys: 1 }).finish).toBe(true);
  expect([toast.mock.calls.length, show_scene.mock.calls.length]).toEqual([1, 0]);
  call();
  expect(show_scene).toHaveBeenCalledTimes(1);
});

it('opens nothing while the screen is only rebuilt', () => {
  NqCommon.isRealView = true;
  // The command must end all the same, or the rebuilt story would wait for a scene that never
  // opens. Nothing is saved either, as the check comes before the save.
  expect([call().finish, show_scene.mock.calls, autoSave.mock.calls]).toEqual([true, [], []]);
});
