import { type HostColor, host } from '../runtime/host';
import { OColorVal } from '../runtime/OColorVal';
import { type DEvent, readEvents } from './DStory';
import { OByteReader } from './OByteReader';

/** A control of a custom screen. What it shows is often found in values of the story. */
export class DCustomUIItem {
  readonly event: DEvent[];
  /** 0 button, 1 string, 2 number, 3 picture, 4 bar. */
  readonly type: number;
  /** The picture's name is the string `stringIndex`. */
  readonly isUserString: boolean;
  readonly image1: string;
  readonly image2: string;
  readonly stringIndex: number;
  /** `x` and `y` are numbers of values. */
  readonly isUserVar: boolean;
  readonly x: number;
  readonly y: number;
  /** `index` is the number of a value. */
  readonly isUserIndex: boolean;
  readonly index: number;
  readonly maxIndex: number;
  readonly color: HostColor;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.event = readEvents(reader);
    this.type = reader.readInt32();
    this.isUserString = reader.readInt32() !== 0;
    this.image1 = reader.readString();
    this.image2 = reader.readString();
    this.stringIndex = reader.readInt32();
    this.isUserVar = reader.readInt32() !== 0;
    this.x = reader.readInt32();
    this.y = reader.readInt32();
    this.isUserIndex = reader.readInt32() !== 0;
    this.index = reader.readInt32();
    this.maxIndex = reader.readInt32();
    this.color = new OColorVal(reader.readString()).getColor();
  }
}

/** A screen of the work's own, decoded when it's first opened. */
export class DCustomUIData {
  isLoaded = false;
  /** Run before the screen is built, and after. */
  loadEvent: DEvent[] = [];
  afterEvent: DEvent[] = [];
  controls: DCustomUIItem[] = [];
  showEffect = 0;
  isMouseExit = false;
  isKeyExit = false;
  private _data: Uint8Array | undefined;

  constructor(reader: OByteReader) {
    this._data = reader.read(reader.readInt32());
  }

  /** There's nothing to show or do: it isn't opened. */
  get isEmpty(): boolean {
    this.loadEventData();
    return !this.loadEvent.length && !this.afterEvent.length && !this.controls.length;
  }

  /** A broken screen has nothing. */
  loadEventData(): void {
    if (!this._data) return;
    const reader = new OByteReader(this._data);
    this._data = undefined;
    this.isLoaded = true;
    try {
      const [loadEvent, afterEvent] = [readEvents(reader), readEvents(reader)];
      const controls = reader.readList(each => new DCustomUIItem(each));
      if (reader.isCutOff) throw new Error('it ends too early');
      Object.assign(this, { loadEvent, afterEvent, controls });
    } catch (error) {
      host.SAL_log(`a screen of the work is broken: ${error}`);
      return;
    }
    this.showEffect = reader.readInt32();
    this.isMouseExit = reader.readInt32() !== 0;
    this.isKeyExit = reader.readInt32() !== 0;
  }
}
