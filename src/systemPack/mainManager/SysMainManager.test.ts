import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { quietConsole } from '../../../tests/kit/scenes/sceneScript';
import { pause, when } from '../../../works/writer/flow';
import { closeScene, Scene } from '../../../works/writer/Scene';
import { openScene } from '../../../works/writer/scenery';
import { toSceneScript } from '../../../works/writer/sceneScript';
import { Work } from '../../../works/writer/Work';
import { label } from '../../../works/writer/widgets';
import type { SceneEntry, SystemPackageData } from '../../engine/corePack/file/systemDocument';
import { SALInterface as engine } from '../../engine/sal/SALInterface';
import { NormalAlert } from '../alert/NormalAlert';
import systemPack from '../index';
import { PageKind, SceneData } from '../SceneData';
import { SALInterface } from '../sal/SALInterface';
import { LoadingManeger } from './LoadingManager';
import type { SceneSave } from './SceneManager';
import { SysMainManager } from './SysMainManager';

const SHOP = 1;
const HOVER = 2;

let stage: Stage;
/** The story's values. */
let story: Record<string, unknown>;
/** What the scenes tell the story beside values. */
let notices: unknown[];
let reports: unknown[][];

const work = new Work('Rooms');
const coins = work.number('coins');
const room = work.scene('Room');
const own = room.takes(room.number());
const other = room.takes(room.number());
room.gives(own);
room.shows(
  label(`${own} and ${other}`),
  label('More', { y: 300, tapped: [own.add(1)] }),
  label('Close', { y: 600, tapped: [closeScene()] }),
);
const card = work.scene('Card').shows(label('Away', { y: 900, tapped: [closeScene()] }));
const question = work
  .scene('Question', { isModal: true })
  .shows(label('Yes', { y: 1200, tapped: [closeScene()] }));
const rounds = work.number('rounds');
const earn = work.routine('Earn');
earn.does(coins.add(1));
const hall = work
  .scene('Hall')
  .shows(
    label('Ask', { y: 300, tapped: [openScene(question)] }),
    label('Buy', { y: 600, tapped: [coins.add(1)] }),
  );
hall.begins(openScene(card)).goesOn(rounds.add(1));
const office = work
  .scene('Office')
  .shows(label('Office'))
  .goesOn(when(coins.below(9), [earn.call()]));
const slow = work.scene('Slow').prepares(pause(2)).shows(label('At last'));
const shop = new Scene(7, 'Shop').shows(label('Shop', { y: 900, tapped: [closeScene()] }));
const data = {
  ...work.systemPackage,
  sys_scene_lib: [shop.entry],
  sys_function_lib: [{ func_index: earn.index, scripts: toSceneScript([coins.set(1000)], () => '') }],
} as SystemPackageData;

const root = () => SysMainManager.instance;
const closed = (...report: unknown[]) => reports.push(report);
const synced = { key: coins.path, value: 3, paramsInItem: { syncUpdate: 1 } };

beforeEach(async () => {
  const button = coloredPicture('#2a2', 200, 80);
  const answer = ({ url }: { url: string }) => (url.includes('button') ? button : undefined);
  stage = await openStage({ drawsOnDemand: true, answer });
  [story, notices, reports] = [{}, [], []];
  const { width, height } = windowInfo;
  const canvas = engine.SAL_getCanvas('stage', true, width, height);
  const layer = engine.SALContainer();
  engine.SAL_addElement(canvas, engine.SALContainer());
  engine.SAL_addElement(canvas, layer);
  SALInterface.init(engine);
  const tell = (asked: unknown) => {
    const message = asked as { key: string; index: string; value: unknown };
    if (message.key === 'get') return story[message.index];
    if (message.key !== 'set') return void notices.push(asked);
    story[message.index] = message.value;
    systemPack.dipatchChangeRootData(message.index, message.value);
    return undefined;
  };
  systemPack.init_system(data, canvas, () => {}, layer, tell, PageKind.PREVIEW, 0);
  engine.SAL_globalUpdate(canvas, () => {
    if (systemPack.isActive()) systemPack.update();
  });
});
afterEach(() => {
  systemPack.dispose();
  stage.close();
});

it('scenes that can’t be given a place leave nothing that takes the taps of the story', async () => {
  const error = quietConsole('error');
  vi.spyOn(LoadingManeger.prototype, 'setLoadingConfig').mockImplementationOnce(() => {
    throw new Error('not here');
  });
  const open = () => systemPack.show_scene(0, room.code, [], [], closed);
  open();
  await stage.frames();
  expect([stage.touched(540, 960), reports]).toEqual([[], [[null, null, true]]]);
  open();
  await stage.frames(2);
  expect(stage.sees('More')).toBe(true);
  error.mockRestore();
});

it('a scene hands its values to whoever opened it, and keeps those in step that it shares', async () => {
  systemPack.show_scene(
    0,
    room.code,
    [synced, { ...synced, key: 'this.int-9', value: 5 }],
    ['root.int-4'],
    closed,
  );
  expect(story).toEqual({ [coins.path]: 3 });
  await stage.frames(2);
  await stage.tapText('More');
  await stage.frames();
  expect([stage.texts()[0], story]).toEqual(['4 and 5', { [coins.path]: 4 }]);
  systemPack.dipatchChangeRootData(coins.path, 8);
  await stage.frames();
  expect(stage.texts()[0]).toBe('8 and 5');
  await stage.tapText('Close');
  await stage.frames();
  expect([reports, systemPack.isActive()]).toEqual([[[[8], ['root.int-4'], true]], false]);
});

it('a shop lies above all, has scenes of its own, and is never saved', async () => {
  const raise = vi.spyOn(SALInterface, 'SAL_setElementIndex');
  const places = () => raise.mock.calls.map(([, , index]) => index);
  systemPack.show_scene(0, room.code, [], []);
  systemPack.show_scene(SHOP, 7, [], [], closed);
  await stage.frames(2);
  expect([systemPack.hasHoverButton(), places()]).toEqual([true, [99, 99]]);
  expect((systemPack.save() as { sceneId: string }[]).map(({ sceneId }) => sceneId)).toEqual([
    `${room.code}`,
  ]);
  // The author hears of one that there isn't.
  const error = quietConsole('error');
  systemPack.show_scene(0, 99, [], [], closed);
  expect(reports.splice(0)).toEqual([[null, null, true]]);
  expect(error).toHaveBeenCalledTimes(1);
  error.mockRestore();
  await stage.tapText('Shop');
  await stage.frames();
  expect([places().at(-1), notices, reports.length]).toEqual([1, ['close_scene'], 1]);
  systemPack.show_scene(HOVER, room.code, [], []);
  expect(systemPack.hasHoverButton()).toBe(true);
  systemPack.reset();
  expect([systemPack.save(), reports.length]).toEqual([undefined, 1]);
  raise.mockRestore();
});

it('functions are those of the scene that calls them, whatever is open above', async () => {
  story[coins.path] = 0;
  systemPack.show_scene(0, office.code, [], []);
  systemPack.show_scene(SHOP, 7, [], []);
  await stage.frames(12);
  expect(story[coins.path]).toBe(9);
});

it('a scene below a question stands still and takes no taps, until that very question is answered', async () => {
  const load = (isOld: boolean) => {
    const saves = systemPack.save() as SceneSave[];
    systemPack.reset();
    for (const { number, stops, ...old } of saves) {
      const isStopped = old.sceneId === String(hall.code);
      systemPack.restore(isOld ? { ...old, isStopped } : { ...old, number, stops });
    }
  };
  const areRunning = async () => {
    const before = story[rounds.path];
    await stage.frames(3);
    return story[rounds.path] !== before;
  };
  systemPack.show_scene(0, hall.code, [], []);
  await stage.until(() => stage.sees('Away'));
  await stage.tapText('Ask');
  await stage.until(() => stage.sees('Yes'));
  const stopped = [];
  for (const isOld of [undefined, false, true]) {
    if (isOld !== undefined) load(isOld);
    await stage.frames(3);
    await stage.tapText('Buy');
    stopped.push(await areRunning());
  }
  await stage.tapText('Away');
  stopped.push(await areRunning());
  await stage.tapText('Yes');
  expect([stopped, await areRunning(), story[coins.path]]).toEqual([
    [false, false, false, false],
    true,
    undefined,
  ]);
  await stage.tapText('Buy');
  await stage.frames();
  expect(story[coins.path]).toBe(1);
});

it('a scene is known by its whole code after a load, too', async () => {
  SceneData.sceneData = { ...data, scene_lib: [{ ...card.entry, index: 'a_2' }] };
  systemPack.show_scene(0, 'a_2', [], []);
  expect(systemPack.save()).toMatchObject([{ sceneId: 'a_2' }]);
});

it('a scene that fails at its beginning counts as closed, and what lies below stays', async () => {
  const error = quietConsole('error');
  const broken = { index: 8, scene_code: { event_lib: [null] } } as unknown as SceneEntry;
  SceneData.sceneData = { ...data, scene_lib: [...data.scene_lib, broken] };
  systemPack.show_scene(0, room.code, [], []);
  systemPack.show_scene(HOVER, 8, [], [], closed);
  expect([reports, root().updateModel.map(({ code }) => code)]).toEqual([
    [[null, null, true]],
    [`${room.code}`],
  ]);
  expect(error).toHaveBeenCalledTimes(1);
  error.mockRestore();
});

it('a reader who waits for long sees that something is coming, until it’s there or has gone', async () => {
  systemPack.show_scene(0, slow.code, [], []);
  await stage.wait(700);
  expect(isCovered()).toBe(false);
  await stage.wait(200);
  expect(isCovered()).toBe(true);
  await stage.until(() => stage.sees('At last'));
  expect(isCovered()).toBe(false);
  systemPack.show_scene(0, slow.code, [], []);
  systemPack.reset();
  systemPack.show_scene(0, slow.code, [], []);
  systemPack.close_scene(root().updateModel[0].id);
  await stage.wait(1500);
  expect(isCovered()).toBe(false);
});

/** Whether the overlay shows its turning icon. */
function isCovered(): boolean {
  const { _layers } = root() as unknown as { _layers: { loading: { _loadStage: { visible: boolean } } } };
  return _layers.loading._loadStage.visible;
}

it('alerts tell the author, each once, and go with a touch', async () => {
  systemPack.show_scene(0, room.code, [], []);
  const heard = vi.fn();
  const text = { title: 'Lost', tipText: 'Key 7' };
  for (const callback of [undefined, undefined, heard]) root().errAlert(NormalAlert, text, callback);
  await stage.until(() => stage.sees('Key 7'));
  // The latest lies above; of the others only one was opened.
  await stage.tapText('确定', true);
  expect([heard.mock.calls.length, stage.sees('Key 7')]).toEqual([1, true]);
  // Beside the panel
  await stage.tap(5, 5);
  expect(stage.sees('Lost')).toBe(false);

  for (const value of ['red', 'blue']) {
    root().showAlert({ nameType: 'Text', name: 'colour', key: 'k', value }, heard);
    await stage.until(() => stage.sees(value));
    await stage.tapText('确定');
    expect([stage.sees(value), root().tipPool.length]).toEqual([false, 1]);
  }
  expect(heard).toHaveBeenCalledTimes(3);
});
