import type { BaseCore } from './core/BaseCore';
import type { CoreCanvas } from './core/coreServices';
import type { DataObserver } from './data/DataObserver';

type Notices = Pick<DataObserver, 'notice'>;

/** A save, as far as the stage adds to it. */
export interface StageSave {
  /** The open system scenes. */
  caltivate?: unknown;
  viewData: { src?: string };
}

/** What the stage needs of those that stand above it or beside it, beyond what a core needs; see `upper`. */
export interface StageServices {
  saveLoad: {
    /** Drops the list of bookmarks that was read last. */
    clearAllData(): void;
    getCurrentData(core: BaseCore): StageSave;
    /** Whether there was an automatic save to go on from, and whether that went wrong. */
    autoRead(canvas: CoreCanvas): PromiseLike<[found: boolean, failed?: boolean]>;
    /** A picture as large as the lists of saves show it. */
    getScreenShot(id: number): Promise<string>;
    saveIntervalData(record: StageSave): void;
  };
  loadWorkFile: {
    getClientModuleStartSid(): string | null | undefined;
    clearStartSid(): void;
    clearChapterResolves(): void;
    /** The pause object of the chapter change that is under way. */
    getJumpPauseGame(): unknown;
    loadCultivateData(done: () => void): void;
    /** Reads a chapter of the live preview anew. */
    refreshMainData(): PromiseLike<unknown>;
  };
  preloadAssets: { rebackTitle(): void };
  roleStoreRestoreData: { dispose(): void };
  resMgr: { loadSystemScene(sceneCode: string | number, isSys?: boolean): unknown };
  audioMgr: {
    /** Lets the music begin that was asked for before there was a stage. */
    startPlayInitMusic(): void;
    /** A sound request of the system package. */
    playCultivateAudio(request: unknown): void;
    clear(): void;
    /** Goes on with a channel that was paused; at once, or after a moment. */
    resume(channel: number, isNow?: boolean): void;
    dispose(): void;
  };
  dataProgressMgr: { reBackTitle(): void; dispose(): void };
  /** The ending pages. */
  endingFun: { readonly observe: Notices; dispose(): void };
  /** The menu. */
  customFunc: { readonly observe: Notices; openType(type: unknown): void };
  /** The choices that the reader can go back to. */
  endingRestoreData: { init(): void; dispose(): void };
  commonAlert: { clearAllAlert(): void };
}
