import type { MaybeElement } from '../../host/HostApi';
import type { CoreObserver } from './corePack/CoreObserver';
import type { DataObserver } from './corePack/data/DataObserver';
import type { SystemPack } from './sal/SYSInterface';

/**
 * Objects of higher layers that lower ones need while they run. Each is put here when it comes to life, so that
 * no base module imports what stands above it. This file imports types only; an absent object means that its
 * feature is off, and callers ask with `?.`.
 */
export interface Upper {
  /** Tells the network indicator of slow and ended loads. */
  networkMgr?: { sendSlowNetWork(id: number, state: unknown): void };
  /** The reader's read marks. */
  skipReadData?: { uploadData(): void; getBackSid(): void; clearAllRole(): void };
  /** Toasts, confirms and chapter changes. */
  coreObserver?: Pick<CoreObserver, 'toast'>;
  /** The bus that the whole engine shares. */
  publicWatch?: { readonly observe: Pick<DataObserver, 'notice'> };
  /** The work that is played. */
  projectMgr?: { readonly wIndex: string; readonly isAlone: boolean };
  utils?: { isLogin(): boolean };
  /** Where the work's files come from; `PLAT_SUPERVIEW` is the work's own page on the reading platform. */
  scriptDataMgr?: { readonly CURRENT_PLAT: number; readonly PLAT_SUPERVIEW: number };
  /** Builds the story's state anew after a login. */
  coreMgrFun?: { refreshRestoreCmd(): void };
  /** Opens the pages that follow an ending. */
  endingFun?: { openType(request: { type: number; data: unknown }): void };
  loadWorkFile?: { readStartSwitches(): void };
  /** The half-body scene's layout, which follows the screen size. */
  halfCoreStatic?: { resetWH(width: number, height: number): void };
  systemPack?: SystemPack;
  /** Keeps and releases pictures; it needs the canvas for that. */
  resMgr?: { canvas: MaybeElement };
}

export const upper: Upper = {};
