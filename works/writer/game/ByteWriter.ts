type Write<T> = (writer: ByteWriter, item: T) => void;

/** Writes binary files as the older player reads them: whole numbers of 32 bits, lowest byte first, and texts in UTF-8. */
export class ByteWriter {
  private readonly _parts: Uint8Array[] = [];
  private _length = 0;

  /** Numbers, and flags as 1 and 0. */
  int(...values: (number | boolean)[]): this {
    const bytes = new Uint8Array(values.length * 4);
    const view = new DataView(bytes.buffer);
    values.forEach((value, at) => {
      view.setInt32(at * 4, Number(value), true);
    });
    return this.bytes(bytes);
  }

  /** Each text behind its number of bytes. */
  text(...texts: (string | number)[]): this {
    for (const text of texts) {
      const bytes = new TextEncoder().encode(String(text));
      this.int(bytes.length).bytes(bytes);
    }
    return this;
  }

  /** One UTF-16 code unit. */
  character(character: string): this {
    const code = character.charCodeAt(0);
    return this.bytes(Uint8Array.of(code & 255, code >> 8));
  }

  /** Letters as they are, such as a file's first ones. */
  mark(letters: string): this {
    return this.bytes(new TextEncoder().encode(letters));
  }

  bytes(bytes: Uint8Array): this {
    this._parts.push(bytes);
    this._length += bytes.length;
    return this;
  }

  /** A record behind its length, which doesn't count itself. */
  record(write: (record: ByteWriter) => void): this {
    const record = new ByteWriter();
    write(record);
    return this.int(record._length).bytes(record.content);
  }

  /** Items behind their number. */
  list<T>(items: readonly T[], write: Write<T>): this {
    this.int(items.length);
    for (const item of items) write(this, item);
    return this;
  }

  /** The same, and each item is a record. */
  records<T>(items: readonly T[], write: Write<T>): this {
    return this.list(items, (writer, item) => writer.record(record => write(record, item)));
  }

  get content(): Uint8Array {
    const content = new Uint8Array(this._length);
    let at = 0;
    for (const part of this._parts) {
      content.set(part, at);
      at += part.length;
    }
    return content;
  }
}
