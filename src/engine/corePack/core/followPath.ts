import { NqCommon } from '../../sal/NqCommon';
import { upper } from '../../upper';
import type { ChapterDetail, CommandRecord } from '../createScript/chapterScript';
import type { BaseCore } from './BaseCore';
import { childTracker } from './childChapter/childTracker';
import type { ChangeBg } from './cmdEvent/ChangeBg';
import type { ChildPlot, CorePath } from './coreServices';

/** The type of chapters that return to the chapter from which they were entered. */
export const CHILD_CHAPTER = 3;

const WITHOUT_FADE = -1;

/** The entry by which a child chapter was entered last; none when the path doesn't lead into that chapter. */
export function childPlotOf(way: CorePath | null | undefined, chapterId: string): ChildPlot | undefined {
  const plot = way?.at(-1)?.childPlot?.at(-1);
  return plot && String(plot.chapterId) === String(chapterId) ? plot : undefined;
}

/** Gives a new core the tracker that follows the reader through its chapter. */
export function followPath(core: BaseCore, detail: ChapterDetail, way?: CorePath | null): void {
  if (!upper.gloablData) return;
  const plot = core.chapterType === CHILD_CHAPTER ? childPlotOf(way, core.chapterId) : undefined;
  const parent = plot && upper.gloablData.getChapterDetialByChapterId(way!.at(-1)!.chapterId);
  if (plot && parent) followFromParent(core, parent, way!, plot);
  else followChapter(core, detail, way);
}

function followChapter(core: BaseCore, detail: ChapterDetail, way?: CorePath | null): void {
  const store = upper.gloablData!;
  for (const { isIndependent, chapterId } of way?.at(-1)?.childPlot ?? []) {
    const linked = isIndependent ? store.getChapterDetialByChapterId(chapterId) : null;
    if (linked) core.decodeData(linked);
  }
  core.decodeCoreData = store.createAnalySisActuator(detail, core.coreId);
  core.decodeCoreData.start(upper.coreMgr?.startCmdSid);
}

/** A child chapter in a core of its own begins with the screen that its parent left, and goes back to it later. */
function followFromParent(core: BaseCore, parentDetail: ChapterDetail, way: CorePath, plot: ChildPlot): void {
  const parentId = way.at(-1)!.chapterId;
  const parent = upper.gloablData!.getAnalySisActuatorById(parentId, core.coreId);
  parent.restoreWay(way);
  const loader = upper.loadWorkFile;
  const startSid = loader?.getClientModuleStartSid?.();
  const isFirst = parentId === loader?.getClientModuleFirstChapterId?.();
  if (startSid && isFirst && NqCommon.readingFile) parent.reStart(startSid);
  else parent.start();
  parent.restoreByWay();
  core.decodeCoreData = childTracker(parent, plot);
  const screen = core.decodeCoreData?.restore(core.firstId);
  core.decodeData(parentDetail);
  if (screen?.bg) runRecorded(core, screen.bg, WITHOUT_FADE);
  if (screen?.fg) runRecorded(core, screen.fg);
}

function runRecorded(core: BaseCore, record: CommandRecord, fadeIn?: number): void {
  const command = core.scriptMaker.makeEvent(record, core, record.sid!);
  if (fadeIn !== undefined) (command as ChangeBg).animationFadeIn = fadeIn;
  core.runEvent(command);
}
