import type { StartData } from './engine/root/WindowStatic';

/** What is chosen when a work is packaged with the player. */
export interface PackageSettings {
  canvasId: string;
  /** Name of the environment; nothing depends on it. */
  environment: string;
  /** Picks the run mode. */
  pageType: string;
  /** What the run mode and the loaders look up by name. */
  startData: StartData;
  /** Origin of the page that may embed the player and exchange messages with it; empty: the player's own. */
  embeddingOrigin: string;
  /** The account that a preview shows in place of the reader's. */
  previewAccount: string;
  previewPassword: string;
}

export const packageSettings: PackageSettings = {
  canvasId: 'my_canvas',
  environment: 'development',
  pageType: 'preview',
  // 0: the packaged work has no number on the reading platform. This version is read, whatever `environment.work` says.
  startData: { w_index: '0', token: '', w_ver: 11 },
  embeddingOrigin: '',
  previewAccount: 'nq0000000001',
  previewPassword: '123456',
};
