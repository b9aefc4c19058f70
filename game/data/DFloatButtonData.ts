import { type HostColor, host } from '../runtime/host';
import { OColorVal } from '../runtime/OColorVal';
import { type DEvent, readEvents } from './DStory';
import type { OByteReader } from './OByteReader';

/** A picture, text, number or bar of a floating control. */
export class DFloatButtonElementData {
  /** 0 picture, 1 string, 2 number, 3 bar. */
  readonly type: number;
  /** Measured from the control. */
  readonly x: number;
  readonly y: number;
  readonly image: string;
  /** The name of the picture is a string of the story. */
  readonly isUserString: boolean;
  readonly indexOfStr: number;
  /** The string that is shown; of a bar, the value that is its maximum. */
  readonly stringIndex: number;
  /** The value that is shown. */
  readonly varIndex: number;
  readonly color: HostColor;
  /** What fills a bar. */
  readonly imageForBar: string;

  constructor(reader: OByteReader) {
    this.type = reader.readInt32();
    this.x = reader.readInt32();
    this.y = reader.readInt32();
    this.image = reader.readString();
    this.isUserString = reader.readInt32() !== 0;
    this.indexOfStr = reader.readInt32();
    this.stringIndex = reader.readInt32();
    this.varIndex = reader.readInt32();
    const last = reader.readString();
    const isBar = this.type === 3;
    this.imageForBar = isBar ? last : '';
    this.color = isBar ? host.SALColor(255, 255, 255, 255) : new OColorVal(last).getColor();
  }
}

/** A control that floats over the story; a tap on it runs its events. */
export class DFloatButtonData {
  readonly event: DEvent[];
  readonly x: number;
  readonly y: number;
  readonly name: string;
  readonly DFloatItem: DFloatButtonElementData[];

  constructor(reader: OByteReader) {
    this.event = readEvents(reader);
    this.x = reader.readInt32();
    this.y = reader.readInt32();
    this.name = reader.readString();
    this.DFloatItem = reader.readList(each => new DFloatButtonElementData(each));
  }
}
