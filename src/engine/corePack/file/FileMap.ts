import { SYSInterface } from '../../sal/SYSInterface';
import { upper } from '../../upper';
import { checkFile } from '../../utils/checkFile';
import { isSized } from '../../utils/misc';
import type { BaseItem, BubbleConfig, FileEntry } from './fileItems';
import { OFileListV3 } from './OFileListV3';

/** "filemap.bin": what the resource keys of a work stand for. */
export interface FileMapFile {
  file_list?: Record<string, FileEntry>;
  /** Material that only the desktop editor's own folder holds. */
  pc_desktop_data?: { local_map?: Record<string, FileEntry> } | null;
}

const FILE = 'filemap.bin';

/** Turns the resource keys of scripts and tables into addresses. */
export class FileMap {
  private static _instance?: FileMap;
  private _list = new OFileListV3();

  static get instance(): FileMap {
    FileMap._instance ??= upper.fileMap = new FileMap();
    return FileMap._instance;
  }

  /** Starts over with the material of a file; the editor's own goes over the published. */
  init(file?: FileMapFile | null): void {
    this._list.dispose();
    this._list = new OFileListV3();
    this._add(file?.file_list, 'file_list', true);
    this._add(file?.pc_desktop_data?.local_map, 'pc_desktop_data.local_map', false);
    SYSInterface.sys_setGetResourcePathHandler(
      (key, size, mood) => this.getSrc(key, mood as number | string, size as string) ?? '',
      isSized,
    );
  }

  /**
   * The address of a key: null without a key, the empty text for one that the work doesn't have. Mood and size ("f",
   * "s", "m", "l" or "xl") matter to role pictures alone.
   */
  getSrc(key?: string | null, mood?: number | string | null, size?: string): string | null {
    return key ? this._list.getSrc(key, mood, size) : null;
  }

  /** The address of a sound that saves know by an earlier one: the work may have moved to another server since. */
  findSound(address: string): string {
    return this._list.findSound(address) ?? address;
  }

  /** The record behind a key; an emotion bubble's has its settings. */
  getV3Item(key: string): (BaseItem & { configJson?: BubbleConfig }) | null {
    return this._list.getItem(key);
  }

  /** The next use starts with an empty map. */
  dispose(): void {
    this._list.dispose();
    if (FileMap._instance !== this) return;
    FileMap._instance = undefined;
    upper.fileMap = undefined;
  }

  private _add(entries: Record<string, FileEntry> | undefined, place: string, isOfficial: boolean): void {
    for (const [key, entry] of Object.entries(entries ?? {})) {
      if (!checkFile(FILE, `${place}.${key}`, entry, 'record')) continue;
      dropOddPaths(`${place}.${key}`, entry);
      if (entry.attachment) dropOddPaths(`${place}.${key}.attachment`, entry.attachment);
      entry.isOfficial = isOfficial;
      this._list.addItem(key, entry);
    }
  }
}

/** A file whose path is no text counts as missing. */
function dropOddPaths(place: string, entry: FileEntry): void {
  for (const name of ['image_info_url', 'audio_url'] as const) {
    const path = entry[name];
    if (path == null || checkFile(FILE, `${place}.${name}`, path, 'text')) continue;
    entry[name] = undefined;
  }
}
