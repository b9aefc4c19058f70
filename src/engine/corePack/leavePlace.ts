import { upper } from '../upper';
import { type Confirm, CoreObserver } from './CoreObserver';
import { ChapterTypeEnum } from './file/ChapterTypeEnum';
import { ParseGameView } from './ParseGameView';
import { StoryChange } from './StoryChange';

/** Whether there is something to lose: behind an ending isn't, while a chapter that only stops may go on one day. */
export function hasPlace(): boolean {
  const core = upper.coreMgrFun.getCurrentCore();
  return Boolean(core) && !(core!._finish && core!.chapterType === ChapterTypeEnum.ENDING);
}

/** Asks whoever is about to begin the work again. */
export function askToLeave(begin: () => void, stay?: () => void): Confirm {
  const warning = '现在读到的位置不会保留。\n想留住它，请先存档。';
  return CoreObserver.instance.confirm('从头开始？', warning, '从头开始', '取消', begin, stay);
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
