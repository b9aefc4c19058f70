import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { chapter, line } from '../../../tests/kit/chapters';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import type { Stage } from '../../../tests/kit/Stage';
import { addChapters, closeBareStage, openBareStage } from '../../../tests/kit/views/bareStage';
import { PlainCore } from '../../../tests/kit/views/PlainCore';
import { PublicWatch } from '../root/PublicWatch';
import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { CoreMgr } from './CoreMgr';
import { CoreMgrFun } from './CoreMgrFun';
import { type Confirm, CoreObserver } from './CoreObserver';
import type { BaseCore } from './core/BaseCore';
import { ScriptDataMgr } from './createScript/ScriptDataMgr';
import { DataStore } from './data/DataStore';
import { StoryChange } from './StoryChange';

let stage: Stage;
/** What was told, in order. */
let told: unknown[];
let prompt: Confirm | undefined;
const { saveLoad, loadWorkFile } = upper;

const note = (name: string) => (value?: unknown) => told.push(value === undefined ? name : [name, value]);
const notices = ['loadFinish', 'changeJumpEndChapterTip', 'destroyCard', 'destroyTermModal'];

beforeEach(async () => {
  stage = await openBareStage();
  told = [];
  prompt = undefined;
  NqCommon.isUseFadeScenceAni = false;
  for (const name of notices) PublicWatch.instance.observe.watch(name, note(name));
  const observer = CoreObserver.instance;
  observer.watchConfrim(confirm => {
    prompt = confirm;
    confirm.show = true;
  });
  observer.watchToast(note('toast'));
  observer.watchChapterChange((chapterId, _sid, isEnd) => told.push(['change', chapterId, isEnd]));
  fakeUpper({
    topLeftLayerTip: { setRebackView: note('tip hidden') },
    endingFun: { openType() {}, observe: { notice: note('endings') } },
    customFunc: { observe: { notice: note('menu') }, openType: note('menu page') },
  });
});

afterEach(() => {
  for (const name of notices) PublicWatch.instance.observe.removeAllWatch(name);
  fakeUpper({
    saveLoad,
    loadWorkFile,
    topLeftLayerTip: undefined,
    endingFun: undefined,
    customFunc: undefined,
  });
  ScriptDataMgr.dispose();
  closeBareStage(stage);
});

/** Stands in for the saves. */
function saves(more: object): void {
  fakeUpper({ saveLoad: { clearAllData: note('bookmarks dropped'), ...more } });
}

async function play(): Promise<BaseCore> {
  const story = chapter('story', [line('one'), line('two')]);
  addChapters(story);
  await CoreMgrFun.useCore(PlainCore, story);
  await stage.frames(2);
  return CoreMgrFun.getCurrentCore()!;
}

describe('a start', () => {
  it('goes on from the automatic save, once, and asks whether to begin afresh', async () => {
    saves({ autoRead: async () => [true, false] });
    expect(await CoreMgrFun.checkAutoLoadData()).toBe(true);
    expect(told).toEqual([['tip hidden', true], 'loadFinish']);
    expect(prompt).toMatchObject({
      msg: '记忆您上次读到此处',
      leftBtnTitle: '从头开始',
      rightBtnTitle: '',
      show: true,
    });
    expect(await CoreMgrFun.checkAutoLoadData()).toBe(false);
    told = [];
    prompt!.leftCallBack!();
    expect(told).toEqual(
      expect.arrayContaining([
        ['tip hidden', false],
        ['change', undefined, true],
        ['changeJumpEndChapterTip', false],
      ]),
    );
    expect(prompt!.show).toBe(false);
  });

  it.each([
    { answer: [true, true], isFound: true, notices: ['loadFinish'] },
    { answer: [false], isFound: false, notices: [] },
  ])('asks nothing after $answer', async ({ answer, isFound, notices }) => {
    saves({ autoRead: async () => answer });
    expect([await CoreMgrFun.checkAutoLoadData(), told, prompt]).toEqual([isFound, notices, undefined]);
  });

  it('closes the question by itself, and shows the tip again', () => {
    CoreMgrFun.autoReadTips();
    const first = prompt!;
    CoreMgrFun.autoReadTips();
    expect([first.show, prompt!.show]).toEqual([false, true]);
    told = [];
    CoreMgrFun.closeAutoReadTips();
    CoreMgrFun.closeAutoReadTips();
    expect([prompt!.show, told]).toEqual([false, [['tip hidden', false]]]);
  });
});

describe('a login', () => {
  it('before there is a story only closes the pages and drops the bookmarks', () => {
    saves({ getCurrentData: ({ chapterId }: BaseCore) => ({ chapterId }) });
    windowInfo.refreshRestoreCmd();
    expect(told).toEqual(['bookmarks dropped', ['endings', 'closeAll'], ['menu', 'close_all']]);
  });

  it('builds the story anew', async () => {
    const core = await play();
    const other = new PlainCore(CoreMgrFun.getGameView(), chapter('story', [line('one')]));
    const restoreToData = vi.fn(async () => other);
    saves({ getCurrentData: (of: BaseCore) => ({ of }), restoreToData });
    CoreMgrFun.refreshRestoreCmd();
    await stage.wait(200);
    expect(restoreToData.mock.calls).toEqual([[{ of: core }, CoreMgrFun.getGameView()]]);
    expect([CoreMgrFun.getCurrentCore(), core.isDispose]).toEqual([other, true]);
  });

  it("leaves the story as it is when it can't be built anew", async () => {
    const core = await play();
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    saves({ getCurrentData: () => ({}), restoreToData: () => Promise.reject(['no chapter']) });
    CoreMgrFun.refreshRestoreCmd();
    await stage.wait(200);
    expect([CoreMgrFun.getCurrentCore(), core.isDispose, warn.mock.calls.length]).toEqual([core, false, 1]);
    warn.mockRestore();
  });
});

describe('a broken bookmark', () => {
  it('starts the chapter over when its node is missing', async () => {
    const core = (await play()) as PlainCore;
    CoreMgrFun.errorRestoreCmd();
    await stage.frames(2);
    expect(core.view.lines).toEqual(['one', 'two', 'one', 'two']);
    expect(told).toContainEqual(['toast', '书签信息异常,已从本章重新开始。']);
  });

  it.each([
    ['without a chapter to start over', CoreMgrFun.errorRestoreCmd, '书签信息异常,已从本章重新开始。'],
    ['without a chapter of its own', CoreMgrFun.errorRestoreChapter, '书签信息异常,已为您重新开始。'],
  ])('%s starts the work over', (_name, recover, message) => {
    recover();
    expect([told[0], told.at(-1)]).toEqual([
      ['toast', message],
      ['change', undefined, true],
    ]);
  });
});

describe('the return to the start', () => {
  it('ends everything that belongs to the reading, and begins the work afresh', async () => {
    const core = await play();
    DataStore.instance.setValue(DataStore.VAR, 1, 5);
    const clear = vi.fn();
    fakeUpper({ audioMgr: { fadeout: clear, clear } });
    told = [];
    CoreMgrFun.rebackTitle();
    fakeUpper({ audioMgr: undefined });
    expect([core.isDispose, CoreMgrFun.getCurrentCore(), CoreMgr.instance.coreDir.length]).toEqual([
      true,
      null,
      0,
    ]);
    expect([DataStore.instance.getValue(DataStore.VAR, 1), clear.mock.calls]).toEqual([0, [[0], []]]);
    expect(told).toEqual([
      ['endings', 'closeAll'],
      ['menu page', 'close_all'],
      'destroyCard',
      'destroyTermModal',
      ['change', undefined, true],
    ]);
    await stage.wait(200);
  });

  it('releases a chapter change that is under way', () => {
    const given = vi.fn();
    StoryChange.begin().whenGivenUp(given);
    CoreMgrFun.rebackTitle();
    expect([given.mock.calls.length, CoreMgrFun.checkParseGame()]).toEqual([1, false]);
  });

  it('leaves the node at which a preview began', () => {
    const clearStartSid = vi.fn();
    fakeUpper({
      loadWorkFile: { readStartSwitches() {}, clearStartSid, getClientModuleStartSid: () => 'story-2' },
    });
    CoreMgrFun.startRun('story-2', 1);
    CoreMgrFun.rebackTitle();
    expect([clearStartSid.mock.calls.length, CoreMgr.instance.startCmdSid]).toEqual([0, 'story-2']);
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_CLIENTPREVIEW;
    CoreMgrFun.rebackTitle();
    const { startCmdSid, startSelectIndex } = CoreMgr.instance;
    expect([clearStartSid.mock.calls.length, startCmdSid, startSelectIndex]).toEqual([1, '', undefined]);
  });
});
