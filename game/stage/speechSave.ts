import { StoryCode } from '../../codec/StoryCode';
import type { StoryEvent } from '../data/DStory';
import type { IMain } from '../interpreter/IMain';
import { rt } from '../runtime/globals';
import type { DCanvas, SavedSpeech } from '../saves/FrameInfo';
import type { CMain } from './CMain';
import { boxOfLine } from './messageLine';
import type { Speech } from './Speech';

/** What the running story tells and asks with: of what controls say meanwhile a save knows nothing. */
export const speechOfStory = ({ conversation }: CMain): Speech =>
  conversation.speechesOf(rt.tv.storyList.storyList).at(-1)!;

/** The message box of the line that a story is at, which a load tells anew; -1 for none. */
export function boxTelling(story: IMain | undefined): number {
  const event: StoryEvent | null = story?.getCurEvent() ?? null;
  return event?.Code === StoryCode.LINE ? boxOfLine(event.Argv) : -1;
}

/** A choice is asked under the line before it. What a story is just telling it tells again. */
export function saveMessages({ conversation }: CMain, saved: DCanvas): void {
  const { storyList } = rt.tv.storyList;
  const speeches = conversation.speechesOf(storyList);
  const records = speeches.map((speech, at): SavedSpeech => {
    const until = speeches[at + 1] ? storyList.indexOf(speeches[at + 1].speaker as IMain) : storyList.length;
    const told = boxTelling(storyList[until - 1]);
    const boxes = speech.message.map((box, index) => box.saveData(index === told));
    return { inUse: speech.msgIndex, boxes, until };
  });
  const { until: _, ...present } = records.pop()!;
  saved.Messages = records.length ? { ...present, waiting: records } : present;
}

export function loadMessages(stage: CMain, { Messages }: DCanvas): void {
  const { waiting = [], ...present } = Messages ?? {};
  for (const speech of waiting) {
    loadSpeech(stage, speech);
    rt.tv.storyList.breakIn(speech.until);
  }
  loadSpeech(stage, present);
}

function loadSpeech(stage: CMain, { inUse = 0, boxes = [] }: Partial<SavedSpeech>): void {
  for (const [at, box] of stage.message.entries()) {
    stage.msgIndex = at;
    if (boxes[at]) box.loadData(boxes[at]);
  }
  stage.msgIndex = stage.message[Number(inUse)] ? Number(inUse) : 0;
}
