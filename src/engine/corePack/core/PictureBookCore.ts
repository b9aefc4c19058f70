import { CoreType } from '../../config/CoreType';
import { GloablData } from '../../decodeChapterData/GloablData';
import type { ChapterDetail } from '../createScript/chapterScript';
import { BaseCmdMgr } from './BaseCmdMgr';
import { BaseCore } from './BaseCore';
import type { CoreCanvas, CorePath } from './coreServices';
import { PictureBookView } from './PictureBookView/PictureBookView';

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
    this.decodeCoreData?.pictureBookChoseRestore(sid, (isOther, chapterId) => {
      if (!isOther || !chapterId) return;
      const tracker = GloablData.instance.getAnalySisActuatorById(chapterId, this.coreId);
      tracker?.restore(sid, GloablData.instance._wayKey);
      this.decodeCoreData = tracker;
      this.refreshDataByChapterId(chapterId);
    });
  }
}
