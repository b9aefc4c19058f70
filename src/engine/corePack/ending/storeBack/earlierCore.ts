import type { ADecodeViewBase } from '../../../decodeChapterData/exeCmdCore/ADecodeViewBase';
import { GloablData } from '../../../decodeChapterData/GloablData';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { NqCommon } from '../../../sal/NqCommon';
import type { BaseCore } from '../../core/BaseCore';
import type { CoreCanvas, CoreClass } from '../../core/coreRegistry';
import { trackFromParent } from '../../core/followPath';
import type { CorePath } from '../../core/readerPath';
import { createCore, getCurrentCore } from '../../coreLifecycle';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { BaseDataStore, type StoreForm } from '../../data/BaseDataStore';
import { UIData } from '../../file/UIData';

/** What a tracker is told that no core owns. */
const NO_CORE = { coreId: -1 };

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

/** Follows a path through one of its chapters without a core; null where that can't be decoded. */
export function trackEarlier(detail: ChapterDetail, way: CorePath): ADecodeViewBase | null {
  const place = PathPlace.of(way, detail.chapter_id);
  if (place?.parent) return trackFromParent(NO_CORE, place, way) || null;
  const store = GloablData.instance;
  const tracker = store.createAnalySisActuator(detail, NO_CORE.coreId);
  tracker?.restoreWay(way);
  tracker?.start();
  if (store.oldStartId && tracker?.links.getValue(store.oldStartId)) tracker.reStart(store.oldStartId);
  return tracker;
}

/** The looks of a mode are those of the chapter that was made last: the story has its own again. */
export function giveLooksBack(): void {
  const story = getCurrentCore();
  if (story) UIData.startChapter(story.chapterId);
}
