import { noteLine } from '../authorsLine';
import { needText } from '../needText';
import type { ByteWriter } from './ByteWriter';
import { type GamePart, toEvents, writeEvents } from './script';
import type { Typesetter } from './Typesetter';

/** A part of a game that others can lead to, in the order in which it's told. */
export class Story {
  private readonly _parts: GamePart[] = [];

  constructor(
    /** Readers' saves know it by this number. */
    public id: number,
    readonly name: string,
  ) {
    needText(name);
    noteLine(this);
  }

  /** Stories can name each other in jumps, so they are made first and told afterwards. */
  tells(...parts: GamePart[]): this {
    this._parts.push(...parts);
    return this;
  }

  get events() {
    return toEvents(this._parts);
  }

  write(writer: ByteWriter, { set }: Typesetter): void {
    writeEvents(writer.text(this.name).int(this.id), set(this.events));
  }
}
