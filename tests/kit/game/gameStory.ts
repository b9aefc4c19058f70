import type { StoryEvent } from '../../../game/data/DStory';
import { IMain } from '../../../game/interpreter/IMain';
import { IStoryList } from '../../../game/interpreter/IStoryList';
import { registerCommands } from '../../../game/interpreter/registerCommands';
import { rt } from '../../../game/runtime/globals';
import { type GamePart, toEvents } from '../../../works/writer/game/script';

/** The events of a story as its writer tells them. */
export function eventsOf(...parts: GamePart[]): StoryEvent[] {
  return toEvents(parts).map(({ code, indent, argv }) => ({ Code: code, Indent: indent, Argv: [...argv] }));
}

/** Begins a story as the only one of the stack; `rt.tv.storyList.update()` is a frame of it. */
export function play(...parts: GamePart[]): IMain {
  registerCommands();
  rt.tv.inter = new IMain();
  rt.tv.storyList = new IStoryList();
  rt.tv.storyList.addStory(rt.tv.inter);
  rt.tv.inter.loadEvent(eventsOf(...parts));
  return rt.tv.inter;
}
