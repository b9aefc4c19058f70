import { TOLD_ON_STAGE } from '../../codec/StoryCode';
import type { StoryEvent } from '../data/DStory';
import { host } from '../runtime/host';
import type { Command } from './Command';
import { IEventMaker } from './IEventMaker';
import type { IMain } from './IMain';

export class IEventList {
  /** A new command for an event, or nothing for a code that this player doesn't know. */
  static MakerEvent(event: StoryEvent | null, story: IMain): Command | null {
    if (event && story.isCui && TOLD_ON_STAGE.includes(event.Code)) {
      host.SAL_log(`a custom screen covers what its events tell and ask: ${event.Argv}`);
      return null;
    }
    const CommandOfCode = event && IEventMaker.get(event.Code);
    return CommandOfCode ? new CommandOfCode(event, story) : null;
  }
}
