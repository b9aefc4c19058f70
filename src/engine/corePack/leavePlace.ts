import { upper } from '../upper';
import { type Confirm, CoreObserver } from './CoreObserver';
import { ChapterTypeEnum } from './file/ChapterTypeEnum';
import { askAfterFailure, type WayOn } from './file/loadFailure';
import { ParseGameView } from './ParseGameView';
import { StoryChange } from './StoryChange';

/** What begins the work again. */
export const START_OVER = '从头开始';

/** Milliseconds. */
const MESSAGE_TIME = 2000;

/** Tells a reader whose line is gone that its chapter begins again. */
export const tellChapterAnew = () =>
  CoreObserver.instance.toast('书签信息异常,已从本章重新开始。', MESSAGE_TIME);

/** Whether there is something to lose: behind an ending isn't, while a chapter that only stops may go on one day. */
export function hasPlace(): boolean {
  const core = upper.coreMgrFun.getCurrentCore();
  return Boolean(core) && !(core!._finish && core!.chapterType === ChapterTypeEnum.ENDING);
}

/** Asks whoever is about to begin the work again. */
export function askToLeave(begin: () => void, stay?: () => void): Confirm {
  const warning = '现在读到的位置不会保留。\n想留住它，请先存档。';
  return CoreObserver.instance.confirm(`${START_OVER}？`, warning, START_OVER, '取消', begin, stay);
}

/** The same over the story itself, which stands still until the reader has answered, or wants another story. */
export function askOverStory(begin: () => void, stay?: () => void): void {
  const pause = ParseGameView.parseGameView();
  const end = () => {
    question.show = false;
    ParseGameView.resumeGameView(pause);
  };
  const answer = (act?: () => void) => () => {
    end();
    act?.();
  };
  const question = askToLeave(answer(begin), answer(stay));
  StoryChange.untilNext(end);
}

/**
 * Tells the reader that a chapter can't be had. Where the other way on costs him his place he's asked about that, and is
 * back at this question when he'd rather stay.
 */
export function askWithoutChapter(
  error: unknown,
  again: () => void,
  missing: () => Promise<unknown>,
  { title, go }: WayOn,
  losesPlace: boolean,
): void {
  const ask = (): void => {
    const other = { title, go: losesPlace ? () => askOverStory(go, ask) : go };
    askAfterFailure('章节加载失败,', error, again, other, missing);
  };
  ask();
}
