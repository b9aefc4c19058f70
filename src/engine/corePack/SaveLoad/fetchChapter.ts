import { AssertCode } from '../../assert/AssertCode';
import { upper } from '../../upper';
import type { ChapterDetail } from '../createScript/chapterScript';
import { askAfterFailure } from '../file/loadFailure';

/** Whether a chapter isn't part of the work (any more). */
export const isUnknownChapter = (reason: unknown): boolean =>
  reason === AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL;

/**
 * The script of a saved chapter. One that doesn't arrive says nothing against the save: the reader is asked whether to
 * try again. Fails for a chapter that the work lacks, and when the reader would rather start over.
 */
export async function fetchChapter(chapterId: string): Promise<ChapterDetail> {
  try {
    return await upper.loadWorkFile!.getChapterData!(chapterId);
  } catch (reason) {
    if (isUnknownChapter(reason)) throw reason;
    await new Promise<void>((again, giveUp) => {
      askAfterFailure('章节加载失败,', reason, again, { title: '从头开始', go: () => giveUp(reason) });
    });
    return fetchChapter(chapterId);
  }
}
