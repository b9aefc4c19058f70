import { GloablData } from '../decodeChapterData/GloablData';
import { PathPlace } from '../decodeChapterData/PathPlace';
import { SYSInterface } from '../sal/SYSInterface';
import { upper } from '../upper';
import { CoreObserver } from './CoreObserver';
import type { BaseCore } from './core/BaseCore';
import { VarCompare } from './core/cmdEvent/VarCompare';
import { leaveChapter } from './core/dispatch/chapterJumps';
import type { ChapterInfoDetail } from './file/ChapterInfoDetail';
import { ChapterInfoList } from './file/ChapterInfoList';
import { ParseGameView } from './ParseGameView';

interface AutoEnding {
  /** The values that the ending depends on, in the words of the variable store's notices. */
  conStrArr: string[];
  chapter: ChapterInfoDetail;
}

interface EndingCheck {
  com: VarCompare;
  chapter: ChapterInfoDetail;
}

/**
 * The endings that a story enters by itself as soon as their conditions hold. A change of a value that one depends
 * on starts a check; the answer can take some frames, and the story waits for it.
 */
export class AutoEndings {
  /** The ending that is entered at the next node that runs. */
  waitJumpChpaterId: string | false | null = false;
  private _allAutoEndChapters: AutoEnding[] = [];
  private _autoEndResult: EndingCheck[] = [];
  /** The chapter of a save, which isn't on the stage while its values come back. */
  private _loadedId?: string;

  /** Finds the work's automatic endings. */
  initAutoEndChapter(): void {
    const endings = ChapterInfoList.instance.getEndChapter() ?? [];
    this._allAutoEndChapters = endings
      .filter(chapter => chapter.endSetting?.end_auto === 1)
      .map(chapter => {
        const conditions = chapter.endSetting?.end_cmd_list ?? [];
        const conStrArr = conditions.map(({ var_operate: { c_type, c_value } }) => `${c_type}|${c_value}`);
        return { conStrArr, chapter };
      });
  }

  /** A value has changed: "1" or "0", a bar, then its key. An ending that is being read doesn't begin again. */
  checkAutoSameOperate(key: string, core?: BaseCore | null): void {
    // A recording films the plot's branches: an ending would lead it off their way.
    if (upper.videoMgr?.isActive) return;
    const chapterId = core?.isLeft ? this._loadedId : core?.chapterId;
    const read = [chapterId, PathPlace.top(GloablData.instance._wayKey)?.chapterId];
    const concerned = this._allAutoEndChapters.filter(
      ({ conStrArr, chapter }) => conStrArr.includes(key) && !read.includes(chapter.chapter_id),
    );
    this._autoEndResult.push(
      ...this.checkAutoEnd(
        concerned.map(({ chapter }) => chapter),
        core,
      ),
    );
  }

  checkAutoEnd(chapters: ChapterInfoDetail[], core?: BaseCore | null): EndingCheck[] {
    return chapters.map(chapter => {
      const com = new VarCompare(chapter, core);
      com.init();
      return { com, chapter };
    });
  }

  /** Whether no check is under way. */
  checkAutoFinish(): boolean {
    return this._autoEndResult.length === 0;
  }

  /** One frame of the checks; the first ending that holds is taken. */
  update(): void {
    let isDone = true;
    for (const { com, chapter } of this._autoEndResult) {
      com.update();
      if (!com.finish) isDone = false;
      else if (com.result === 'true') {
        this.checkEndComplete(chapter);
        return;
      }
    }
    if (isDone) this.checkEndComplete();
  }

  /** Ends the checks, with an ending to enter or without one. */
  checkEndComplete(chapter?: ChapterInfoDetail): void {
    this._autoEndResult = [];
    if (chapter) this.waitJumpChpaterId = chapter.chapter_id;
  }

  /**
   * Enters the ending, unless the story is between two nodes and none has run in this frame. A page that is there as a
   * whole has no next one.
   */
  checkJump(core?: BaseCore | null, hasRun = false): void {
    if (!this.waitJumpChpaterId || !core?.current_sq) return;
    if (core.current_sq_finish && !hasRun && !core.isWhole) return;
    // The node has just jumped: the ending is entered from the next chapter.
    if (!ParseGameView.checkParseGame()) this.enter(core);
  }

  /** Leaves the chapter for the ending that is due; false when there is none. */
  enter(core: BaseCore): boolean {
    const chapterId = this.waitJumpChpaterId;
    if (!chapterId) return false;
    // Values may have changed once more since it was found.
    this.clear();
    // The scene in which the value has changed belongs to the chapter that is left.
    SYSInterface.sys_reset();
    leaveChapter(core);
    CoreObserver.instance.dispachChangerChange(chapterId);
    return true;
  }

  /** For saves: the ending that is due, or those that are still looked at. */
  get open(): string[] | undefined {
    const found = this._autoEndResult.map(({ chapter }) => chapter.chapter_id);
    if (this.waitJumpChpaterId) found.push(this.waitJumpChpaterId);
    return found.length > 0 ? found : undefined;
  }

  /** The story has the values of another moment, where these endings were open: they are looked at once more. */
  restore(open: readonly string[] = [], core?: BaseCore | null): void {
    this.clear();
    this._loadedId = core?.chapterId;
    const chapters = this._allAutoEndChapters.map(({ chapter }) => chapter);
    this._autoEndResult = this.checkAutoEnd(
      chapters.filter(({ chapter_id }) => open.includes(chapter_id)),
      core,
    );
  }

  /** Forgets what the reading so far has earned; the work's endings stay known. */
  clear(): void {
    this._autoEndResult = [];
    this.waitJumpChpaterId = false;
  }
}
