import { AssertCode } from '../../assert/AssertCode';
import { GloablData } from '../../decodeChapterData/GloablData';
import { PublicWatch } from '../../root/PublicWatch';
import { upper } from '../../upper';
import { type ChapterFade, CoreObserver } from '../CoreObserver';
import type { CoreClass } from '../core/coreRegistry';
import type { ChapterDetail } from '../createScript/chapterScript';
import { ScriptDataMgr } from '../createScript/ScriptDataMgr';
import { DataStore } from '../data/DataStore';
import { askWithoutChapter, hasPlace, START_OVER } from '../leavePlace';
import { StoryChange } from '../StoryChange';
import { ChapterInfoList } from './ChapterInfoList';
import { brokenFile } from './loadFailure';
import { getRequestUi } from './uiDescriptions';

type Waiter = () => void;

/** Starts the work's chapters, one at a time. */
export class ChapterStart {
  /** Where a link into the work leads: its chapter, and the node and option there. */
  protected firstChapterId = '';
  protected startSId = '';
  protected startSelectIndex = -1;

  /** The node that the next chapter begins at; absent: its first. */
  private _sid?: string;
  /** The work begins, or begins again: a link into it counts. */
  private _isEnd = true;
  private _fade: ChapterFade = { fadeInTime: 800, fadeOutTime: 800 };
  /** The last start, and who waits for it. */
  private _start?: StoryChange;
  private _waiters: Waiter[] = [];
  /** Chapters that were asked for before anybody needs them. */
  private readonly _ahead = new Map<string | undefined, Promise<ChapterDetail>>();

  /** Follows the story's chapter changes. */
  init(): void {
    CoreObserver.instance.watchChapterChange((chapterId, sid, isEnd, fade) => {
      // The return to the start has no core any more that could go on instead.
      const isReturn = !chapterId && isEnd;
      if (!isReturn && upper.coreMgrFun.checkParseGame()) return;
      this.changeChapterFun(chapterId, sid, isEnd, fade);
    });
  }

  changeChapterFun(chapterId: string | undefined, sid: string | undefined, isEnd = false, fade = this._fade) {
    this._isEnd = isEnd;
    this._fade = fade;
    this.run(chapterId, sid);
  }

  /** Starts a chapter; without an id the work begins again, with fresh values. */
  run(chapterId?: string, sid?: string): void {
    this._sid = sid;
    if (chapterId) {
      this.getChapterDataById(chapterId);
      return;
    }
    DataStore.instance.init();
    upper.coreMgrFun.initProgress();
    this.getChapterDataById(ChapterInfoList.instance.startChapterId || this.firstChapterId);
  }

  /** A chapter's script, with the look of its mode. Fails for a chapter that the work lacks or that can't be had. */
  getChapterData(chapterId?: string): Promise<ChapterDetail> {
    const ahead = this._ahead.get(chapterId);
    this._ahead.delete(chapterId);
    return ahead?.then(keepScript) ?? fetchWithLook(chapterId);
  }

  /** Asks for a chapter that will be needed soon. When it can't be had, whoever needs it asks again. */
  protected fetchAhead(chapterId?: string): void {
    const { instance: chapters } = ChapterInfoList;
    const id = String(chapterId);
    if (chapters.getAllChildChapter().includes(id)) {
      // Scripts of child chapters come by themselves.
      getRequestUi(chapters.getChapterInfo(id)!.expressionId, id).catch(() => {});
      return;
    }
    const coming = fetchWithLook(chapterId);
    this._ahead.set(chapterId, coming);
    coming.catch(() => {
      if (this._ahead.get(chapterId) === coming) this._ahead.delete(chapterId);
    });
  }

  /**
   * Starts a chapter. While one is starting, a call only waits for that one, whatever chapter it is. When the chapter
   * can't start, the old one stays and the reader is asked; the call is over then, too.
   */
  getChapterDataById(chapterId?: string): Promise<void> {
    return new Promise(resolve => {
      if (this._start && this._start === StoryChange.current) this._waiters.push(resolve);
      else this._begin([resolve], chapterId);
    });
  }

  /** Starts a chapter in place of what is starting. When it can't be had, this fails and the old one stays. */
  async showChapter(chapterId?: string, change = StoryChange.begin()): Promise<void> {
    try {
      const detail = await change.wait(this.getChapterData(chapterId));
      await this._show(change, detail, chapterId);
    } finally {
      change.end();
    }
  }

  getCore(chapterId?: string): CoreClass {
    const mode = ChapterInfoList.instance.getChapterInfo(chapterId)?.expressionId;
    const coreClass = upper.coreMgrFun.getCoreClass(Number(mode));
    if (!coreClass) throw new Error(`chapterinfo.bin: nothing shows the presentation mode ${mode}`);
    return coreClass;
  }

  getClientModuleStartSid(): string {
    return this.startSId;
  }

  getClientModuleFirstChapterId(): string {
    return this.firstChapterId;
  }

  clearStartSid(): void {
    this.startSId = '';
    this.startSelectIndex = -1;
  }

  private async _begin(waiters: Waiter[], chapterId?: string): Promise<void> {
    const change = StoryChange.begin();
    this._start = change;
    this._waiters = waiters;
    try {
      await this.showChapter(chapterId, change);
    } catch (error) {
      this._askAgain(error, chapterId);
    }
    for (const done of waiters) done();
  }

  private async _show(
    change: StoryChange,
    detail: ChapterDetail,
    chapterId = detail.chapter_id,
  ): Promise<void> {
    const { observe } = PublicWatch.instance;
    observe.notice(PublicWatch.FILE_LOAD_FINISH);
    const stage = upper.coreMgrFun;
    if (this._isEnd && this._sid == null) stage.startRun(this.startSId, this.startSelectIndex);
    else stage.startRun(this._sid, -1);
    await stage.useCore(this.getCore(chapterId), detail, false, true, this._fade, true, change);
    observe.notice('showTermModal', 'close');
  }

  private _askAgain(error: unknown, chapterId?: string): void {
    const { _sid, _isEnd, _fade } = this;
    const again = () => this.changeChapterFun(chapterId, _sid, _isEnd, _fade);
    const startOver = { title: START_OVER, go: () => upper.coreMgrFun.rebackTitle() };
    askWithoutChapter(error, again, () => this.getChapterData(chapterId), startOver, hasPlace());
  }
}

/** Other chapters may have been told since it was fetched, and none but theirs been kept. */
function keepScript(detail: ChapterDetail): ChapterDetail {
  GloablData.instance.addDetailForDic(detail);
  return detail;
}

/** Script and look come side by side. */
async function fetchWithLook(chapterId?: string): Promise<ChapterDetail> {
  const info = ChapterInfoList.instance.getChapterInfo(chapterId);
  if (!info) throw AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL;
  const { chapter_id: id, expressionId } = info;
  // Should the page go on to another work meanwhile, its scripts are others.
  const scripts = GloablData.instance;
  const script = scripts.getChapterDetialByChapterId(id) ?? ScriptDataMgr.getChapterDataById(id);
  const [detail] = await Promise.all([script, getRequestUi(expressionId, id)]);
  if (!detail) throw brokenFile(`chapter_${id}.bin`);
  scripts.addDetailForDic(detail);
  return detail;
}
