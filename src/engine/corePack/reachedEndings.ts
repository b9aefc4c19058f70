import { environment } from '../config/environment';
import { SALInterface } from '../sal/SALInterface';
import { Turns } from '../utils/Turns';
import { ProjectMgr } from './data/ProjectMgr';
import { ChapterInfoList } from './file/ChapterInfoList';

/*
 * The endings that the reader has reached on this device. Each work has a list of its own. Before, all works shared
 * one, which hosts know: it's still kept, and a work without a list begins with what it held by then.
 */

const SHARED = 'ending_chapter';
/** The shared list as it was when the first work got one of its own: what came later belongs to single works. */
const SHARED_BEFORE = 'ending_chapter_before';

/** Two endings that are noted at once would each overwrite the other. */
const turns = new Turns();

/** Notes an ending that was reached in this work. */
export function saveEndChapterIdToLocal(chapterId: string, callback?: (() => void) | null): void {
  turns.take(next => {
    const done = () => {
      next();
      callback?.();
    };
    readReached(reached => {
      if (reached.includes(chapterId)) done();
      else share(chapterId, () => write(ownKey(), [...reached, chapterId], done));
    });
  });
}

/** How many endings there are to find in this work. */
export function endingsToFind(): number {
  return environment.work.endings ?? ChapterInfoList.instance.getEndChapter()?.length ?? 0;
}

/** The ids of the endings that were reached in this work, in that order. */
export function getEndChapters(callback: (chapterIds: string[]) => void): void {
  turns.take(next => {
    readReached(reached => {
      next();
      callback(reached);
    });
  });
}

const ownKey = () => ProjectMgr.keyOf(SHARED);

/** Older lists have ids as the files of their works had them, some as numbers. */
function readReached(callback: (chapterIds: string[]) => void): void {
  const done = (chapterIds: unknown[] = []) => callback(chapterIds.map(String));
  read(ownKey(), own => {
    if (own || environment.work.hasNewNumber) done(own);
    else read(SHARED_BEFORE, before => (before ? done(before) : read(SHARED, done)));
  });
}

function share(chapterId: string, done: () => void): void {
  read(SHARED, (all = []) => {
    read(SHARED_BEFORE, before => {
      if (!before) write(SHARED_BEFORE, all);
      if (all.includes(chapterId)) done();
      else write(SHARED, [...all, chapterId], done);
    });
  });
}

function write(key: string, chapterIds: string[], done?: () => void): void {
  SALInterface.SAL_setStorage(key, JSON.stringify(chapterIds), done);
}

/** Nothing where there is no list that can be read. */
function read(key: string, callback: (chapterIds?: string[]) => void): void {
  SALInterface.SAL_getStorage(key, text => callback(listOf(text)));
}

function listOf(text?: string | null): string[] | undefined {
  try {
    const list = JSON.parse(text || 'null');
    return Array.isArray(list) ? list : undefined;
  } catch {
    return undefined;
  }
}
