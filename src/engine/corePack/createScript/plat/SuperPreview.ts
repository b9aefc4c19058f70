import { inflateText } from '../../../utils/inflate';
import { material } from '../../../utils/misc';
import { request } from '../../../utils/request';
import type { ValuesFile } from '../../data/DataStore';
import type { ChapterListFile } from '../../file/ChapterInfoDetail';
import type { FileMapFile } from '../../file/FileMap';
import type { RoleListFile } from '../../file/RoleList';
import type { SystemPackageData } from '../../file/systemDocument';
import type { WorkInfoFile } from '../../file/workInfo';
import type { ChapterDetail } from '../chapterScript';
import type { Deliver } from '../IGamePrivewData';
import { H5Preview } from './H5Preview';

const MISSING = 404;

/** Whether nobody knows if there is a file: the request was lost, or the server is in trouble. */
const isLost = (status: number) => status < 200 || status >= 500;

type Answered<T> = (file: T | null | undefined, status: number) => void;

/** Reads a work's published files, plain or compressed. */
export class SuperPreview extends H5Preview {
  private readonly _fileMaps = new Map<string, FileMapFile>();

  /** The work's folder on the resource server, which ends in "/", and the number that the platform knows it by. */
  constructor(
    private readonly _folder: string,
    readonly publishedAs?: string,
  ) {
    super();
  }

  override getWorkInfoDataById(_projectId: string | undefined, callBack: Deliver<WorkInfoFile>): void {
    this._read('workinfo', callBack);
  }

  override getValues(callBack: Deliver<ValuesFile>): void {
    this._read('values', callBack);
  }

  override getChapterDataById(id: string, callBack: Deliver<ChapterDetail>): void {
    this._read(`chapter_${id}`, callBack);
  }

  override getCultivate(callBack: Deliver<Partial<SystemPackageData>>): void {
    const done: Answered<Partial<SystemPackageData>> = (file, status) =>
      callBack(file ?? (isLost(status) ? undefined : {}));
    this._read('cultivate', done);
  }

  override getRoleList(callBack: Deliver<RoleListFile>): void {
    this.once('rolelist', callBack, done => this._read('rolelist', done));
  }

  override getChaptersInfo(callBack: Deliver<ChapterListFile>): void {
    this.once('chaptersInfo', callBack, done => this._read('chapterinfo', done));
  }

  /** A work with compressed pictures may have a map for each resolution; the common one stands in. */
  override getFileMap(callBack: Deliver<FileMapFile>): void {
    if (!material.compressedPictures) {
      this._readFileMap('filemap.bin', callBack);
      return;
    }
    this._readFileMap(`filemap_${material.resolution}.bin`, (file, status) => {
      if (status === MISSING) this._readFileMap('filemap.bin', callBack, true);
      else callBack(file);
    });
  }

  private _readFileMap(
    name: string,
    done: (file?: FileMapFile | null, status?: number) => void,
    anew = false,
  ): void {
    const kept = anew ? undefined : this._fileMaps.get(name);
    if (kept) {
      done(kept);
      return;
    }
    request(this._folder + name, 'get', 'json', (status, file?: FileMapFile) => {
      if (file) this._fileMaps.set(name, file);
      done(file, status);
    });
  }

  private _read<T>(name: string, callBack: Answered<T>): void {
    if (material.compressedFiles) this._readCompressed(`${name}_mini.bin`, callBack);
    else request(`${this._folder}${name}.bin`, 'get', 'json', (status, file) => callBack(file, status));
  }

  private _readCompressed<T>(name: string, callBack: Answered<T>): void {
    request(this._folder + name, 'get', 'arraybuffer', (status, data?: ArrayBuffer) => {
      callBack(data?.byteLength ? parse(name, data) : undefined, status);
    });
  }
}

function parse<T>(name: string, data: ArrayBuffer): T | undefined {
  try {
    const text = inflateText(data);
    return text ? JSON.parse(text) : undefined;
  } catch (error) {
    console.error(`${name} can't be read (${error})`);
    return undefined;
  }
}
