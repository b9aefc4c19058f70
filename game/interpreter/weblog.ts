import { StoryCode, TEXT_CHOICES } from '../../codec/StoryCode';
import { rt } from '../runtime/globals';
import type { IMain } from './IMain';

/** What every report of a reader's way ends with. */
function common() {
  return { status: 3, ref: 'h5', token: '', uid: 0 };
}

/** Reports an option that was taken, or that time took for the reader. */
export function submitWeblog(code: number, story: IMain, picked: number, text: string): void {
  const before = story.story
    .slice(0, Math.max(0, story.pos))
    .findLast(event => event.Code === StoryCode.LINE);
  rt.serverAjax.submitWebLog({
    op: 51,
    cindex: picked,
    eindex: ((story.storyId & 0xffff) << 16) | (story.pos & 0xffff),
    ecode: code,
    ctext: text,
    storyname: story.storyName,
    storyid: story.storyId,
    guid: rt.guid,
    version: rt.ver,
    username: '',
    gname: rt.tv.data.projectName,
    ...common(),
    neartext: `剧情段: [${story.storyName}]${before?.Argv[2] ?? ''}`,
  });
}

/** Reports that the reader goes from one story to another. */
export function reportStoryJump(from: IMain, id: number): void {
  rt.serverAjax.submitWebLog({
    op: 4,
    gindex: rt.gIndex,
    guid: rt.guid,
    version: rt.ver,
    storyid: id,
    username: '',
    gname: rt.tv.data.projectName,
    storyname: from.storyName,
    ...common(),
  });
}

/** Where the choice stands in whose option the story is; -1 outside of one. */
export function getOriginalChoicePos({ story, pos }: IMain): number {
  const option = story
    .slice(0, Math.max(0, pos))
    .findLastIndex(({ Code }) => Code === StoryCode.TEXT_OPTION || Code === StoryCode.BUTTON_OPTION);
  if (option < 0) return -1;
  const { Code, Indent } = story[option];
  const choices = Code === StoryCode.TEXT_OPTION ? TEXT_CHOICES : [StoryCode.BUTTON_CHOICE];
  return story
    .slice(0, option)
    .findLastIndex(event => choices.includes(event.Code) && event.Indent === Indent - 1);
}
