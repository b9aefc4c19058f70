import { StoryCode, TEXT_CHOICES } from '../../codec/StoryCode';
import type { StoryEvent } from '../data/DStory';
import { rt } from '../runtime/globals';
import type { IMain } from './IMain';

/** What every report of a reader's way ends with. */
function common() {
  return { status: 3, ref: 'h5', token: '', uid: 0 };
}

/** Reports an option that was taken, or that time took for the reader. */
export function submitWeblog(code: number, story: IMain, picked: number, text: string): void {
  const line = placeBefore(story.pos, story.story, ({ Code }) => Code === StoryCode.LINE);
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
    neartext: `剧情段: [${story.storyName}]${story.story[line]?.Argv[2] ?? ''}`,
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
  const isOption = ({ Code }: StoryEvent) =>
    Code === StoryCode.TEXT_OPTION || Code === StoryCode.BUTTON_OPTION;
  const option = placeBefore(pos, story, isOption);
  if (option < 0) return -1;
  const { Code, Indent } = story[option];
  const choices = Code === StoryCode.TEXT_OPTION ? TEXT_CHOICES : [StoryCode.BUTTON_CHOICE];
  return placeBefore(option, story, event => choices.includes(event.Code) && event.Indent === Indent - 1);
}

/** The last place before another one whose event fits, or -1. */
function placeBefore(
  end: number,
  story: readonly StoryEvent[],
  fits: (event: StoryEvent) => boolean,
): number {
  let place = Math.min(end, story.length) - 1;
  while (place >= 0 && !fits(story[place])) place--;
  return place;
}
