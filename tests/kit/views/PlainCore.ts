/*
 * Runs a chapter through the engine's base core with a view that only records lines. The
 * constructor hands the same chapter detail to the base class, the decoder and the background
 * setup.
 */
import { BaseCmdMgr } from '../../../src/engine/corePack/core/BaseCmdMgr';
import { BaseCore } from '../../../src/engine/corePack/core/BaseCore';
import type { CoreCanvas } from '../../../src/engine/corePack/core/coreRegistry';
import type { CorePath } from '../../../src/engine/corePack/core/rebuild/readerPath';
import type { ChapterDetail } from '../../../src/engine/corePack/createScript/chapterScript';
import { PlainView } from './PlainView';

/** A core that draws nothing. It serves any mode: `coreRegistry.set(2, PlainCore)`. */
export class PlainCore extends BaseCore {
  readonly view: PlainView;

  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, detail.chapter_expression.s_id, way);
    this.view = new PlainView(this);
    // Built over the view, so the view has to exist first.
    this._cmdMgr = new BaseCmdMgr(this.view);
    this.decodeData(detail);
    this.initBackgroundVo(detail, way);
  }
}
