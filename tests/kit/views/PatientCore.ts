import type { CoreCanvas } from '../../../src/engine/corePack/core/coreRegistry';
import type { CorePath } from '../../../src/engine/corePack/core/rebuild/readerPath';
import type { ChapterDetail } from '../../../src/engine/corePack/createScript/chapterScript';
import { PlainCore } from './PlainCore';

/** A core without a view whose every line waits for a tap. */
export class PatientCore extends PlainCore {
  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, way);
    this.view.isPatient = true;
  }
}
