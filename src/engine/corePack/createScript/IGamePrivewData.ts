import type { ValuesFile } from '../data/DataStore';
import type { ChapterListFile, ChapterRecord } from '../file/ChapterInfoDetail';
import type { FileMapFile } from '../file/FileMap';
import type { RoleListFile } from '../file/RoleList';
import type { SystemPackageData } from '../file/systemDocument';
import type { UIDescription } from '../file/UIData';
import type { WorkInfoFile } from '../file/workInfo';
import type { ChapterDetail } from './chapterScript';

/** Gets a file's content; absent when it can't be had. */
export type Deliver<T> = (file?: T | null) => void;

/** One origin of a work's files. Each operation answers once, now or later. */
export interface IGamePrivewData {
  /** The number of the folder in which a published work lies. A work that is still being written has none. */
  readonly publishedAs?: string;

  getWorkInfoDataById(projectId: string | undefined, callBack: Deliver<WorkInfoFile>): void;
  getValues(callBack: Deliver<ValuesFile>): void;
  getRoleList(callBack: Deliver<RoleListFile>): void;
  getFileMap(callBack: Deliver<FileMapFile>): void;
  getChaptersInfo(callBack: Deliver<ChapterListFile>): void;
  /** A chapter's entry in the chapter list. */
  getChapterInfo(id: string, callBack: Deliver<ChapterRecord>): void;
  getChapterDataById(id: string, callBack: Deliver<ChapterDetail>): void;
  /** The data of the system package: an empty record for a work without scenes. */
  getCultivate(callBack: Deliver<Partial<SystemPackageData>>): void;
  /** Asks the editor for what its live preview shows, which comes as a notice. */
  getRealData(): void;

  // The engine's own descriptions, the same for every work
  getEndingUIData(callBack: Deliver<UIDescription>): void;
  getCommonUIData(callBack: Deliver<UIDescription>): void;
  getWindowUIData(callBack: Deliver<UIDescription>): void;
  getUIMap(mode: number, play: number, style: number, callBack: Deliver<UIDescription>): void;
  getCommonUIMap(callBack: Deliver<UIDescription>): void;
  getPlayWayById(id: number, callBack: Deliver<unknown>): void;

  dispose(): void;
}

/** What a client preview tells of its work. */
export interface PreviewStart {
  /** Address of the service that holds the work's files. */
  baseURL: string;
  token?: string;
  project_id?: string;
  chapter_id?: string;
  s_id?: string;
  select_index?: string | number;
  /** False: an empty chapter of the editor isn't looked for on the service. */
  needNetWork?: boolean;
  [other: string]: unknown;
}
