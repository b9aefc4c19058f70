import { isForOneFile, notAPart } from '../check/notAPart';
import type { ByteWriter } from './ByteWriter';
import type { GameEvent } from './event';
import { says } from './lines';

/** What a story is told with. A text is a line that nobody speaks. */
export type GamePart = string | GameEvent | readonly GamePart[];

const isPart = (part: unknown): boolean =>
  typeof part === 'string' || Array.isArray(part) || isForOneFile(part);

/** The events in the order in which they are told. */
export function toEvents(part: GamePart, indent = 0): GameEvent[] {
  if (!isPart(part)) throw new Error(notAPart(part));
  if (typeof part === 'string') return [{ ...says('', part), indent }];
  if ('code' in part) return [{ ...part, indent: part.indent + indent }];
  return part.flatMap(each => toEvents(each, indent));
}

/** What stands within a block. */
export const within = (part: GamePart, depth = 1): GamePart => toEvents(part, depth);

/** Events behind their number, each behind its length. */
export const writeEvents = (writer: ByteWriter, part: GamePart): ByteWriter =>
  writer.records(toEvents(part), (record, { code, indent, argv }) =>
    record.int(code, indent).list(argv, (each, text) => each.text(text)),
  );
