import { CoreType } from '../../config/CoreType';
import { GloablData } from '../../decodeChapterData/GloablData';
import { PathPlace } from '../../decodeChapterData/PathPlace';
import type { ChapterDetail } from '../createScript/chapterScript';
import { BaseCmdMgr } from './BaseCmdMgr';
import { BaseCore } from './BaseCore';
import type { CoreCanvas } from './coreRegistry';
import { trackFromParent } from './followPath';
import { PictureBookView } from './PictureBookView/PictureBookView';
import type { CorePath } from './readerPath';

/** Tells a chapter as a picture book. */
export class PictureBookCore extends BaseCore {
  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, CoreType.BOOKCORE, way);
    this._cmdMgr = new BaseCmdMgr(new PictureBookView(canvas, this));
    this.decodeData(detail);
    this.initBackgroundVo(detail, way);
  }

  /** The reader has chosen anew at a node: the path goes on from there, maybe in another chapter of the page. */
  resetChose(sid: string): void {
    const tracker = this.decodeCoreData;
    if (tracker?.links.getValue(sid)) tracker.chooseAnew(sid);
    else
      tracker?.pictureBookChoseRestore(sid, (isOther, chapterId) => {
        if (isOther && chapterId) this._followFrom(sid, chapterId);
      });
    this._whileStack = this._whileStack.filter(loop => this._isAround(loop.sid, sid));
  }

  private _followFrom(sid: string, chapterId: string): void {
    const store = GloablData.instance;
    const way = store._wayKey ?? [];
    const place = PathPlace.of(way, chapterId);
    const tracker = place?.parent
      ? trackFromParent(this, place, way)
      : store.getAnalySisActuatorById(chapterId, this.coreId);
    if (!tracker) return;
    tracker.restore(sid, way);
    this.decodeCoreData = tracker;
    this.refreshDataByChapterId(chapterId);
  }

  /** Whether an open loop goes on at a node: it's around it, or around the jump into its child chapter. */
  private _isAround(loopSid: string, sid: string): boolean {
    const tracker = this.decodeCoreData;
    if (tracker && !tracker.links.getValue(loopSid)) {
      let outer = tracker.parentPlotDecodeViewBase;
      while (outer && !outer.links.getValue(loopSid)) outer = outer.parentPlotDecodeViewBase;
      return outer !== null;
    }
    for (let link = this.getLinkSId(sid); link; link = link.parent ?? null) {
      if (link.s_id === loopSid) return true;
    }
    return false;
  }
}
