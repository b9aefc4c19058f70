import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';
import type { OByteReader } from './OByteReader';

/** A file of a voice mod: a recording, or the voices of one story. */
class DWmodResItem {
  /** In lower case. */
  readonly name: string;
  readonly md5: string;
  readonly fileSize: number;
  readonly resType: string;
  /** 1 once its download has been counted. */
  isUpDone = 0;

  constructor(
    reader: OByteReader,
    readonly id: string,
    readonly ver: string,
  ) {
    this.name = reader.readString().toLowerCase();
    this.md5 = reader.readString();
    this.fileSize = reader.readInt32();
    this.resType = reader.readString();
  }

  getUrl(): string {
    const { md5, id, ver } = this;
    const root = paths.WMOD_RES_SERVER_URL;
    if (this.resType === 'MP3') return `${root}audio/${rt.guid}/${md5.slice(0, 2)}/${md5}.mp3`;
    return this.resType === 'BIN' ? `${root}modbin/${id}/online/${ver}/${md5}` : '';
  }
}

/** The voice of a role, recorded apart from the work. */
export class DWmodData {
  /** None when the file is no voice mod. */
  readonly id: string | undefined;
  readonly ver: string = '';
  readonly resList: Map<string, DWmodResItem> = new Map();

  constructor(reader: OByteReader) {
    if (reader.readCString(6) !== 'WMODMB') return;
    const id = reader.readString();
    this.id = id;
    this.ver = reader.readString();
    reader.readString(); // the work and its version
    reader.readString();
    for (const item of reader.readList(each => new DWmodResItem(each, id, this.ver))) {
      this.resList.set(item.name, item);
    }
  }
}

/** Which recording a line has. */
class DWmodStoryEvent {
  /** Named by the line. */
  readonly unId: number;
  /** Of the recording among the mod's files. */
  readonly name: string;

  constructor(reader: OByteReader) {
    this.unId = reader.readInt32();
    for (let unused = 0; unused < 5; unused++) reader.readInt32();
    this.name = reader.readString();
    reader.readString();
    reader.readString();
  }
}

/** The recorded lines of a role in one story. */
export class DWmodStory {
  /** By the id that lines name; none when the file holds no voices. */
  readonly eventList: Map<string, DWmodStoryEvent> | undefined;

  constructor(reader: OByteReader) {
    if (reader.readCString(6) !== 'WMODGB') return;
    for (let head = 0; head < 4; head++) reader.readString();
    const events = reader.readList(each => new DWmodStoryEvent(each));
    this.eventList = new Map(events.map(event => [String(event.unId), event]));
  }
}

/** Nothing when the file is broken: the lines are read without these voices. */
export function readVoices<T>(
  Kind: new (reader: OByteReader) => T,
  reader: OByteReader | null,
): T | undefined {
  try {
    return reader ? new Kind(reader) : undefined;
  } catch (error) {
    host.SAL_log(`voices that can't be read: ${error}`);
    return undefined;
  }
}
