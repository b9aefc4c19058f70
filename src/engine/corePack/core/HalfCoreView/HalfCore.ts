/*
 * Builds a core of the half-body kind: the base class gets its type and the way in, a command
 * manager around a new view comes next, and only then is the chapter decoded and its background
 * prepared.
 */
import { CoreType } from '../../../config/CoreType';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { BaseCmdMgr } from '../BaseCmdMgr';
import { BaseCore } from '../BaseCore';
import type { CoreCanvas } from '../coreRegistry';
import type { CorePath } from '../rebuild/readerPath';
import { HalfCoreView } from './HalfCoreView';

/** Tells a chapter as a scene: half-length figures before a background. */
export class HalfCore extends BaseCore {
  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, CoreType.HALFCORE, way);
    this._cmdMgr = new BaseCmdMgr(new HalfCoreView(canvas, this));
    this.decodeData(detail);
    this.initBackgroundVo(detail, way);
  }
}
