/*
 * Stands the engine up on a host without a work, takes it down again, and fills the chapter table.
 * Opening registers the cores that closing clears, and both act on singletons that all tests in a
 * process share, so each opened stage needs its closing.
 */
import { bringUp } from '../../../src/engine/bringUp';
import { CoreMgr } from '../../../src/engine/corePack/CoreMgr';
import { CoreMgrFun } from '../../../src/engine/corePack/CoreMgrFun';
import { coreRegistry } from '../../../src/engine/corePack/core/coreRegistry';
import type { ChapterDetail } from '../../../src/engine/corePack/createScript/chapterScript';
import { ChapterInfoList } from '../../../src/engine/corePack/file/ChapterInfoList';
import { NqCommon } from '../../../src/engine/sal/NqCommon';
import { coloredPicture } from '../coloredPicture';
import { openStage, type Stage, type StageOptions } from '../Stage';
import { PlainCore } from './PlainCore';

/** The engine on a running host: its stage stands, and no work is loaded. Chapters play without a view. */
export async function openBareStage({ files, ...options }: StageOptions = {}): Promise<Stage> {
  // A test's files are spread last, so its own black.png replaces this one.
  const stage = await openStage({
    files: { 'black.png': coloredPicture('#000', 10, 10), ...files },
    ...options,
  });
  bringUp();
  // A test that wants a real core for a mode sets it again after opening, as play in halfStage
  // does.
  for (let mode = 1; mode <= 6; mode++) coreRegistry.set(mode, PlainCore);
  CoreMgrFun.main('stage');
  // No work ends the loading.
  if (CoreMgr.instance.loadingView) CoreMgr.instance.loadingView.visible = false;
  return stage;
}

export function closeBareStage(stage: Stage): void {
  // These flags are static and would carry over into the next test.
  NqCommon.isRealView = false;
  NqCommon.isQuickSkip = false;
  NqCommon.isUseFadeScenceAni = true;
  CoreMgr.instance.destroy();
  coreRegistry.clear();
  stage.close();
}

/** Puts chapters into the work's table. */
export function addChapters(...chapters: ChapterDetail[]): void {
  for (const { chapter_id, chapter_type, chapter_expression } of chapters) {
    ChapterInfoList.instance.addChapterDetail({
      chapter_id,
      chapter_name: chapter_id,
      chapter_type,
      chapter_expression,
    });
  }
}
