import { AssertCode } from '../../assert/AssertCode';
import { upper } from '../../upper';
import type { ChapterDetail } from '../createScript/chapterScript';
import { askAfterFailure } from '../file/loadFailure';
import { askOverStory } from '../leavePlace';

/** What the reader is offered beside another try. */
export const START_OVER = '从头开始';

/** Whether a chapter isn't part of the work (any more). */
export const isUnknownChapter = (reason: unknown): boolean =>
  reason === AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL;

/**
 * The script of a saved chapter. One that doesn't arrive says nothing against the save: the reader is asked whether to try
 * again or to do without the save, until it has come. Fails only then, and for a chapter that the work lacks.
 */
export function fetchChapter(chapterId: string, wayOut = START_OVER): Promise<ChapterDetail> {
  const get = () => upper.loadWorkFile!.getChapterData!(chapterId);
  return new Promise((found, lost) => {
    const ask = (reason: unknown): void => {
      const doWithout = () => lost(reason);
      // Nothing else knows the place any more once the work has begun again.
      const go = wayOut === START_OVER ? () => askOverStory(doWithout, () => ask(reason)) : doWithout;
      askAfterFailure('章节加载失败,', reason, fetch, { title: wayOut, go }, get);
    };
    const fetch = (): void => {
      get().then(found, reason => {
        if (isUnknownChapter(reason)) lost(reason);
        else ask(reason);
      });
    };
    fetch();
  });
}
