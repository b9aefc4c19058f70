import type { OByteReader } from '../data/OByteReader';
import { rt } from '../runtime/globals';
import { int } from '../runtime/int';
import { convertMD5ToCDNPath, paths } from '../runtime/ResPaths';

/** As the platform answers a file: its size in bytes, and behind a comma in `info` the picture's full size. */
export type ListedFile = readonly [name: string, size: number | string, md5: string, info?: string];

/** Two texts and two numbers: no entry of a map is shorter. */
const SHORTEST_ENTRY = 12;

/** A file of the work's list. */
export class fileData1 {
  readonly fileName: string;
  readonly fileSize: number;
  readonly md5: string;
  /** Full size of a compressed picture; -1 where the list doesn't tell. */
  obj: { w: number; h: number } | undefined;
  private readonly _info: string;

  constructor([name, size, md5, info]: ListedFile) {
    this.fileName = normalisedName(name);
    this.fileSize = int(size) || 0;
    this.md5 = md5;
    this._info = info ?? '';
  }

  url(): string {
    return addressOf(this.md5);
  }

  initSize(): void {
    const [w = -1, h = -1] = this._info.split(',')[1]?.split('x').map(Number) ?? [];
    this.obj = { w, h };
  }
}

/** A file of the map of a split story file. */
export class fileData {
  readonly fileName: string;
  readonly fileSize: number;
  readonly md5: string;

  constructor(reader: OByteReader) {
    this.fileName = normalisedName(reader.readString());
    this.fileSize = reader.readInt32();
    this.md5 = reader.readString();
  }

  url(): string {
    return addressOf(this.md5);
  }
}

/** Nothing when the bytes are no map: a server may answer a missing file with a page. */
export function readSplitMap(reader: OByteReader): fileData[] | undefined {
  const count = reader.readInt32();
  reader.cursor -= 4;
  if (count < 1 || count > (reader.length - reader.cursor) / SHORTEST_ENTRY) return undefined;
  try {
    const files = reader.readList(each => new fileData(each));
    return reader.isCutOff ? undefined : files;
  } catch {
    return undefined;
  }
}

function normalisedName(name: string): string {
  return name.toLowerCase().replace(/\/{2,}/g, '/');
}

/** A picture that a review has taken back shows a stand-in, from the moment on that this is known. */
function addressOf(md5: string): string {
  if (rt.investigateImageList.includes(md5)) return paths.investigateReplace[rt.gGameWidth] ?? '';
  return convertMD5ToCDNPath(md5);
}
