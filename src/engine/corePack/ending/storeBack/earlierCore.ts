import { GloablData } from '../../../decodeChapterData/GloablData';
import { NqCommon } from '../../../sal/NqCommon';
import type { BaseCore } from '../../core/BaseCore';
import type { CoreCanvas, CoreClass } from '../../core/coreRegistry';
import type { CorePath } from '../../core/rebuild/readerPath';
import { createCore, getCurrentCore } from '../../coreLifecycle';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { BaseDataStore, type StoreForm } from '../../data/BaseDataStore';
import { UIData } from '../../file/UIData';

/** A core for the story as it was earlier, with the values of that time. It neither runs nor saves. */
export function createEarlierCore(
  canvas: CoreCanvas,
  coreClass: CoreClass,
  detail: ChapterDetail,
  way: CorePath,
  values?: StoreForm,
): BaseCore {
  NqCommon.readingFile = true;
  let core: BaseCore;
  try {
    core = createCore(canvas, coreClass, detail, way);
  } finally {
    NqCommon.readingFile = false;
  }
  core.isSendAutoSave = false;
  core.buttonDataStore = new BaseDataStore();
  if (values) core.buttonDataStore.restore(values);
  // The story may have begun in the middle of the chapter.
  const { oldStartId } = GloablData.instance;
  if (oldStartId && core.getCmd(oldStartId)) core.decodeCoreData?.reStart(oldStartId);
  return core;
}

/** The looks of a mode are those of the chapter that was made last: the story has its own again. */
export function giveLooksBack(): void {
  const story = getCurrentCore();
  if (story) UIData.startChapter(story.chapterId);
}
