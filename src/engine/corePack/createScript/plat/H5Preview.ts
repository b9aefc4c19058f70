import { CoreType } from '../../../config/CoreType';
import { environment } from '../../../config/environment';
import { NqCommon } from '../../../sal/NqCommon';
import { getQueryString, material } from '../../../utils/misc';
import { request } from '../../../utils/request';
import type { ValuesFile } from '../../data/DataStore';
import type { ChapterListFile, ChapterRecord } from '../../file/ChapterInfoDetail';
import type { FileMapFile } from '../../file/FileMap';
import type { RoleListFile } from '../../file/RoleList';
import type { SystemPackageData } from '../../file/systemDocument';
import type { UIDescription } from '../../file/UIData';
import type { WorkInfoFile } from '../../file/workInfo';
import type { ChapterDetail } from '../chapterScript';
import type { Deliver, IGamePrivewData, PreviewStart } from '../IGamePrivewData';

/** One file as the authoring tool's service sends it, in one or two versions. */
interface StructureReply {
  data?: { structureContent?: string; structureContent_v3?: string }[];
}

/** The lists that are asked for again and again. */
interface KeptFiles {
  rolelist: RoleListFile;
  chaptersInfo: ChapterListFile;
}

/** The folder of each mode's layout; the modes without one share the chat's. */
const MODE_FOLDERS: Record<number, string> = { [CoreType.HALFCORE]: '半身像', [CoreType.BUSTCORE]: '胸像' };
const CHAT_FOLDER = '网聊';
const STYLE_FOLDER = 'engine/UI_Beta1.0 粉蓝';

/** Reads a work's files from the service of the authoring tool. */
export class H5Preview implements IGamePrivewData {
  /** Version of the engine's own descriptions. */
  static readonly DATA_VER = 10;
  /** The engine's own descriptions by address; every source of the run finds them here. */
  static readonly DATA_CHACHE = new Map<string, unknown>();

  protected readonly dataCache: Partial<KeptFiles> = {};
  private readonly _service: string;
  private readonly _query: string;

  constructor(data?: PreviewStart) {
    if (String(getQueryString('plat')).toLowerCase() === 'm_preview') NqCommon.isMPlat = true;
    const { baseURL = '', chapter_id: _chapter, ...fields } = data ?? {};
    this._service = baseURL;
    this._query = Object.entries(fields)
      .map(([name, value]) => `${name}=${value ?? ''}&`)
      .join('');
  }

  getWorkInfoDataById(_projectId: string | undefined, callBack: Deliver<WorkInfoFile>): void {
    this._fetch('workinfo.bin', callBack);
  }

  getValues(callBack: Deliver<ValuesFile>): void {
    this._fetch('values.bin', callBack);
  }

  getFileMap(callBack: Deliver<FileMapFile>): void {
    this._fetch('filemap.bin', callBack);
  }

  getChapterDataById(id: string, callBack: Deliver<ChapterDetail>): void {
    this._fetch(`chapter_${id}.bin`, callBack);
  }

  getCultivate(callBack: Deliver<Partial<SystemPackageData>>): void {
    this._fetch('cultivate.bin', callBack);
  }

  getRoleList(callBack: Deliver<RoleListFile>): void {
    this.once('rolelist', callBack, done => this._fetch('rolelist.bin', done));
  }

  getChaptersInfo(callBack: Deliver<ChapterListFile>): void {
    this.once('chaptersInfo', callBack, done => this._fetch('chapterinfo.bin', done));
  }

  getChapterInfo(id: string, callBack: Deliver<ChapterRecord>): void {
    const chapters = Object.values(this.dataCache.chaptersInfo?.chapter_list ?? {});
    callBack(chapters.find(({ chapter_id }) => String(chapter_id) === String(id)));
  }

  getRealData(): void {}

  getCommonUIData(callBack: Deliver<UIDescription>): void {
    this._ownFile('engine/CommonUI/sysUIData.json', callBack);
  }

  getWindowUIData(callBack: Deliver<UIDescription>): void {
    this._ownFile('engine/弹窗/data.json', callBack);
  }

  getEndingUIData(callBack: Deliver<UIDescription>): void {
    this._ownFile('engine/CommonUI/endingData.json', callBack);
  }

  getCommonUIMap(callBack: Deliver<UIDescription>): void {
    this._ownFile(`${STYLE_FOLDER}/通用/${material.resolution}_ui.json`, callBack);
  }

  getUIMap(mode: number, _play: number, _style: number, callBack: Deliver<UIDescription>): void {
    const folder = MODE_FOLDERS[mode] ?? CHAT_FOLDER;
    this._ownFile(`${STYLE_FOLDER}/表现形式/${folder}/${material.resolution}_ui.json`, callBack);
  }

  getPlayWayById(_id: number, callBack: Deliver<unknown>): void {
    this._ownFile(`${environment.cms}/cms_json/t_31/9.json`, callBack);
  }

  dispose(): void {}

  /**
   * Fetches a list once and keeps it. An empty answer is none: the next call asks again. The live preview always
   * asks, since the author is changing the work.
   */
  protected once<K extends keyof KeptFiles>(
    name: K,
    callBack: Deliver<KeptFiles[K]>,
    fetch: (done: Deliver<KeptFiles[K]>) => void,
  ): void {
    const kept = this.dataCache[name];
    if (kept && !NqCommon.isRealPreview) {
      callBack(kept);
      return;
    }
    fetch(file => {
      this.dataCache[name] = file && Object.keys(file).length > 0 ? file : undefined;
      callBack(file);
    });
  }

  private _fetch<T>(fileName: string, callBack: Deliver<T>): void {
    const structure = encodeURIComponent(JSON.stringify([fileName]));
    const url = `${this._service}?${this._query}structure_name=${structure}`;
    request(url, 'get', 'json', (_status, reply) => callBack(readStructure(fileName, reply) as T));
  }

  private _ownFile<T>(address: string, callBack: Deliver<T>): void {
    const url = `${address}?version=${H5Preview.DATA_VER}`;
    const kept = H5Preview.DATA_CHACHE.get(url);
    if (kept) {
      callBack(kept as T);
      return;
    }
    request(url, 'get', 'json', (_status, file) => {
      H5Preview.DATA_CHACHE.set(url, file);
      callBack(file);
    });
  }
}

/** The newer version counts. A file that isn't there or can't be read is an empty object. */
function readStructure(fileName: string, reply?: StructureReply): unknown {
  const entry = reply?.data?.[0];
  try {
    return JSON.parse(entry?.structureContent_v3 || entry?.structureContent || '') ?? {};
  } catch {
    console.error(`${fileName}: the service has no readable file of this name`);
    return {};
  }
}
