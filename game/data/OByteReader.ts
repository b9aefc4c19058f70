import { strFromU8 } from 'fflate';

/** Most texts of story files are numbers and names of a few letters, quickest read one by one. */
const SHORT = 24;
/** Stands for what a decoder can't read. */
const UNREADABLE = '\ufffd';

/** Reads the binary files of a work: little-endian numbers, and texts behind their length in bytes. */
export class OByteReader {
  /** The byte that is read next; may be set to jump. */
  cursor = 0;
  private readonly _bytes: Uint8Array;

  constructor(bytes: ArrayBuffer | Uint8Array) {
    this._bytes = new Uint8Array(bytes).slice();
  }

  get length(): number {
    return this._bytes.length;
  }

  /** A read has gone past the end: what it gave is incomplete. */
  get isCutOff(): boolean {
    return this.cursor > this._bytes.length;
  }

  /** What is left of the bytes asked for; the cursor moves on by all of them. */
  read(length: number): Uint8Array {
    const start = this.cursor;
    this.cursor += Math.max(0, length);
    return this._bytes.slice(start, this.cursor);
  }

  readInt32(): number {
    const { cursor: at, _bytes: bytes } = this;
    this.cursor += 4;
    // What lies past the end is 0 here.
    return bytes[at] | (bytes[at + 1] << 8) | (bytes[at + 2] << 16) | (bytes[at + 3] << 24);
  }

  readString(): string {
    return this.readCString(this.readInt32());
  }

  readCString(length: number): string {
    const start = this.cursor;
    this.cursor += Math.max(0, length);
    return this.decodeUTF8(this._bytes, start, Math.min(this.cursor, this._bytes.length));
  }

  /** One UTF-16 code unit. */
  readUString(): string {
    const [low = 0, high = 0] = this.read(2);
    return String.fromCharCode(low | (high << 8));
  }

  /** As many records as a count says, but none past the end of the data. */
  readList<T>(readOne: (reader: OByteReader) => T): T[] {
    const list: T[] = [];
    let left = this.readInt32();
    for (; left > 0 && this.cursor < this._bytes.length; left--) list.push(readOne(this));
    // The others would lie past the end: none of them is shorter than a byte.
    this.cursor += Math.max(0, left);
    return list;
  }

  /** Without an encoding each byte is a character. */
  convertToString(bytes: Uint8Array, encoding = 'ASCII'): string {
    return encoding === 'ASCII' ? strFromU8(bytes, true) : this.decodeUTF8(bytes);
  }

  /** Throws when the bytes are no text, or end inside a character. */
  decodeUTF8(bytes: Uint8Array, start = 0, end = bytes.length): string {
    if (end - start <= SHORT) {
      const plain = plainText(bytes, start, end);
      if (plain !== undefined) return plain;
    }
    const text = strFromU8(bytes.subarray(start, end));
    return text.includes(UNREADABLE) ? strictText(bytes, start, end) : text;
  }
}

/** A text whose last character is incomplete. */
class TruncatedError extends Error {
  override name = 'TruncatedError';

  constructor(readonly bytes: Uint8Array) {
    super(bytes.join(','));
  }
}

/** Nothing when there are others than plain letters in it. */
function plainText(bytes: Uint8Array, start: number, end: number): string | undefined {
  let text = '';
  for (let at = start; at < end; at++) {
    if (bytes[at] >= 0x80) return undefined;
    text += String.fromCharCode(bytes[at]);
  }
  return text;
}

/** Character by character, to find out what is wrong; the text may have that sign of its own. */
function strictText(bytes: Uint8Array, start: number, end: number): string {
  let text = '';
  for (let at = start; at < end; ) {
    const lead = bytes[at];
    const more = followers(lead);
    if (at + more >= end) throw new TruncatedError(bytes.slice(at, end));
    let code = more ? lead & (0x3f >> more) : lead;
    for (let i = 1; i <= more; i++) code = (code << 6) | (bytes[at + i] & 0x3f);
    text += String.fromCodePoint(code);
    at += more + 1;
  }
  return text;
}

/** How many bytes belong to a character besides its first one. */
function followers(lead: number): number {
  if (lead < 0x80) return 0;
  if (lead >= 0xc0 && lead < 0xe0) return 1;
  if (lead >= 0xe0 && lead < 0xf0) return 2;
  if (lead >= 0xf0 && lead < 0xf8) return 3;
  throw new Error(`Illegal starting byte: ${lead}`);
}
