import { CoreType } from '../../../config/CoreType';
import { NqCommon } from '../../../sal/NqCommon';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { BaseCmdMgr } from '../BaseCmdMgr';
import { BaseCore } from '../BaseCore';
import type { CoreCanvas } from '../coreRegistry';
import type { CorePath, HeldJump } from '../rebuild/readerPath';
import { ArticleView } from './ArticleView';

/** Tells a chapter as a post on a site: a page that is there at once, and that the reader leaves by its header. */
export class ArticleCore extends BaseCore {
  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, CoreType.ARTICLE_CORE, way);
    this._cmdMgr = new BaseCmdMgr(new ArticleView(canvas, this));
    this.isAutoEndChapterFinish = false;
    this.decodeData(detail);
    this.initBackgroundVo(detail, way);
  }

  override get heldJumps(): HeldJump[] {
    return (this._cmdMgr.viewMgr as ArticleView).end.heldJumps;
  }

  override get scrolled(): number {
    return (this._cmdMgr.viewMgr as ArticleView).body.srcollViewY;
  }

  /** Goes on although the current node has a jump that is only made later. */
  passJump(): void {
    if (this.nextCmd()) this._endRun();
  }

  /** The reader leaves the page: only then its jumps are made. */
  override runLastSwitchEvt(): void {
    (this._cmdMgr.viewMgr as ArticleView).leave();
  }

  /** The page was told in fast-forward: what follows isn't. */
  override leaveStage(): void {
    NqCommon.isQuickSkip = false;
  }

  /** Everything is on the page. */
  protected override _endRun(): void {
    super._endRun();
    const view = this._cmdMgr.viewMgr as ArticleView;
    view.body.stayAt();
    if (NqCommon.recordMode) view.followRecorder();
  }

  /** The page stands there as a whole after a load, up to its last node. */
  standAtEnd(sid: string): void {
    this.standOn(sid);
    this._stop = true;
  }
}
