/*
 * Joins a phone view and a command manager to the chapter handling inherited from the base core.
 */
import { CoreType } from '../../../config/CoreType';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { BaseCmdMgr } from '../BaseCmdMgr';
import { BaseCore } from '../BaseCore';
import type { CoreCanvas } from '../coreRegistry';
import type { CorePath } from '../rebuild/readerPath';
import { PhoneView } from './view/PhoneView';

/** Tells a chapter as a phone call. */
export class PhoneCore extends BaseCore {
  private readonly _view: PhoneView;

  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, CoreType.PHONE_CORE, way);
    this._view = new PhoneView(canvas, this);
    // The manager takes the view, so the view is built first; both exist before the chapter is
    // decoded and its background set up.
    this._cmdMgr = new BaseCmdMgr(this._view);
    this.decodeData(detail);
    this.initBackgroundVo(detail, way);
  }

  override refreshDataByChapterId(chapterId: string): void {
    super.refreshDataByChapterId(chapterId);
    this._view.goOn();
  }
}
