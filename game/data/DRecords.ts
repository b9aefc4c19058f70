import type { HostColor } from '../runtime/host';
import { int } from '../runtime/int';
import { OColorVal } from '../runtime/OColorVal';
import type { OByteReader } from './OByteReader';

/** The name of a file; the folder is known to whoever uses it. */
export class DFileName {
  /** Where the author took the file from. */
  readonly From: number;
  readonly name: string;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.From = reader.readInt32();
    this.name = reader.readString();
  }

  get IsNil(): boolean {
    return this.name === '';
  }

  toString(): string {
    return this.name;
  }
}

/** A sound and how loud it plays. */
export class DMusicItem {
  readonly FileName: DFileName;
  /** 0 to 100. */
  readonly Volume: number;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.FileName = new DFileName(reader);
    this.Volume = reader.readInt32();
  }
}

/** An area of the screen, in pixels. */
export class DViewport {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.x = reader.readInt32();
    this.y = reader.readInt32();
    this.width = reader.readInt32();
    this.height = reader.readInt32();
  }
}

/** A button's place and its style, a number in the work's table of buttons. */
export class DButtonIndex {
  readonly index: number;
  readonly x: number;
  readonly y: number;

  /** From a file, or from three texts of a command: index, x, y. */
  constructor(source: OByteReader | readonly string[]) {
    if (isTexts(source)) {
      [this.index, this.x, this.y] = [0, 1, 2].map(at => int(source[at]));
      return;
    }
    source.readInt32(); // length
    this.index = source.readInt32();
    this.x = source.readInt32();
    this.y = source.readInt32();
  }
}

function isTexts(source: OByteReader | readonly string[]): source is readonly string[] {
  return Array.isArray(source);
}

/** How a button looks: at rest and pressed. */
export class DButton {
  readonly name: string;
  readonly image1: DFileName;
  readonly image2: DFileName;
  readonly x: number;
  readonly y: number;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.name = reader.readString();
    this.image1 = new DFileName(reader);
    this.image2 = new DFileName(reader);
    this.x = reader.readInt32();
    this.y = reader.readInt32();
  }
}

/** A place, in pixels. */
export class DPoint {
  readonly x: number;
  readonly y: number;

  constructor(reader: OByteReader) {
    this.x = reader.readInt32();
    this.y = reader.readInt32();
  }
}

/** A size, in pixels. */
export class DViewSize {
  readonly w: number;
  readonly h: number;

  constructor(reader: OByteReader) {
    this.w = reader.readInt32();
    this.h = reader.readInt32();
  }
}

/** One action of an animation, and whether it plays once (0) or again and again. */
export class OAFIndexInfo {
  readonly actIndex: number;
  readonly actName: string;
  readonly actType: number;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.actIndex = reader.readInt32();
    this.actName = reader.readString();
    this.actType = reader.readInt32();
  }
}

/** What goods do to one of the story's values. */
export class DMallItemAttribute {
  /** Number of the value. */
  readonly arrributeId: number;
  /** 0 set, 1 add, 2 subtract, 3 multiply, 4 divide, 5 remainder. */
  readonly operator: number;
  readonly varValue: number;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.arrributeId = reader.readInt32();
    this.operator = reader.readInt32();
    this.varValue = reader.readInt32();
  }
}

/** A font of the shop. */
export class DFontProperty {
  readonly fontSize: number;
  readonly font: string;
  readonly fontColor: HostColor;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.fontSize = reader.readInt32();
    this.font = reader.readString();
    this.fontColor = new OColorVal(reader.readString()).getColor();
  }
}
