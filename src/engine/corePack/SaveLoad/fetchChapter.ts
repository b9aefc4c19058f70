import { AssertCode } from '../../assert/AssertCode';
import { upper } from '../../upper';
import type { ChapterDetail } from '../createScript/chapterScript';
import { askWithoutChapter, START_OVER } from '../leavePlace';
import type { StoryChange } from '../StoryChange';

/** Whether a chapter isn't part of the work (any more). */
export const isUnknownChapter = (reason: unknown): boolean =>
  reason === AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL;

/**
 * The script of a saved chapter. One that doesn't arrive says nothing against the save: the reader is asked whether to try
 * again or to do without the save, until it has come. Fails only then, and for a chapter that the work lacks.
 */
export function fetchChapter(
  chapterId: string,
  change: StoryChange,
  wayOut = START_OVER,
): Promise<ChapterDetail> {
  const get = () => change.wait(upper.loadWorkFile!.getChapterData!(chapterId));
  return new Promise((found, lost) => {
    const fetch = (): void => {
      get().then(found, reason => {
        const other = { title: wayOut, go: () => lost(reason) };
        // Nothing else knows the place any more once the work has begun again.
        if (isUnknownChapter(reason)) lost(reason);
        else askWithoutChapter(reason, fetch, get, other, wayOut === START_OVER);
      });
    };
    fetch();
  });
}
