import { AssertCode } from '../../assert/AssertCode';
import { SALInterface } from '../../sal/SALInterface';
import { upper } from '../../upper';
import { NetworkMgr } from '../../utils/NetworkMgr';
import type { ChapterDetail } from '../createScript/chapterScript';

const REPEATS = 5;
/** In milliseconds. */
const PAUSE = 2000;
/** What the network indicator knows this download by. */
const SLOW_KEY = 'savedChapter';

/**
 * The script of a saved chapter. One that doesn't arrive says nothing against the save, and is asked for again; only a
 * chapter that the work lacks fails at once.
 */
export async function fetchChapter(chapterId: string): Promise<ChapterDetail> {
  let reason: unknown;
  try {
    for (let repeat = 0; repeat <= REPEATS; repeat++) {
      if (repeat > 0) await waitForNetwork();
      try {
        const detail = await upper.loadWorkFile?.getChapterData?.(chapterId);
        if (detail) return detail;
      } catch (error) {
        if (error === AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL) throw error;
        reason = error;
      }
    }
  } finally {
    NetworkMgr.instance.sendSlowNetWork(SLOW_KEY, 0);
  }
  throw reason;
}

function waitForNetwork(): Promise<void> {
  NetworkMgr.instance.sendSlowNetWork(SLOW_KEY, 1);
  return new Promise(resolve => SALInterface.SAL_setTimeout(resolve, PAUSE));
}
