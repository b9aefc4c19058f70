import { AssertCode } from '../../assert/AssertCode';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { NetworkMgr } from '../../utils/NetworkMgr';
import type { Confirm } from '../CoreObserver';
import type { ChapterDetail } from '../createScript/chapterScript';
import { askAfterFailure } from '../file/loadFailure';
import type { StoryChange } from '../StoryChange';

const REPEATS = 5;
/** In milliseconds. */
const PAUSE = 2000;
/** What the network indicator knows this download by. */
const SLOW_KEY = 'savedChapter';

/** What the reader is offered beside another try. */
export const START_OVER = '从头开始';

/** Whether a chapter isn't part of the work (any more). */
export const isUnknownChapter = (reason: unknown): boolean =>
  reason === AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL;

/**
 * The script of a saved chapter. One that doesn't arrive says nothing against the save: it's asked for a few times more,
 * while the reader is asked whether to try again or to do without the save. Fails only then, and for a chapter that the
 * work lacks.
 */
export function fetchChapter(
  chapterId: string,
  change?: StoryChange,
  wayOut = START_OVER,
): Promise<ChapterDetail> {
  return new Promise((found, lost) => {
    let question: Confirm | undefined;
    let repeats = 0;
    let isOver = false;
    const end = (): void => {
      isOver = true;
      if (question) question.show = false;
      NetworkMgr.instance.sendSlowNetWork(SLOW_KEY, 0);
    };
    const giveUp = (reason: unknown): void => {
      end();
      lost(reason);
    };
    const ask = (reason: unknown): Confirm => {
      const again = () => {
        question = undefined;
        fetch();
      };
      const other = { title: wayOut, go: () => giveUp(reason) };
      return askAfterFailure('章节加载失败,', reason, again, other);
    };
    const fetch = (): void => {
      if (isOver) return;
      upper.loadWorkFile!.getChapterData!(chapterId).then(
        detail => {
          end();
          found(detail);
        },
        reason => {
          if (isOver) return;
          if (isUnknownChapter(reason)) return giveUp(reason);
          NetworkMgr.instance.sendSlowNetWork(SLOW_KEY, 1);
          question ??= ask(reason);
          if (repeats++ < REPEATS) SALInterface.SAL_setTimeout(fetch, PAUSE);
        },
      );
    };
    change?.whenGivenUp(end);
    fetch();
  });
}
