import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { ADecodeViewBase } from '../../../decodeChapterData/exeCmdCore/ADecodeViewBase';
import { sceneryCommands } from '../../../decodeChapterData/exeCmdCore/Scenery';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { ChapterTypeEnum } from '../../file/ChapterTypeEnum';
import type { BaseCore } from '../BaseCore';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import type { CorePath } from './readerPath';

const WITHOUT_FADE = -1;

/** Gives a new core the tracker that follows the reader through its chapter. */
export function followPath(core: BaseCore, detail: ChapterDetail, way?: CorePath | null): void {
  const place = core.chapterType === ChapterTypeEnum.CHILD ? PathPlace.of(way, core.chapterId) : null;
  if (!place?.parent || !followFromParent(core, place, way!)) {
    followChapter(core, detail);
  }
  decodeLinked(core, PathPlace.top(way));
}

function followChapter(core: BaseCore, detail: ChapterDetail): void {
  core.decodeCoreData = upper.gloablData.createAnalySisActuator(detail);
  core.decodeCoreData?.start(upper.coreMgr?.startCmdSid);
}

/**
 * A child chapter in a core of its own begins with the scene that its parent left, and goes back to it later. False when
 * the script of a chapter around it isn't at hand.
 */
function followFromParent(core: BaseCore, place: PathPlace, way: CorePath): boolean {
  const tracker = trackFromParent(place, way);
  if (tracker === false) return false;
  core.decodeCoreData = tracker;
  for (const script of scriptsAround(place)) core.decodeData(script!);
  // A save brings the whole screen.
  if (!NqCommon.readingFile) showScene(core);
  return true;
}

/** Follows a path through one of its chapters; null where that can't be decoded. */
export function trackEarlier(detail: ChapterDetail, way: CorePath): ADecodeViewBase | null {
  const place = PathPlace.of(way, detail.chapter_id);
  if (place?.parent) return trackFromParent(place, way) || null;
  const { gloablData: store } = upper;
  const tracker = store.createAnalySisActuator(detail);
  tracker?.restoreWay(way);
  tracker?.start();
  if (store.oldStartId && tracker?.links.getValue(store.oldStartId)) tracker.reStart(store.oldStartId);
  return tracker;
}

/** The tracker of a child chapter, with those of the chapters around it; false when a script of these isn't at hand. */
function trackFromParent(place: PathPlace, way: CorePath): ADecodeViewBase | null | false {
  const { ancestors } = place;
  const { chapterId } = ancestors.at(-1)!;
  const isComplete = scriptsAround(place).every(Boolean);
  let tracker = isComplete ? upper.gloablData.getAnalySisActuatorById(chapterId) : null;
  if (!tracker) return false;
  tracker.restoreWay(way);
  startParent(tracker, chapterId);
  tracker.restoreByWay();
  for (const { plot } of [place, ...ancestors].reverse()) {
    if (plot) tracker = tracker?.getChildDecodeViewBase(plot.parentCurSid) ?? null;
  }
  return tracker;
}

const scriptsAround = ({ ancestors }: PathPlace) =>
  ancestors.map(({ chapterId }) => upper.gloablData.getChapterDetialByChapterId(chapterId));

/** The nodes of linked child chapters may still be on the screen. */
function decodeLinked(core: BaseCore, place: PathPlace | null): void {
  for (const chapterId of place?.linked ?? []) {
    const script = upper.gloablData.getChapterDetialByChapterId(chapterId);
    if (script) core.decodeData(script);
  }
}

function showScene(core: BaseCore): void {
  const screen = core.decodeCoreData?.restore(core.firstId) ?? {};
  // The music plays on.
  for (const record of sceneryCommands(screen, true)) {
    const command = core.scriptMaker.makeEvent(record, core, record.sid!);
    if (record.code === ScriptCode.CHANGE_BG) (command as ChangeBg).animationFadeIn = WITHOUT_FADE;
    core.runEvent(command);
  }
}

/** The story may have begun in the middle of the parent. */
function startParent(parent: ADecodeViewBase, parentId: string): void {
  const loader = upper.loadWorkFile;
  const startSid = loader?.getClientModuleStartSid();
  const isFirst = parentId === loader?.getClientModuleFirstChapterId();
  if (startSid && isFirst && NqCommon.readingFile) parent.reStart(startSid);
  else parent.start();
}
