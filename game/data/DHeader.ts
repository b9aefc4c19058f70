import type { OByteReader } from './OByteReader';

/** The head of a story file: its version, which decides what the file holds, the size of the game and its names. */
export class DHeader {
  /** 100 to 106. */
  readonly ver: number;
  /** Pixels. */
  readonly GWidth: number;
  readonly GHeight: number;
  readonly MaxPicWidth: number;
  readonly MaxPicHeight: number;
  readonly guid: string;
  readonly title: string;
  /** Version of the work. */
  readonly pver: number;

  constructor(reader: OByteReader) {
    this.ver = reader.readInt32();
    this.GWidth = reader.readInt32();
    this.GHeight = reader.readInt32();
    this.MaxPicWidth = reader.readInt32();
    this.MaxPicHeight = reader.readInt32();
    this.guid = reader.readString();
    this.title = reader.readString();
    this.pver = reader.readInt32();
    reader.readInt32(); // checksum
    reader.readInt32(); // length
  }
}
