import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import {
  add,
  aside,
  chapter,
  choice,
  equals,
  jumpTo,
  line,
  loop,
  when,
} from '../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { StoryReader } from '../../../../tests/kit/StoryReader';
import { GloablData } from '../../decodeChapterData/GloablData';
import { LSprite } from '../../root/LSprite';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { CoreMgrFun } from '../CoreMgrFun';
import { CoreObserver } from '../CoreObserver';
import type { BaseCore } from '../core/BaseCore';
import { DataStore } from '../data/DataStore';
import { ProjectMgr } from '../data/ProjectMgr';
import { ReplayViewData } from '../data/ReplayViewData';
import { LoadWorkFile } from '../file/LoadWorkFile';
import { restoreAround } from './restoreRecord';
import { SaveLoad } from './SaveLoad';
import type { SaveRecord, StoredRecord } from './SaveRecord';

let reader: StoryReader;
let toasts: string[];
let warn: ReturnType<typeof vi.spyOn>;

const first = chapter('first', [
  line('one', add(1, 10)),
  line('two', add(1, 5)),
  choice({ Stay: [line('stayed', add(1, 1))], Go: [line('gone'), line('far', add(1, 2))] }),
  loop(2, [line('round', add(1, 100)), aside('and round')]),
  when([equals(1, 217)], [line('217')], [line('another number')]),
  line('over', jumpTo(['second'])),
]);
const second = chapter('second', [line('new', add(1, 1000)), line('last')], { type: 1 });

const STORY = [
  ...['one', 'two', 'Stay | Go', 'gone', 'far', 'round', 'and round', 'round', 'and round', '217', 'over'],
  ...['new', 'last'],
];

const CHILD_ROUND = ['again', 'c one', 'A | B', 'b', 'back'];
const CHILD_STORY = ['before', ...CHILD_ROUND, ...CHILD_ROUND, 'after'];
const TWO_DOORS_STORY = [...CHILD_ROUND, 'd one', ...CHILD_ROUND, 'd one', 'after'];

beforeEach(async () => {
  reader = await StoryReader.open(first, second);
  toasts = [];
  CoreObserver.instance.watchToast(text => toasts.push(text));
  warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => {
  warn.mockRestore();
  reader.close();
});

const number = () => DataStore.instance.getValue('var', 1);
const current = () => SaveLoad.instance.getCurrentData(reader.core);
const copy = (record: SaveRecord): StoredRecord => JSON.parse(JSON.stringify(record));

function autoSave(): StoredRecord | null {
  let text: string | null | undefined;
  SALInterface.SAL_getStorage('auto_save_0', stored => {
    text = stored;
  });
  return text ? JSON.parse(text) : null;
}

async function load(record: StoredRecord): Promise<void> {
  CoreMgrFun.setCurrentCore(await SaveLoad.instance.restoreToData(record, CoreMgrFun.getGameView()));
  await reader.settle();
}

/** A fresh run that looks for the automatic save. */
async function comeBack(): Promise<unknown> {
  reader.forget();
  let answer: unknown;
  SaveLoad.instance.autoRead(CoreMgrFun.getGameView()).then(found => {
    answer = found;
  });
  await reader.settle();
  return answer;
}

describe('a save', () => {
  const child = chapter('child', [line('c one', add(1, 1)), choice({ A: [line('a')], B: [line('b')] })], {
    type: 3,
  });
  const linked = chapter('child', [line('c one'), choice({ A: [line('a')], B: [line('b')] })], { type: 3 });
  const grown = { ...child, chapter_id: 'grown', chapter_expression: { s_id: 1 } };
  const parent = (id: string, is_plotIndependent: number) =>
    chapter('parent', [
      line('before', add(1, 10)),
      loop(2, [line('again', jumpTo([id], { is_plotIndependent })), line('back', add(1, 100))]),
      line('after', add(1, 1000)),
    ]);

  const twoDoors = (is_plotIndependent: number) => [
    chapter('parent', [
      loop(2, [
        line('again', jumpTo(['child'], { is_plotIndependent })),
        line('back', jumpTo(['other'], { is_plotIndependent })),
      ]),
      line('after'),
    ]),
    linked,
    chapter('other', [line('d one')], { type: 3 }),
  ];

  const idle = chapter('parent', [line('one'), loop(0, [choice({ A: [], B: [] })]), line('two')]);

  it.each([
    ['a loop that never runs', [idle], ['one', 'two']],
    ['choices, loops and jumps', [first, second], STORY],
    ['a child chapter on the same screen', [parent('child', 1), linked], CHILD_STORY],
    ['a child chapter of its own', [parent('child', 0), child], CHILD_STORY],
    ['a child chapter in another mode', [parent('grown', 1), grown], CHILD_STORY],
    ['two child chapters in turn, on the same screen', twoDoors(1), TWO_DOORS_STORY],
    ['two child chapters in turn, each of its own', twoDoors(0), TWO_DOORS_STORY],
  ])('leads back to every place, as if the reader had never left: %s', async (_kind, chapters, story) => {
    reader.close();
    reader = await StoryReader.open(...chapters);
    await reader.start();
    const saves: [record: StoredRecord, value: number][] = [];
    const seen: string[] = [];
    while (reader.sees) {
      seen.push(reader.sees);
      saves.push([copy(current()), number()]);
      await reader.next(1);
    }
    const end = number();
    expect(seen).toEqual(story);
    for (const [at, [record, value]] of saves.entries()) {
      reader.forget();
      await load(record);
      expect([number(), copy(current())]).toEqual([
        value,
        { ...record, time: expect.anything(), viewData: expect.anything(), oldStartId: null },
      ]);
      expect(await reader.readOn(story.map(() => 1))).toEqual(story.slice(at));
      expect(number()).toBe(end);
    }
  });

  it('tells the lists where it was made, and stays as it was while the story goes on', async () => {
    await reader.start();
    await reader.next();
    const record = current();
    const before = copy(record);
    expect(record.viewData).toMatchObject({ title: 'first', word: 'two', src: null });
    expect(record).toMatchObject({ selectIndex: -1, childData: null, bgm: null, version: 1 });
    await reader.next();
    await reader.next(1);
    expect(copy(record)).toEqual(before);
    expect(current().playBackArr.length).toBeGreaterThan(record.playBackArr.length);
  });
});

describe('the automatic save', () => {
  it('leads back to the last line that the reader has finished', async () => {
    expect(await comeBack()).toEqual([false]);
    await reader.start();
    const saves: (StoredRecord | null)[] = [];
    while (reader.sees) {
      await reader.next(1);
      saves.push(autoSave());
    }
    for (const [at, record] of saves.entries()) {
      SALInterface.SAL_setStorage('auto_save_0', JSON.stringify(record));
      expect(await comeBack()).toEqual([true, false]);
      const seen = await reader.readOn([1]);
      // What decides by itself has already led on.
      const next = STORY.length - seen.length;
      expect([seen, at <= next && next <= at + 1]).toEqual([STORY.slice(next), true]);
      expect(number()).toBe(1217);
    }
  });

  it('is made where works are read, and keeps snapshots elsewhere, but never in the live preview', async () => {
    await reader.start();
    SALInterface.SAL_removeStorage('auto_save_0');
    const snapshots = () => GloablData.instance._allDataStore.flat().map(({ sid }) => sid);
    GloablData.instance._allDataStore = [];
    NqCommon.isRealPreview = true;
    SaveLoad.instance.autoSave(reader.core);
    expect([snapshots(), autoSave()]).toEqual([[], null]);
    NqCommon.isRealPreview = false;
    ProjectMgr.isAlone = false;
    SaveLoad.instance.autoSave(reader.core);
    expect([snapshots(), autoSave()]).toEqual([['first-1'], null]);
    expect(await comeBack()).toEqual([false]);
    NqCommon.isMPlat = true;
    await reader.start();
    SaveLoad.instance.autoSave(reader.core);
    expect(autoSave()?.curSid).toBe('first-1');
    NqCommon.isMPlat = false;
    ProjectMgr.isAlone = true;
  });
});

it('a place that the device refuses to keep is told once, and again after it was kept', async () => {
  const { store } = reader.stage.machine;
  const [keep, lost] = [store.set, '自动保存失败，下次可能无法从这里继续。'];
  const refuse = () => {
    throw new Error('full');
  };
  await reader.start();
  for (const [set, told] of [
    [refuse, 1],
    [keep, 1],
    [refuse, 2],
  ] as const) {
    store.set = set;
    for (let lines = 0; lines < 2; lines++) await reader.next(1);
    expect(toasts).toEqual(Array(told).fill(lost));
  }
  expect(reader.sees).toBe('and round');
});

describe('a save that no longer fits', () => {
  const STARTED_OVER = '书签信息异常,已为您重新开始。';

  async function saved(change: object): Promise<void> {
    await reader.start();
    await reader.next();
    SALInterface.SAL_setStorage('auto_save_0', JSON.stringify({ ...copy(current()), ...change }));
  }

  it.each([
    ['its chapter is gone', { chapterId: 'gone' }, [true, true]],
    ['its path is broken', { way: '[{' }, [true, true]],
    ['its value bar has no value', { progressView: { status: 1 } }, undefined],
  ])('tells the reader and starts over: %s', async (_reason, change, answer) => {
    await saved(change);
    expect(await comeBack()).toEqual(answer);
    expect([toasts, reader.sees]).toEqual([[STARTED_OVER], 'one']);
    expect(await reader.readOn([1])).toEqual(STORY);
  });

  it('leads to its place all the same when only its path leads elsewhere', async () => {
    await saved({ curSid: 'first-5' });
    expect(await comeBack()).toEqual([true, false]);
    expect([toasts, current().curSid]).toEqual([[], 'first-5']);
  });

  it.each([
    ['its chapter is gone', { chapterId: 'gone' }],
    ['its path is broken', { way: '[{' }],
  ])('is a bookmark: the reader is where he was before: %s', async (_reason, change) => {
    await reader.start();
    const broken = { ...copy(current()), ...change };
    await reader.next();
    await reader.next();
    SaveLoad.instance.goOnFrom(broken).catch(() => {});
    await reader.settle();
    // The last line that he had finished.
    expect([toasts, reader.sees]).toEqual([['书签信息异常,已回到您刚才读到的位置。'], 'two']);
    expect(warn.mock.lastCall).toEqual([expect.stringMatching(/: (?!\[object)./)]);
    expect(await reader.readOn([1])).toEqual(STORY.slice(1));
    expect(number()).toBe(1217);
  });

  it('starts the story without a word when it was cut off', async () => {
    await saved({});
    SALInterface.SAL_setStorage('auto_save_0', JSON.stringify(current()).slice(0, -9));
    expect([await comeBack(), toasts]).toEqual([[false], []]);
  });
});

it.each([
  [['重试'], 'two', []],
  [['从头开始', '取消', '重试'], 'two', []],
  [['从头开始', '从头开始'], 'one', ['书签信息异常,已为您重新开始。']],
])(
  'a save whose chapter the network holds back is kept until the reader decides: %s',
  async (taps, sees, told) => {
    await reader.start();
    await reader.next();
    SALInterface.SAL_setStorage('auto_save_0', JSON.stringify(copy(current())));
    const answers: Record<string, (() => void) | undefined> = {};
    CoreObserver.instance.watchConfrim(asked => {
      answers[asked.leftBtnTitle] = asked.leftCallBack;
      answers[asked.rightBtnTitle] = asked.rightCallBack;
    });
    vi.spyOn(console, 'error').mockImplementation(() => {});
    vi.spyOn(LoadWorkFile.instance, 'getChapterData').mockRejectedValueOnce(new Error('no network'));
    expect(await comeBack()).toBeUndefined();
    for (const title of taps) answers[title]?.();
    await reader.stage.wait(1000);
    expect([reader.sees, toasts]).toEqual([sees, told]);
  },
);

it('nobody is asked about the chapter of a save once another one is loaded', async () => {
  await reader.start();
  const record = copy(current());
  const asked = vi.fn();
  CoreObserver.instance.watchConfrim(asked);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  let lose!: (reason: Error) => void;
  const coming = new Promise<never>((_, reject) => {
    lose = reject;
  });
  vi.spyOn(LoadWorkFile.instance, 'getChapterData').mockReturnValueOnce(coming);
  SaveLoad.instance.goOnFrom({ ...record, chapterId: 'second' }).catch(() => {});
  await load(record);
  lose(new Error('no network'));
  await reader.settle();
  expect([asked.mock.calls, reader.sees]).toEqual([[], 'one']);
});

describe('saves of older forms', () => {
  const older = (change: object): StoredRecord => ({
    chapterId: 'first',
    curSid: 'first-2',
    way: '[]',
    ...change,
  });

  it('bring their variables along, and begin the path at their own node', async () => {
    await reader.start();
    await reader.next();
    const dataStore = DataStore.instance.save();
    reader.forget();
    await load(older({ dataStore }));
    expect([reader.sees, number(), GloablData.instance.oldStartId]).toEqual(['two', 15, 'first-2']);
    expect(GloablData.instance.getDataStoreBySid('first-2')).toMatchObject({ dataVar: { 1: 15 } });
    expect(await reader.readOn([1])).toEqual(STORY.slice(1));
  });

  it('leave the variables alone when they have none', async () => {
    DataStore.instance.setValue('var', 1, 7);
    await load(older({ allDataStore: '[[]]', dataStore: { data_ver: 2 } }));
    expect(number()).toBe(7);
  });

  it("don't cut the path of a newer save that is loaded after them", async () => {
    await reader.start();
    const record = copy(current());
    await load(older({ curSid: 'first-2' }));
    await load(record);
    expect(await reader.readOn([1])).toEqual(STORY);
  });
});

it('brings back the music, or the silence, the terms, the backlog and the scene button', async () => {
  const stood = { audioMgr: upper.audioMgr, termModel: upper.termModel };
  const heard: unknown[] = [];
  const hear =
    (name: string) =>
    (...what: unknown[]) =>
      void heard.push([name, ...what]);
  const music = { src: 'a.mp3', volume: 0.5, loop: true };
  const audio = { getAudioSrc: () => music, stopAll: hear('stopAll'), clear: hear('clear') };
  const more = { playReadFileAudio: hear('playReadFileAudio'), play: hear('play'), stop: hear('stop') };
  fakeUpper({ audioMgr: { ...audio, ...more }, termModel: { lockedTermArr: [3], restore: hear('terms') } });
  await reader.start();
  NqCommon.isShowSceneButton = true;
  const record = copy(current());
  music.volume = 0;
  expect(record).toMatchObject({ bgm: { src: 'a.mp3', volume: 0.5 }, lockedTerm: [3], showSceneBtn: 1 });
  NqCommon.isShowSceneButton = false;
  heard.length = 0;
  await load(record);
  expect(heard).toEqual([['stopAll'], ['terms', [3]], ['stop', 0], ['play', 0, 'a.mp3', 0.5, true, true, 0]]);
  expect(NqCommon.isShowSceneButton).toBe(true);
  expect(ReplayViewData.instance.replayList).toEqual(record.playBackArr);
  heard.length = 0;
  await load({ ...record, bgm: null });
  expect(heard).toEqual([['stopAll'], ['terms', [3]], ['clear', 0]]);
  heard.length = 0;
  restoreAround({ ...record, version: undefined });
  expect(heard).toEqual([['playReadFileAudio', 0, record.bgm]]);
  fakeUpper(stood);
});

it('keeps what a manual save needs for going back only at places that readers are led back to', async () => {
  await reader.start();
  const kept = () => GloablData.instance._allDataStore.flat().map(({ sid }) => sid);
  const snapshots = (record: SaveRecord) => record.allDataStore.flat().map(({ sid }) => sid);
  expect([snapshots(current()), kept().includes('first-1')]).toEqual([
    expect.arrayContaining(['first-1']),
    true,
  ]);
  await reader.next();
  const before = kept();
  expect(snapshots(current())).toContain('first-2');
  expect(kept()).toEqual(before);
});

it('keeps the last choice for the way back, with the loops around it, whatever has been decided since', async () => {
  const round = [choice({ A: [line('a')], B: [line('b')] }), when([equals(1, 0)], [line('c')], [line('d')])];
  reader.close();
  reader = await StoryReader.open(chapter('first', [line('one'), loop(3, round), line('over')]));
  await reader.start();
  await reader.readOn([0, 1, 1]);
  const choices = GloablData.instance._allDataStore.flat().filter(({ isDiff }) => isDiff);
  expect(choices).toEqual([{ sid: 'first-3', isDiff: true, value: expect.anything() }]);
  expect(choices[0].value.whileStack).toEqual([{ sid: 'first-2', loopTime: 0 }]);
});

it('tells whether a system scene had ended', () => {
  const scene = { code: ScriptCode.SHOW_SCENE, finish: false };
  const core = {
    chapterId: 'first',
    currentSid: 'first-1',
    getCmd: () => ({ core: [scene] }),
    saveWhileStack: () => [],
    imageLayer: { eventCmd: [] },
  } as unknown as BaseCore;
  const after = (isAutoSave: boolean) => SaveLoad.instance.getCurrentData(core, isAutoSave).sceneAfter;
  expect([after(false), after(true)]).toEqual([undefined, 0]);
  scene.finish = true;
  expect([after(false), after(true)]).toEqual([1, 1]);
});

it('goes on from a bookmark, and from none where there is none', async () => {
  await reader.start();
  await reader.next();
  const record = current();
  await SaveLoad.instance.uploadDataToServer(0, record);
  await reader.next();
  const restored = SaveLoad.instance.restore(0);
  await reader.settle();
  expect([await restored, reader.sees]).toEqual([reader.core, 'two']);
  await expect(SaveLoad.instance.restore(1)).rejects.toBeNull();
  SaveLoad.instance.clearAllData();
});

it('takes pictures of the story and the system scenes', async () => {
  await reader.start();
  const view = new LSprite();
  const stage = upper.coreMgrFun!;
  Object.assign(reader.core.view, { node: view.node });
  const capture = vi
    .spyOn(SALInterface, 'SAL_screenShotGL')
    .mockImplementation((_nodes, _w, _h, done) => done('p'));
  expect(await SaveLoad.instance.getScreenShot(3)).toBe('p');
  expect(capture.mock.calls[0]).toEqual([
    [view.node, stage.getCulCore()!.node],
    162,
    288,
    expect.anything(),
    3,
  ]);
  capture.mockRestore();
});
