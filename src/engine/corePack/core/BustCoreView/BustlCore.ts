/*
 * Prepares a chapter for the bust screen: the view and command managers come first, then the
 * decoded nodes, the two switches in bustMoves, and last what initBackgroundVo sets up.
 */
import { CoreType } from '../../../config/CoreType';
import type { ChapterDetail } from '../../createScript/chapterScript';
import type { ChapterInfoDetail } from '../../file/ChapterInfoDetail';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { BaseCmdMgr } from '../BaseCmdMgr';
import { BaseCore } from '../BaseCore';
import type { CoreCanvas } from '../coreRegistry';
import type { CorePath } from '../rebuild/readerPath';
import { BustUIMgr } from './BustUIMgr';
import { bustMoves } from './bustMoves';

/** Tells a chapter as a dialogue of busts, one speaker at a time. */
export class BustlCore extends BaseCore {
  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, CoreType.BUSTCORE, way);
    this._cmdMgr = new BaseCmdMgr(new BustUIMgr(canvas, this));
    this.decodeData(detail);
    this.initShowBgMove(ChapterInfoList.instance.getChapterInfo(this.chapterId));
    this.initBackgroundVo(detail, way);
  }

  /** Whether the background pans, and whether speakers slide. */
  initShowBgMove(chapter?: ChapterInfoDetail | null): void {
    // Only null and undefined fall back to true, so a chapter without info has both movements,
    // while a false that it gives is kept.
    bustMoves.background = chapter?.show_bg_move ?? true;
    bustMoves.roles = chapter?.show_animation ?? true;
  }
}
