import { NqCommon } from '../../sal/NqCommon';
import { upper } from '../../upper';
import type { ChapterDetail, CommandRecord } from '../createScript/chapterScript';
import { ChapterTypeEnum } from '../file/ChapterTypeEnum';
import type { BaseCore } from './BaseCore';
import type { ChangeBg } from './cmdEvent/ChangeBg';
import type { ChildPlot, CorePath, PathTracker } from './coreServices';

const WITHOUT_FADE = -1;

/** The entry by which a child chapter was entered last; none when the path doesn't lead into that chapter. */
export function childPlotOf(way: CorePath | null | undefined, chapterId: string): ChildPlot | undefined {
  const plot = way?.at(-1)?.childPlot?.at(-1);
  return plot && String(plot.chapterId) === String(chapterId) ? plot : undefined;
}

/** Gives a new core the tracker that follows the reader through its chapter. */
export function followPath(core: BaseCore, detail: ChapterDetail, way?: CorePath | null): void {
  if (!upper.gloablData) return;
  const plot = core.chapterType === ChapterTypeEnum.CHILD ? childPlotOf(way, core.chapterId) : undefined;
  if (!plot || !followFromParent(core, way!, plot)) followChapter(core, detail, way);
}

function followChapter(core: BaseCore, detail: ChapterDetail, way?: CorePath | null): void {
  const store = upper.gloablData!;
  for (const { isIndependent, chapterId } of way?.at(-1)?.childPlot ?? []) {
    const linked = isIndependent ? store.getChapterDetialByChapterId(chapterId) : null;
    if (linked) core.decodeData(linked);
  }
  core.decodeCoreData = store.createAnalySisActuator(detail, core.coreId);
  core.decodeCoreData?.start(upper.coreMgr?.startCmdSid);
}

/**
 * A child chapter in a core of its own begins with the screen that its parent left, and goes back to it later. False
 * when the parent's script isn't at hand.
 */
function followFromParent(core: BaseCore, way: CorePath, plot: ChildPlot): boolean {
  const store = upper.gloablData!;
  const parentId = way.at(-1)!.chapterId;
  const detail = store.getChapterDetialByChapterId(parentId);
  const parent = detail && store.getAnalySisActuatorById(parentId, core.coreId);
  if (!parent) return false;
  parent.restoreWay(way);
  startParent(parent, parentId);
  parent.restoreByWay();
  core.decodeCoreData = parent.getChildDecodeViewBase(plot.parentCurSid);
  core.decodeData(detail);
  const screen = core.decodeCoreData?.restore(core.firstId);
  if (screen?.bg) runRecorded(core, screen.bg, WITHOUT_FADE);
  if (screen?.fg) runRecorded(core, screen.fg);
  return true;
}

/** The story may have begun in the middle of the parent. */
function startParent(parent: PathTracker, parentId: string): void {
  const loader = upper.loadWorkFile;
  const startSid = loader?.getClientModuleStartSid?.();
  const isFirst = parentId === loader?.getClientModuleFirstChapterId?.();
  if (startSid && isFirst && NqCommon.readingFile) parent.reStart(startSid);
  else parent.start();
}

function runRecorded(core: BaseCore, record: CommandRecord, fadeIn?: number): void {
  const command = core.scriptMaker.makeEvent(record, core, record.sid!);
  if (fadeIn !== undefined) (command as ChangeBg).animationFadeIn = fadeIn;
  core.runEvent(command);
}
