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

/** The record that a run begins with. Its keys are matched exactly and its values taken as they are. */
export interface StartData {
  /** Index of the work, in decimal digits. */
  w_index?: string;
  token?: string;
  /** The text "null" keeps the version of the work's own record. */
  w_ver?: number | string;
  chapter_id?: string;
  quality?: string | number;
  /** Node that fast play runs to from the start. */
  stop_id?: string;
  plat?: string;
  project_id?: string;
  s_id?: string;
  select_index?: string | number;
  channel_type?: string;
  isRecord?: string;
  isWideScreen?: string;
  [other: string]: unknown;
}

export const packageSettings: PackageSettings = {
  canvasId: 'my_canvas',
  environment: 'development',
  pageType: 'preview',
  startData: { w_index: '1', token: '', w_ver: 11 },
  embeddingOrigin: '',
  previewAccount: 'nq0000000001',
  previewPassword: '123456',
};
