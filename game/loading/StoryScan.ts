import { StoryCode } from '../../codec/StoryCode';
import type { DStory } from '../data/DStory';
import { rt } from '../runtime/globals';
import { effectOf, ofEvent, ofStrings, type Pictures, stringNamedBy } from './pictures';

/** So many pictures are fetched at a time. */
const PORTION = 50;
const BEFORE_FIRST = -1;

/** A stretch of the story, with what is fetched before the reader gets there. */
interface Stretch {
  pictures: Pictures;
  /** Work paths of sounds, in the story's order. */
  effects: string[];
}

/** Reads ahead in the running story, for what it will show and let be heard. */
export class StoryScan {
  /** The story that is followed, and the first event that hasn't been read ahead. */
  story: number;
  place = BEFORE_FIRST;

  constructor() {
    this.story = rt.tv.data.System.StartStoryId;
  }

  /** Whether the reader has come to where the last scan ended; asks a command whether it's done. */
  isDue(): boolean {
    const { storyID, pos, event } = rt.tv.storyList.currentStory.getPreLoadInfo();
    if (storyID === this.story && (pos < this.place || (event && !event.finish()))) return false;
    this.story = storyID;
    this.place = pos;
    return true;
  }

  /** Up to the next called story, which is read when it runs, or until enough pictures have come together. */
  read({ events }: Pick<DStory, 'events'>): Stretch {
    const pictures = new Set<string>();
    const effects = new Set<string>();
    const strings = new Set<string>();
    const start = Math.max(0, this.place);
    let at = start;
    while (at < events.length) {
      const event = events[at++];
      effects.add(effectOf(event));
      const string = stringNamedBy(event);
      if (string !== undefined) strings.add(string);
      else for (const picture of ofEvent(event)) pictures.add(picture);
      if (event.Code === StoryCode.CALL_STORY) break;
      if (pictures.size < PORTION) continue;
      // The event is read again with the next portion, unless it's more than a portion by itself.
      if (at - start > 1) at--;
      break;
    }
    this.place = at;
    effects.delete('');
    return { pictures: [...pictures, ...ofStrings(strings, events)], effects: [...effects] };
  }
}
