import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { eventsOf, play } from '../../tests/kit/game/gameStory';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { event } from '../../works/writer/game/event';
import { pause, visit, when } from '../../works/writer/game/flow';
import { Story } from '../../works/writer/game/Story';
import type { GamePart } from '../../works/writer/game/script';
import { NumberValue } from '../../works/writer/game/values';
import type { DStory } from '../data/DStory';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import { host } from '../runtime/host';
import { scenes } from '../runtime/scenes';
import { DGameSystem } from './DGameSystem';
import type { SaveFrame } from './FrameInfo';
import { frameIn, OperationFrame } from './OperationFrame';

const steps = new NumberValue(0);
const sub = new Story(2, 'Sub');
const stories: Record<string, GamePart> = {};

let stage: Stage;
beforeEach(async () => {
  stage = await openStage();
  const canvas = {
    ...{ GamePictrue: [], MAX_LAYER: 50, weatherType: 3, sFloatButton: null },
    ...{
      message: [{ view: {}, msgBoxFadeOut() {} }],
      msgIndex: 0,
      ButtonChoice: { sp: {} },
      TextChoice: { sp: {} },
    },
    ...{ savePic: () => 'null|', saveMirror: () => ({}), saveOAF2: () => ({ OafDataList: [] }) },
    ...{ saveMusic() {}, saveChat() {}, isSpeedRead: vi.fn(() => false) },
    ...{ loadCloudData: vi.fn(), loadOAF2: vi.fn(), loadMusic: vi.fn() },
  };
  const cloudProxy = { downSaveExData() {}, upSaveExData() {} };
  bareGame(stage, {
    System: { SaveData: { max: 3, zoom: 20 } },
    rt: {
      serverTime: -1,
      cloudProxy,
      crotate: { saveData() {} },
      hintMessage: { setHint: vi.fn() },
      gameCover: 'cover.jpg',
    },
  });
  GloableData.getInstance().savekey = 'save7';
  Object.assign(rt, { operationFrame: new OperationFrame() });
  Object.assign(rt.tv, { canvas, system: new DGameSystem() });
  Object.assign(rt.tv.data, {
    Headr: { title: 'Lighthouse' },
    hasStory: (id: number) => id in stories,
    getStoryList: (_: number[], done: () => void) => done(),
    getStory: (id: number, done: (story: DStory) => void) =>
      done({ ID: Number(id), Name: `story ${id}`, events: eventsOf(stories[id]) } as never),
  });
  rt.tv.scene = { kind: 'SGame', update() {}, dispose() {} };
  // biome-ignore lint/complexity/useArrowFunction: made with `new`
  scenes.SGame = function () {
    return { kind: 'SGame', dispose() {} };
  } as never;
  higher.backToMainMenu = vi.fn();
});
afterEach(() => stage.close());

const frame = () => rt.tv.storyList.update();
const value = () => rt.tv.system.vars.getVar(0);
const saved = (slot: number): SaveFrame | undefined => {
  let text = '';
  rt.operationFrame.getLocalCloudData(slot, found => {
    text = found;
  });
  return frameIn(text);
};

function begin(): void {
  stories[1] = [steps.add(1), visit(sub), steps.add(10), pause(1)];
  stories[2] = [steps.add(100), pause(0.05), steps.add(1000)];
  play([]);
  rt.tv.inter.jumpStory(1);
}

it('a save in a called story goes on there, and then behind its call', () => {
  begin();
  frame();
  frame();
  rt.tv.system.string.setVar(1, '雪|');
  rt.operationFrame.DeParseFrameInfo(2);
  const text = JSON.stringify(saved(2));
  expect(rt.tv.storyList.length).toBe(2);

  play([]);
  rt.tv.system.clear();
  const done = vi.fn();
  rt.operationFrame.ParseFrameInfo(JSON.parse(text), done);
  expect(done).toHaveBeenCalledOnce();
  expect([value(), rt.tv.system.string.getVar(1), rt.tv.storyList.length]).toEqual([101, '雪|', 2]);
  for (let i = 0; i < 5; i++) frame();
  expect(value()).toBe(1111);
});

it('slots show when and where they were saved, with a picture', () => {
  begin();
  rt.operationFrame.DeParseFrameInfo(2);
  const header = vi.fn();
  rt.tv.system.rwFile.loadHeadData(1, header);
  expect(header).not.toHaveBeenCalled();
  rt.tv.system.rwFile.loadHeadData(2, header);
  const [date, story, picture, time] = header.mock.lastCall![0];
  expect([story, time]).toEqual(['story 1', host.SAL_wallTime()]);
  expect(date).toMatch(/^\d{4}\/\d\d\/\d\d \d\d:\d\d$/);
  expect(picture).toBe(rt.operationFrame.saveFileData[1]?.picurl || 'cover.jpg');

  const { rwFile } = rt.tv.system;
  const inCloud = saved(2)!;
  expect(rwFile.loadHeadCloudData(inCloud)?.[2]).toBe('cover.jpg');
  inCloud.Thumbnail.cloudImageUrl = 'https://cdn/a.jpeg';
  expect(rwFile.loadHeadCloudData(inCloud)?.[2]).toBe(`http://cdn/a.jpeg?v${inCloud.Header.SaveTime}`);
});

it("a save keeps the other slots' pictures, and none of another reader's", () => {
  const picture = { index: 1, picurl: 'data:one', name: '', date: -1 };
  host.SAL_setStorage('save7icon', encodeURIComponent(JSON.stringify([picture])));
  begin();
  rt.operationFrame.DeParseFrameInfo(2);
  rt.operationFrame.loadShot();
  expect(rt.operationFrame.saveFileData[0]).toEqual(picture);
  GloableData.getInstance().savekey = 'save8';
  rt.operationFrame.DeParseFrameInfo(3);
  expect(rt.operationFrame.saveFileData[0]?.picurl).toBe('');
});

it('a full store is told, but once for automatic saves; a picture without room costs no save', () => {
  begin();
  const lost = '自动保存失败，下次可能无法从这里继续。';
  const store = vi.fn((key: string) => {
    if (isFull(key)) throw new Error('full');
  });
  let isFull = (_: string) => true;
  vi.stubGlobal('SAL_setStorage', store);
  const told = vi.mocked(rt.hintMessage.setHint);
  const save = (slot: number, times: number, canTell = true) => {
    rt.hintMessage.canOpen = canTell;
    told.mockClear();
    for (let time = 0; time < times; time++) rt.operationFrame.DeParseFrameInfo(slot);
    return told.mock.calls.map(([message]) => message);
  };
  // As long as another notice is on show this one waits.
  expect([save(-100, 2, false), save(-100, 3), save(-100, 1)]).toEqual([[], [lost], []]);
  expect(save(1, 1)).toEqual(['缓存已满，清理下本地的缓存吧！']);
  isFull = key => key.endsWith('icon');
  expect([save(1, 1), save(-100, 1)]).toEqual([[], []]);
  isFull = () => true;
  expect(save(-100, 2)).toEqual([lost]);
  vi.unstubAllGlobals();
});

it('automatic saves are of whoever has begun the game; a guest takes his along', () => {
  begin();
  const { operationFrame } = rt;
  const data = GloableData.getInstance();
  const keyFor = (savekey: string) => {
    data.savekey = savekey;
    return operationFrame.keyOf(-100);
  };
  const guest = `save${rt.guid}0`;
  data.savekey = guest;
  operationFrame.beginGame();
  expect([guest, 'save7', 'save8', guest].map(keyFor)).toEqual([
    `${guest}-100`,
    'save7-100',
    'save7-100',
    'save7-100',
  ]);
  data.savekey = 'save8';
  operationFrame.beginGame();
  expect([keyFor('save8'), operationFrame.keyOf(1)]).toEqual(['save8-100', 'save81']);
});

it('while the reader hurries on only choices of texts are saved', () => {
  begin();
  vi.mocked(rt.tv.canvas.isSpeedRead).mockReturnValue(true);
  rt.tv.system.rwFile.autoSave({ Code: 100, Indent: 0, Argv: [] });
  expect(saved(-100)).toBeUndefined();
  rt.tv.system.rwFile.autoSave({ Code: 1010, Indent: 0, Argv: [] });
  expect(saved(-100)?.Header.Name).toBe('Lighthouse');
});

it('a story loads what it has saved, and then finds the slot free', () => {
  const loads = new NumberValue(0, 'kept');
  const again = when(loads.below(2), [loads.add(1), event(218, 1, 1, 1)]);
  stories[1] = [pause(0.02), event(218, 0, 1), steps.add(1), again, steps.add(10), pause(1)];
  play([]);
  rt.tv.inter.jumpStory(1);
  for (let i = 0; i < 6; i++) frame();
  expect([value(), rt.tv.system.varsEx.getVar(0)]).toEqual([11, 2]);
});

it('loading the automatic save from a story leads to it, not to itself', () => {
  stories[1] = [visit(sub), steps.add(1), pause(1)];
  stories[2] = [event(218, 1, -100), steps.add(100), pause(1)];
  play([]);
  rt.tv.inter.jumpStory(1);
  for (let i = 0; i < 6; i++) frame();
  expect(value() % 100).toBe(0);
});

it('a story that was called, or a save that a story loads, comes to nothing once another save is loaded', () => {
  const late: (() => void)[] = [];
  const { getStory, getStoryList } = rt.tv.data;
  stories[1] = [steps.add(1), pause(0.05), visit(sub), event(218, 1, 1), steps.add(10), pause(1)];
  stories[2] = [steps.add(100)];
  play([]);
  rt.tv.inter.jumpStory(1);
  frame();
  rt.operationFrame.DeParseFrameInfo(1);
  const frameOf = saved(1)!;

  rt.tv.data.getStory = (id, done) => void late.push(() => getStory.call(rt.tv.data, id, done));
  for (let i = 0; i < 5; i++) frame();
  expect(late).toHaveLength(1);
  rt.tv.data.getStory = getStory;
  rt.operationFrame.ParseFrameInfo(frameOf, () => {});
  late.pop()?.();
  expect(rt.tv.storyList.length).toBe(1);

  rt.tv.data.getStoryList = (_, done) => void late.push(done);
  for (let i = 0; i < 8; i++) frame();
  expect(late).toHaveLength(1);
  rt.tv.data.getStoryList = getStoryList;
  stories[3] = [steps.add(1000), pause(1)];
  rt.tv.inter.jumpStory(3);
  frame();
  late.pop()?.();
  expect([rt.tv.inter.storyId, value()]).toEqual([3, 1101]);
});

it('a save in a story that the work has no more leads to the title, not on in the present story', () => {
  begin();
  rt.operationFrame.DeParseFrameInfo(1);
  const lost = saved(1)!;
  lost.Logic.StoryId = 99;
  rt.operationFrame.ParseFrameInfo(lost, () => {});
  frame();
  expect(value()).toBe(0);
  expect(higher.backToMainMenu).toHaveBeenCalled();
});

it('a story goes on when the work has no more the story whose save it loads, as with a free slot', () => {
  begin();
  rt.operationFrame.DeParseFrameInfo(1);
  delete stories[1];
  stories[3] = [event(218, 1, 1), steps.add(10), pause(1)];
  rt.tv.inter.jumpStory(3);
  for (let i = 0; i < 3; i++) frame();
  expect(value()).toBe(10);
  expect(rt.hintMessage.setHint).toHaveBeenCalledOnce();
  expect(higher.backToMainMenu).not.toHaveBeenCalled();
});
