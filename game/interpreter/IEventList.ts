import type { StoryEvent } from '../data/DStory';
import type { Command } from './Command';
import { IEventMaker } from './IEventMaker';
import type { IMain } from './IMain';

export class IEventList {
  /** A new command for an event, or nothing for a code that this player doesn't know. */
  static MakerEvent(event: StoryEvent | null, story: IMain): Command | null {
    const CommandOfCode = event && IEventMaker.get(event.Code);
    return CommandOfCode ? new CommandOfCode(event, story) : null;
  }
}
