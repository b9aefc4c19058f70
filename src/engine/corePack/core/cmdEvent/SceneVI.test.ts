/*
 * Builds commands from bare records and reads their fields: scenes that open, roles that leave,
 * buttons that are switched. The lookup of constants and the core are replaced by mocks, so that
 * the tests can see what is asked of them.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { CultivateData } from '../../file/CultivateData';
import type { BaseCore } from '../BaseCore';
import { RoleFadeOut } from './RoleFadeOut';
import { SceneSuspensionSwitch } from './SceneSuspensionSwitch';
import { SceneVI } from './SceneVI';
import { VarSuspensionSwitch } from './VarSuspensionSwitch';

afterEach(() => {
  // The spy sits on the shared CultivateData instance and would go on answering in later tests.
  vi.restoreAllMocks();
});

it('has the scene fetched, with the pictures of the constants that it gets', () => {
  const find = vi.spyOn(CultivateData.instance, 'getResFromConst').mockReturnValue(['a.png']);
  const paramsInKeys = ['root.int-1', 'root.constant_lib-0', '', null];
  const { assets } = new SceneVI({ code: 6020, argv: { sceneCode: 7, paramsInKeys } });
  expect(assets).toEqual([{ type: 'scene', value: { id: '7', paramsInRes: ['a.png'] } }]);
  expect(find.mock.calls).toEqual([[['root.constant_lib-0']]]);
  // The spy would still answer a.png here, so the empty list shows that nothing is looked up
  // without keys.
  expect(new SceneVI({ code: 6020, argv: { sceneCode: 7 } }).assets).toEqual([
    { type: 'scene', value: { id: '7', paramsInRes: [] } },
  ]);
});

it('a closed scene and a role that has left are saved, but not when they are made ready to run again', () => {
  const saves = [SceneVI, RoleFadeOut].map(Command => {
    const noticeAutoSave = vi.fn();
    const command = new Command({ code: 0, argv: {} }, { noticeAutoSave } as unknown as BaseCore);
    // The count adds up over both steps: 1, 1 means one save at true and none at false.
    return [true, false].map(finished => {
      command.finish = finished;
      return noticeAutoSave.mock.calls.length;
    });
  });
  expect(saves).toEqual([
    [1, 1],
    [1, 1],
  ]);
});

it('roles leave by the number of their place, and as their chapter says', () => {
  const leave = (argv: object) => new RoleFadeOut({ code: 204, argv });
  // A missing place gives NaN, which keeps it apart from place 0.
  expect([leave({ status: '3' }).status, leave({ status: 0 }).status, leave({}).status]).toEqual([
    3,
    0,
    Number.NaN,
  ]);
  // A null counts as not set, so the default holds; an explicit false is kept.
  expect(leave({ isChapterAni: null })).toMatchObject({ isChapterAni: true, show_ani: false });
  expect(leave({ isChapterAni: false, show_ani: true })).toMatchObject({
    isChapterAni: false,
    show_ani: true,
  });
});

it.each([SceneSuspensionSwitch, VarSuspensionSwitch])('%o hides at 0 and shows otherwise', Switch => {
  const shown = [0, '0', 1, '2', undefined].map(status => new Switch({ code: 503, argv: { status } }).status);
  expect(shown).toEqual([false, false, true, true, true]);
});
