import type { LDisplayObject } from '../../root/LDisplayObject';
import type { BaseCore } from '../core/BaseCore';
import type { CoreClass } from '../core/coreRegistry';
import type { CoreCanvas, CorePath } from '../core/coreServices';
import type { ChapterDetail } from '../createScript/chapterScript';
import type { DataObserver } from '../data/DataObserver';
import type { SavedBar, SavedMusic, SaveRecord } from './SaveRecord';

/** What saves need of those that stand above them or beside them, beyond what a core needs; see `upper`. */
export interface SaveServices {
  coreMgrFun: {
    createCore(canvas: CoreCanvas, coreClass: CoreClass, detail: ChapterDetail, way?: CorePath): BaseCore;
    /** The curtain opens. */
    fadeInSence(done?: (() => void) | null, time?: number): void;
    /** The layer of the system scenes. */
    getCulCore(): LDisplayObject | null | undefined;
    screenShotGl(
      nodes: LDisplayObject[],
      width: number,
      height: number,
      done: (picture: string) => void,
      id?: number,
    ): void;
  };
  audioMgr: {
    /** Pauses all channels. */
    stopAll(): void;
    /** Stops a channel and forgets what it played. */
    clear(channel?: number): void;
    /** What a channel plays; the channel's own record, which goes on changing. */
    getAudioSrc(channel: number): SavedMusic | null;
    playReadFileAudio(channel: number, music: SavedMusic): void;
  };
  termModel: { restore(terms?: number[]): void };
  /** Without a saved bar it shows the value as it is. */
  dataProgressMgr: { restore(saved: SavedBar | null): void };
  endingRestoreData: { restore(records: unknown[]): void };
  roleStoreRestoreData: {
    save(): SaveRecord[] | null;
    restore(records?: SaveRecord[] | null): void;
  };
  customFunc: { readonly observe: Partial<Pick<DataObserver, 'watch' | 'removeWatch'>> };
}
