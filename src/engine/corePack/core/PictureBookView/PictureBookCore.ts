import { CoreType } from '../../../config/CoreType';
import type { RenderRecord } from '../../../decodeChapterData/exeCmdCore/RenderRecord';
import { GloablData } from '../../../decodeChapterData/GloablData';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { mergedSteps, wayBefore } from '../../../decodeChapterData/pathSteps';
import { findLastIndex } from '../../../utils/lists';
import type { KeptStates } from '../../../utils/PastStates';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { BaseCmdMgr } from '../BaseCmdMgr';
import { BaseCore } from '../BaseCore';
import type { CoreCanvas } from '../coreRegistry';
import { trackEarlier } from '../rebuild/followPath';
import type { CorePath, PastChoice, SavedLoop } from '../rebuild/readerPath';
import { PictureBookView } from './PictureBookView';

/** Tells a chapter as a picture book. */
export class PictureBookCore extends BaseCore {
  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, CoreType.BOOKCORE, way);
    this._cmdMgr = new BaseCmdMgr(new PictureBookView(canvas, this));
    this.decodeData(detail);
    this.initBackgroundVo(detail, way);
  }

  override get pastChoices(): KeptStates<PastChoice> | undefined {
    return (this._cmdMgr.viewMgr as PictureBookView).pastChoices.kept;
  }

  /**
   * Stands at an earlier choice of the page again, maybe in another of its chapters. Answers the screen there; null when the
   * path doesn't lead there.
   */
  resetChose(sid: string, { path, values }: PastChoice): RenderRecord | null {
    const { decodeCoreData: left } = this;
    const { way, chapterId } = path ?? pathBefore(sid, left?.wayKey ?? []) ?? {};
    const detail = GloablData.instance.getChapterDetialByChapterId(chapterId);
    if (!left || !way || !detail) return null;
    PathPlace.of(way, detail.chapter_id)?.keepPages(PathPlace.of(left.wayKey, this.chapterId));
    const tracker = trackEarlier(detail, way);
    if (!tracker) return null;
    const screen = tracker.restore(sid, way);
    tracker.refreshAllWay();
    this.decodeCoreData = tracker;
    if (detail.chapter_id !== this.chapterId) {
      this.refreshDataByChapterId(detail.chapter_id);
      this.initSkipData();
    }
    this.restoreWhileStack(values?.whileStack ?? this._loopsAround(sid));
    return screen?.sid === sid ? screen : null;
  }

  /** Of the open loops those that a node is in. */
  private _loopsAround(sid: string): SavedLoop[] {
    const around = new Set<string>();
    for (let link = this.getLinkSId(sid); link; link = link.parent ?? null) around.add(link.s_id);
    return this.saveWhileStack().filter(loop => around.has(loop.sid));
  }
}

/** The path as it led to the choice that was made at a node last. */
function pathBefore(sid: string, way: CorePath): PastChoice['path'] {
  const steps = mergedSteps(way);
  const at = findLastIndex(steps, step => step.sid === sid);
  return at < 0 ? undefined : { way: wayBefore(way, at), chapterId: steps[at].chapterId };
}
