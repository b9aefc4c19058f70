import { HTTPURL } from '../../config/HTTPURL';
import { type FeatureSwitches, NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { wallTime } from '../../sal/wallTime';
import { AxiosProxy } from '../../utils/AxiosProxy';
import { request } from '../../utils/request';
import type { ValuesFile } from '../data/DataStore';
import { ProjectMgr } from '../data/ProjectMgr';
import { UserMgr } from '../data/UserMgr';
import type { ChapterListFile, ChapterRecord } from '../file/ChapterInfoDetail';
import type { FileMapFile } from '../file/FileMap';
import type { GeneralSettings } from '../file/GeneralConfig';
import type { RoleListFile } from '../file/RoleList';
import type { SystemPackageData } from '../file/systemDocument';
import type { UIDescription } from '../file/UIData';
import type { WorkInfoFile } from '../file/workInfo';
import type { ChapterDetail } from './chapterScript';
import { checkChapter } from './checkChapter';
import type { Deliver, IGamePrivewData, PreviewStart } from './IGamePrivewData';
import { createPreview } from './plat/createPreview';
import { SuperPreview } from './plat/SuperPreview';

type File<T> = Promise<T | null | undefined>;

/**
 * The one door to a work's files, wherever they come from, with what the engine knows of its surroundings. All that the
 * sources and the platform have can be had here, whether or not the engine asks for it.
 */
export class ScriptDataMgr {
  /** The work's own page: its published files. */
  static readonly PLAT_SUPERVIEW = 1;
  /** A preview, of any kind. */
  static readonly PLAT_CLIENTPREVIEW = 2;
  /** The play type with the value bar. */
  static readonly WORK_PROGRESS_PLAY = 3;

  /** What the engine behaves as. Run modes may change it without changing the source of the files. */
  static CURRENT_PLAT = -1;
  /** What the system package runs in: 1 the work's own page, 2 a preview, 3 the editor's back office. */
  static SYS_PLAT = -1;
  /** 0: the work belongs to the reading platform, 1: to the game platform. */
  static PLAT = 0;

  private static _source?: IGamePrivewData;

  static get plat(): IGamePrivewData | undefined {
    return ScriptDataMgr._source;
  }

  /** Chooses where the files come from; the platform that is set already keeps its source. */
  static init(plat: number, start: PreviewStart): void {
    if (windowInfo.projectPlat === 'pel') ScriptDataMgr.PLAT = 1;
    if (plat === ScriptDataMgr.CURRENT_PLAT) return;
    ScriptDataMgr.CURRENT_PLAT = plat;
    ScriptDataMgr._source?.dispose();
    ScriptDataMgr._source = undefined;
    if (plat === ScriptDataMgr.PLAT_SUPERVIEW)
      ScriptDataMgr._source = new SuperPreview(start.baseURL, start.project_id);
    else if (plat === ScriptDataMgr.PLAT_CLIENTPREVIEW) ScriptDataMgr._source = createPreview(start);
  }

  /** The next start chooses anew. */
  static dispose(): void {
    ScriptDataMgr._source?.dispose();
    ScriptDataMgr._source = undefined;
    ScriptDataMgr.CURRENT_PLAT = -1;
    ScriptDataMgr.SYS_PLAT = -1;
    ScriptDataMgr.PLAT = 0;
  }

  // The work's files. What can't be had comes as nothing; a source that can't even ask lets the result fail.

  static getWorkInfo(projectId?: string): File<WorkInfoFile> {
    return ask((source, done) => source.getWorkInfoDataById(projectId, done), 'workinfo resolve suc no:1');
  }

  static getFileMap(): File<FileMapFile> {
    return ask((source, done) => source.getFileMap(done), 'filemap resolve suc no:3');
  }

  static getRoleList(): File<RoleListFile> {
    return ask((source, done) => source.getRoleList(done), 'rolelist resolve suc no:4');
  }

  static getValuse(): File<ValuesFile> {
    return ask((source, done) => source.getValues(done), 'values resolve suc no:5');
  }

  static getChaptersInfo(): File<ChapterListFile> {
    return ask((source, done) => source.getChaptersInfo(done), 'chaptersinfo resolve suc no:6');
  }

  static getChapterDataById(id: string): File<ChapterDetail> {
    return ask((source, done) =>
      source.getChapterDataById(id, file => {
        // Services answer with an empty record for a chapter that they can't read.
        const isThere = file && Object.keys(file).length > 0;
        done(isThere ? checkChapter(id, file) : undefined);
      }),
    );
  }

  /** The chapter's entry in the chapter list, once that has been fetched. */
  static getChapterInfo(id: string): File<ChapterRecord> {
    return ask((source, done) => source.getChapterInfo(id, done));
  }

  static getCultivate(): File<Partial<SystemPackageData>> {
    return ask((source, done) => source.getCultivate(done));
  }

  /** Asks the editor for what its live preview shows; that comes as a notice. */
  static async getRealData(): Promise<void> {
    ScriptDataMgr._source?.getRealData();
  }

  // The engine's own descriptions

  static getEndingUIData(): File<UIDescription> {
    return ask((source, done) => source.getEndingUIData(done));
  }

  static getCommonUIData(): File<UIDescription> {
    return ask((source, done) => source.getCommonUIData(done));
  }

  static getWindowUIData(): File<UIDescription> {
    return ask((source, done) => source.getWindowUIData(done));
  }

  static getUIMap(mode: number, play: number, style: number): File<UIDescription> {
    return ask((source, done) => source.getUIMap(mode, play, style, done));
  }

  static getCommonUIMap(): File<UIDescription> {
    return ask((source, done) => source.getCommonUIMap(done));
  }

  static getPlayWayById(id: number): File<unknown> {
    return ask((source, done) => source.getPlayWayById(id, done));
  }

  // What the platform itself says

  /** Reads the feature switches. Stories run without them, so a failure bothers nobody. */
  static getFunSwichFile(): Promise<void> {
    const url = `${HTTPURL.RESTORE_SWITCH_URL}?version=${wallTime()}`;
    return new Promise(resolve => {
      SALInterface.SAL_request(url, 'get', 'json', (_status, switches?: FeatureSwitches) => {
        if (switches) {
          if (switches.switch_restore) NqCommon.isEndingRestore = true;
          if (switches.diff_change_text) NqCommon.isChangeDiffText = true;
          NqCommon.cmd48JSON = switches;
        }
        console.log('funSwitch resolve suc');
        resolve();
      });
    });
  }

  /** The platform's current command presets. */
  static getCms47(): Promise<GeneralSettings | undefined> {
    return AxiosProxy.syncRequest(HTTPURL.GENERAL_CFG, 'get');
  }

  /** The terms that the reader has unlocked in this work. */
  static getTranslatedTermsById(callback: (terms: unknown[]) => void): void {
    const done = (_status: number, answer?: { isOk?: boolean; data?: unknown[] }) =>
      callback((answer?.isOk && answer.data) || []);
    request(HTTPURL.GET_WORK_WORD_LIST, 'post', 'json', done, readerOfWork());
  }

  static uploadTranslatedTerm(term: { index: number | string }): void {
    const form = { ...readerOfWork(), wordId: term.index };
    request(HTTPURL.UPLOAD_WORK_WORD, 'post', 'json', null, form);
  }
}

const readerOfWork = () => ({ uid: UserMgr.userId, gindex: ProjectMgr.wIndex });

function ask<T>(get: (source: IGamePrivewData, done: Deliver<T>) => void, note?: string): File<T> {
  return new Promise(resolve => {
    const source = ScriptDataMgr.plat;
    if (!source) throw new Error('no source of work files has been chosen yet');
    get(source, file => {
      if (note) console.log(note);
      resolve(file);
    });
  });
}
