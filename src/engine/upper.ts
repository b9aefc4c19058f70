import type { MaybeElement } from '../../host/HostApi';
import type { CoreObserver } from './corePack/CoreObserver';
import type { AccountService } from './corePack/core/cmdEvent/AccountService';
import type { CoreServices } from './corePack/core/coreServices';
import type { ChapterDetail, CommandRecord } from './corePack/createScript/chapterScript';
import type { DataObserver } from './corePack/data/DataObserver';
import type { FileMapFile } from './corePack/file/FileMap';
import type { LoaderServices } from './corePack/file/loaderServices';
import type { SaveServices } from './corePack/SaveLoad/saveServices';
import type { StageServices } from './corePack/stageServices';
import type { SystemPack } from './sal/SYSInterface';
import type { NPromise } from './utils/NPromise';

/**
 * Objects of higher layers that lower ones need while they run. Each is put here when it comes to life, so that
 * no base module imports what stands above it. This file imports types only; an absent object means that its
 * feature is off, and callers ask with `?.`.
 */
export interface Upper {
  /** Tells the network indicator of slow and ended loads. */
  networkMgr?: { sendSlowNetWork(id: number, state: unknown): void };
  /** The reader's read marks. */
  skipReadData?: CoreServices['skipReadData'];
  /** Toasts, confirms and chapter changes. */
  coreObserver?: Pick<CoreObserver, 'toast'>;
  /** The bus that the whole engine shares. */
  publicWatch?: { readonly observe: Pick<DataObserver, 'notice'> };
  /** The work that is played. */
  projectMgr?: { readonly wIndex: string; readonly isAlone: boolean };
  utils?: { isLogin(): boolean };
  /** Where the work's files come from; `PLAT_SUPERVIEW` is the work's own page on the reading platform. */
  scriptDataMgr?: {
    readonly CURRENT_PLAT: number;
    readonly PLAT_SUPERVIEW: number;
    /** What the system package runs in; 1 is the work's own page. */
    readonly SYS_PLAT?: number;
    /** 0: the work belongs to the reading platform, 1: to the game platform. */
    readonly PLAT?: number;
    readonly PLAT_CLIENTPREVIEW?: number;
    getChapterDataById?(chapterId: string): PromiseLike<ChapterDetail | null | undefined>;
    getFileMap?(): PromiseLike<FileMapFile | null | undefined>;
  };
  coreMgr?: CoreServices['coreMgr'] & LoaderServices['coreMgr'];
  coreMgrFun?: CoreServices['coreMgrFun'] & LoaderServices['coreMgrFun'] & SaveServices['coreMgrFun'];
  chapterInfoList?: CoreServices['chapterInfoList'] & {
    /** The records of the commands that show a chapter's picture and start its music. */
    getChapterEventData?(chapterId: string): CommandRecord[];
  };
  /** The addresses of the work's pictures and sounds. */
  fileMap?: {
    getSrc(resId?: string | null, moodId?: number | string | null, size?: string): string | null | undefined;
    getV3Item?(resId: string): { configJson?: { emotionAnimationType?: number | string } } | null | undefined;
  };
  roleList?: {
    getImageIdByImageBeanId(roleId: string, beanId: string): string | null | undefined;
    getImageNameByImageBeanId(roleId: string, beanId: string): string;
  };
  /** Fetches pictures and sounds ahead of the reader. */
  preloadAssets?: CoreServices['preloadAssets'] & Partial<StageServices['preloadAssets']>;
  /** The reader's path, the variable snapshots and the scripts at hand. */
  gloablData?: CoreServices['gloablData'];
  saveLoad?: CoreServices['saveLoad'] & Partial<StageServices['saveLoad']>;
  /** Side stories of roles, which return to where they were opened. */
  roleStoreRestoreData?: CoreServices['roleStoreRestoreData'] &
    Partial<StageServices['roleStoreRestoreData']> &
    Partial<SaveServices['roleStoreRestoreData']>;
  /** The story's variables. */
  dataStore?: CoreServices['dataStore'] & {
    /** The objects and lists that codes in texts look into. */
    getSystemData?(): { readonly obj: unknown[]; readonly list: unknown[] };
  };
  /** The backlog. */
  replayViewData?: CoreServices['replayViewData'];
  /** The value bar. */
  dataProgressMgr?: CoreServices['dataProgressMgr'] &
    Partial<StageServices['dataProgressMgr']> &
    Partial<SaveServices['dataProgressMgr']> &
    LoaderServices['dataProgressMgr'] & {
      /** The bounds of a section, as texts. */
      analysisRange?(section: number): [from: string, to: string] | null | undefined;
      readonly progressData?: { value_area: { start_value: number | string } } | null;
    };
  /** Answers what the reader owns. */
  systemInterface?: AccountService;
  /** Finds the values that conditions and commands name, also those outside the story. */
  dataOperator?: { getDataVar(operand: { c_type: unknown; c_value: unknown }): NPromise };
  /** The terms that the reader has met. */
  termModel?: CoreServices['termModel'] & Partial<SaveServices['termModel']>;
  audioMgr?: CoreServices['audioMgr'] &
    Partial<StageServices['audioMgr']> &
    Partial<SaveServices['audioMgr']> & {
      /** Fetches a sound ahead; answers "success" or "error". */
      loadVoice?(url: string): PromiseLike<string>;
      destroyPreloadSound?(url: string): void;
    };
  shakeTool?: CoreServices['shakeTool'];
  emotionFactory?: CoreServices['emotionFactory'];
  /** The class of the layers that a core's image commands draw on. */
  imageLayer?: CoreServices['imageLayer'];
  rolesCardView?: CoreServices['rolesCardView'];
  renderDataMgr?: CoreServices['renderDataMgr'] & LoaderServices['renderDataMgr'];
  /** Records the branches of a story as films. */
  videoMgr?: CoreServices['videoMgr'] & LoaderServices['videoMgr'];
  /** The tip that an ending is near. */
  topLeftLayerTip?: CoreServices['topLeftLayerTip'];
  /** The class of the page that follows a chapter's end. */
  endView?: CoreServices['endView'];
  /** Opens the pages that follow an ending. */
  endingFun?: { openType(request: { type: number; data: unknown }): void } & Partial<
    StageServices['endingFun']
  >;
  /** The notices that open and close the menu's pages. */
  customFunc?: StageServices['customFunc'] & SaveServices['customFunc'];
  /** The choices that the reader can go back to. */
  endingRestoreData?: StageServices['endingRestoreData'] & Partial<SaveServices['endingRestoreData']>;
  commonAlert?: StageServices['commonAlert'];
  loadWorkFile?: CoreServices['loadWorkFile'] &
    Partial<StageServices['loadWorkFile']> & {
      /** A chapter's script, from the chapters at hand or fetched; fails for a chapter that the work lacks. */
      getChapterData?(chapterId: string): PromiseLike<ChapterDetail>;
    };
  /** Draws the scenes of the markup UI. */
  sceneRender?: LoaderServices['sceneRender'];
  /** The half-body scene's layout, which follows the screen size. */
  halfCoreStatic?: { resetWH(width: number, height: number): void };
  systemPack?: SystemPack;
  /** Keeps and releases pictures; it needs the canvas for that. */
  resMgr?: { canvas: MaybeElement } & Partial<StageServices['resMgr']>;
}

export const upper: Upper = {};
