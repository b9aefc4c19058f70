import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { chapter, equals, line } from '../../../tests/kit/chapters';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import type { Stage } from '../../../tests/kit/Stage';
import { addChapters, closeBareStage, openBareStage } from '../../../tests/kit/views/bareStage';
import { PlainCore } from '../../../tests/kit/views/PlainCore';
import { ToolMgr } from '../../preview/ToolMgr';
import { PublicWatch } from '../root/PublicWatch';
import { Timer } from '../root/Timer';
import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { Utils } from '../utils/Utils';
import { CoreMgr } from './CoreMgr';
import { CoreMgrFun } from './CoreMgrFun';
import { CoreObserver } from './CoreObserver';
import type { VarCompare } from './core/cmdEvent/VarCompare';
import { ScriptDataMgr } from './createScript/ScriptDataMgr';
import { DataStore } from './data/DataStore';
import { ProjectMgr } from './data/ProjectMgr';
import { ChapterInfoList } from './file/ChapterInfoList';
import { NqModel } from './NqModel';

let stage: Stage;
/** Where the story wants to go: chapter, node and whether the work begins afresh. */
let changes: unknown[][];

async function open(...options: Parameters<typeof openBareStage>): Promise<void> {
  stage = await openBareStage(...options);
  changes = [];
  CoreObserver.instance.watchChapterChange((...change) => changes.push(change.slice(0, 3)));
}

beforeEach(async () => {
  await open();
});

afterEach(() => {
  NqCommon.model = NqModel.NORMAL;
  NqCommon.isRealPreview = false;
  closeBareStage(stage);
});

/** Begins again with what has been set meanwhile. */
async function reopen(...options: Parameters<typeof openBareStage>): Promise<void> {
  CoreMgr.instance.destroy();
  stage.close();
  await open(...options);
}

/** Plays a chapter whose lines wait for the reader. */
async function play(...lines: string[]): Promise<PlainCore> {
  const story = chapter(
    'story',
    lines.map(text => line(text)),
  );
  addChapters(story);
  NqCommon.isUseFadeScenceAni = false;
  await CoreMgrFun.useCore(PlainCore, story);
  const core = CoreMgrFun.getCurrentCore() as PlainCore;
  core.view.isPatient = true;
  await stage.frames(2);
  return core;
}

describe('the stage', () => {
  it('has its layers in place, and no loading screen in the live preview', async () => {
    const places = () => CoreMgr.instance.comCanvas!.childList.map(({ zIndex }) => zIndex);
    expect(places()).toEqual([0, 0, 1, 5, 2, 3, 4, 5, 5]);
    NqCommon.isRealView = true;
    await reopen();
    expect(places()).toEqual([0, 0, 1, 2, 3, 4, 5, 5]);
  });

  it("stands still without the reader's attention, and is slower in the live preview", async () => {
    const calls = stage.record();
    NqCommon.setFocus(false);
    NqCommon.isRealPreview = true;
    NqCommon.setFocus(true);
    expect(calls.of('SAL_setFPS').map(([, , rate]) => rate)).toEqual([0, 24]);
  });

  it("hurries the engine's clock in fast-forward", () => {
    NqCommon.isQuickSkip = true;
    expect(Timer.instance.timeScale).toBe(99999);
    NqCommon.isQuickSkip = false;
    expect(Timer.instance.timeScale).toBe(1);
  });

  it.each([
    [1080, true],
    [1081, false],
  ])('gives a mini program of %i pixels across small pictures: %s', async (width, isLow) => {
    CoreMgr.instance.destroy();
    stage.close();
    NqCommon.isLowPhone = false;
    Utils.setIsCompressImage(1);
    vi.spyOn(ToolMgr, 'GetPlat').mockReturnValue(ToolMgr.XIAOCHENGXU);
    vi.spyOn(ScriptDataMgr, 'getFileMap').mockResolvedValue(undefined as never);
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_SUPERVIEW;
    await open({ width });
    expect([NqCommon.isLowPhone, NqCommon.getPix()]).toEqual([isLow, isLow ? 720 : 1080]);
    vi.restoreAllMocks();
    ScriptDataMgr.dispose();
    Utils.setIsCompressImage(0);
    Utils.USE_PIXS = 1080;
  });

  it('opens the menu of a recording after five quick taps', async () => {
    NqCommon.model = NqModel.RECORD;
    await reopen();
    const open = vi.spyOn(CoreMgr.instance.customUIView!, 'showMenuView');
    const taps = async (count: number) => {
      for (let left = count; left > 0; left--) await stage.tap(500, 900);
    };
    await taps(4);
    await stage.wait(1100);
    await taps(4);
    expect(open).not.toHaveBeenCalled();
    await taps(1);
    expect(open).toHaveBeenCalledTimes(1);
  });

  it('can be torn down and built again', async () => {
    await play('one');
    await reopen();
    const core = await play('one');
    expect([core.view.lines, CoreMgr.instance.coreDir.length]).toEqual([['one'], 1]);
    expect(windowInfo.coreMgr).toBe(CoreMgr.instance);
  });

  it.each([
    ['another story in the same page', reopen],
    ['a new start', async () => CoreMgrFun.rebackTitle()],
    ['a new start that the host wants', async () => CoreMgr.instance.rebackTitle()],
  ])("begins without the last reading's own button: %s", async (_name, beginAnew) => {
    await play('one');
    NqCommon.isShowSceneButton = true;
    await beginAnew();
    expect(NqCommon.isShowSceneButton).toBe(false);
  });

  it('leaves the values that a work keeps to that work', () => {
    const keptBy = (work: string) => {
      CoreMgr.instance.destroy();
      ProjectMgr.projectId = work;
      return DataStore.instance.getValue(DataStore.PLUS_VAR, 1);
    };
    DataStore.instance.setValue(DataStore.PLUS_VAR, 1, 5);
    expect([keptBy('other'), keptBy('0')]).toEqual([0, 5]);
  });
});

describe('the story', () => {
  it('goes on frame by frame, unless the menu is open or somebody holds it', async () => {
    const core = await play('one', 'two', 'three', 'four');
    const goOn = async () => {
      core.view.tap();
      await stage.frames(3);
      return core.view.lines.at(-1);
    };
    expect(await goOn()).toBe('two');
    const [first, second] = [windowInfo.parseGameView(), CoreMgrFun.parseGameView()];
    expect(await goOn()).toBe('two');
    CoreMgrFun.resumeGameView(first);
    CoreMgrFun.resumeGameView(first);
    await stage.frames(2);
    expect(core.view.lines.at(-1)).toBe('two');
    CoreMgrFun.resumeGameView(second);
    await stage.frames(2);
    expect(core.view.lines.at(-1)).toBe('three');
    const isOpen = vi.spyOn(CoreMgr.instance.customUIView!, 'updateStatus').mockReturnValue(true);
    expect([await goOn(), CoreMgrFun.checkGameViewUpdate()]).toEqual(['three', false]);
    isOpen.mockReturnValue(false);
    expect(await goOn()).toBe('four');
  });

  it('stands still without a core', async () => {
    await stage.frames(2);
    expect(CoreMgrFun.getCurrentCore()).toBeFalsy();
  });
});

describe('an automatic ending', () => {
  const ending = (chapter_id: string, ...end_cmd_list: object[]) =>
    ChapterInfoList.instance.addChapterDetail({
      chapter_id,
      chapter_name: chapter_id,
      chapter_type: 2,
      chapter_expression: { s_id: 2 },
      end_setting: { end_auto: 1, end_cmd_list: end_cmd_list as never },
    });

  /** A check that answers when it's told to. */
  const check = () => ({ finish: false, result: '', update: vi.fn() });

  function checks(...coms: ReturnType<typeof check>[]): void {
    const { autoEndings } = CoreMgr.instance;
    const chapters = ['rich', 'poor', 'lost'].map(chapter_id => ({ chapter_id }));
    const list = coms.map((com, at) => ({ com: com as unknown as VarCompare, chapter: chapters[at] }));
    vi.spyOn(autoEndings, 'checkAutoEnd').mockReturnValue(
      list as ReturnType<typeof autoEndings.checkAutoEnd>,
    );
    autoEndings.checkAutoSameOperate('');
  }

  it('is entered when its conditions hold, and only looked at when a value of them changes', async () => {
    ending('rich', equals(1, 5));
    CoreMgrFun.initAutoEndChapter();
    await play('one', 'two');
    DataStore.instance.setValue(DataStore.VAR, 2, 5);
    expect(CoreMgr.instance.checkAutoFinish()).toBe(true);
    DataStore.instance.setValue(DataStore.VAR, 1, 4);
    expect(CoreMgr.instance.checkAutoFinish()).toBe(false);
    await stage.frames(5);
    expect(changes).toEqual([]);
    DataStore.instance.setValue(DataStore.VAR, 1, 5);
    await stage.frames(5);
    expect(changes).toEqual([['rich', undefined, undefined]]);
  });

  it('holds the story while it is checked; the first one that holds is taken', async () => {
    const core = await play('one', 'two');
    const [slow, first, second] = [check(), check(), check()];
    checks(slow, first, second);
    core.view.tap();
    await stage.frames(5);
    expect(core.view.lines).toEqual(['one']);
    Object.assign(first, { finish: true, result: 'true' });
    Object.assign(second, { finish: true, result: 'true' });
    await stage.frames(5);
    expect(changes).toEqual([['poor', undefined, undefined]]);
  });

  it('lets the story go on when none holds', async () => {
    const core = await play('one', 'two');
    checks(
      Object.assign(check(), { finish: true, result: 'false' }),
      Object.assign(check(), { finish: true }),
    );
    core.view.tap();
    await stage.frames(5);
    expect([core.view.lines, changes]).toEqual([['one', 'two'], []]);
  });

  it.each([
    ['the whole return', () => CoreMgrFun.rebackTitle()],
    ['the short one', () => CoreMgr.instance.rebackTitle()],
  ])('is forgotten with the reading that earned it: %s', async (_name, goBack) => {
    await play('one');
    checks(check());
    CoreMgr.instance.waitJumpChpaterId = 'rich';
    goBack();
    expect([CoreMgr.instance.checkAutoFinish(), CoreMgr.instance.waitJumpChpaterId]).toEqual([true, false]);
    expect(changes).toEqual([[undefined, undefined, true]]);
  });
});

describe('the live preview', () => {
  const tell = (name: string, data = {}) =>
    PublicWatch.instance.observe.notice(PublicWatch.REAL_VIEW_DATA, { data: { name, chapterId: 'c', data } });

  it('shows what the author sees, and messages from before a chat', async () => {
    const core = await play('one');
    const show = vi.fn();
    const { loadWorkFile } = upper;
    fakeUpper({ loadWorkFile: { livePreview: { holdsBack: () => false, report: () => {}, show } } });
    tell('realRender');
    tell('changePreviewData', { isOtherView: 1, sid: 'c-3' });
    tell('changePreviewData', { isOtherView: 2, sid: 'c-4' });
    await stage.frames();
    fakeUpper({ loadWorkFile: loadWorkFile });
    expect(ChapterInfoList.instance.curChapterId).toBe('c');
    expect(show.mock.calls.map(([record]) => record)).toEqual([
      { name: 'realRender', chapterId: 'c', data: {} },
      { name: 'changePreviewData', chapterId: 'c', data: { isOtherView: 2, sid: 'c-4', sidArr: ['c-4'] } },
    ]);
    tell('realDestroy');
    expect([core.isDispose, CoreMgrFun.getCurrentCore()]).toEqual([true, null]);
  });
});

it('names missing pictures one after another', () => {
  const confirms: (() => void)[] = [];
  const texts: string[] = [];
  const onAlert = (_title: string, text: string, _button: string, confirm: () => void) => {
    texts.push(text);
    confirms.push(confirm);
  };
  PublicWatch.instance.observe.watch(PublicWatch.SHOW_ALERT, onAlert);
  CoreMgr.instance.alertNotFountImage(['a.png', 'b.png']);
  expect(texts).toEqual(['#c[255,0,0]a.png']);
  confirms[0]();
  confirms[1]();
  expect(texts).toEqual(['#c[255,0,0]a.png', '#c[255,0,0]b.png']);
  PublicWatch.instance.observe.removeWatch(PublicWatch.SHOW_ALERT, onAlert);
});
