import { StoryCode } from '../../codec/StoryCode';
import type { OByteReader } from './OByteReader';

/** Their texts keep every backslash: it begins a code. */
const WITH_CODES: readonly number[] = [StoryCode.LINE, StoryCode.NOTE, StoryCode.SET_STRING];

/** A command of a story as its author wrote it. */
export interface StoryEvent {
  /** Names the command. */
  readonly Code: number;
  /** Depth in the tree of blocks. */
  readonly Indent: number;
  readonly Argv: string[];
}

export class DEvent implements StoryEvent {
  readonly Code: number;
  readonly Indent: number;
  readonly Argv: string[];

  constructor(reader: OByteReader) {
    this.Code = reader.readInt32();
    this.Indent = reader.readInt32();
    const texts = reader.readList(each => each.readString());
    this.Argv = WITH_CODES.includes(this.Code) ? texts : texts.map(text => text.replace('\\', '/'));
  }
}

/** An event made while the story runs. */
export class DEvent1 implements StoryEvent {
  constructor(
    readonly Code: number,
    readonly Indent: number,
    readonly Argv: string[],
  ) {}
}

export class DStory {
  readonly Name: string;
  readonly ID: number;
  readonly events: DEvent[];

  constructor(reader: OByteReader) {
    this.Name = reader.readString();
    this.ID = reader.readInt32();
    this.events = readEvents(reader);
  }
}

/** A counted list of events, each behind its length. */
export function readEvents(reader: OByteReader): DEvent[] {
  return reader.readList(each => {
    each.readInt32(); // length
    return new DEvent(each);
  });
}
