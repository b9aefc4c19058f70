import { StoryCode } from '../../codec/StoryCode';
import { DEvent1, type StoryEvent } from '../data/DStory';
import { int } from '../runtime/int';

/** How notes begin that hold an event. */
export const HOLDS_EVENT = '@i~';

/** The event that a note holds, "@i~code|number of arguments|arguments"; nothing for other events and broken notes. */
export function heldBy({ Code: outer, Indent, Argv: [text = ''] }: StoryEvent): StoryEvent | undefined {
  if (outer !== StoryCode.NOTE || !text.includes(HOLDS_EVENT)) return undefined;
  const [code, count, ...Argv] = text.slice(HOLDS_EVENT.length).split('|');
  const Code = int(code);
  return int(count) === Argv.length && Code !== StoryCode.NOTE ? new DEvent1(Code, Indent, Argv) : undefined;
}
