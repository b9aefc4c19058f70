import { UtilFun } from '../engine/utils/UtilFun';

/** Where a client preview begins, and for whom. */
export interface StartRecord {
  token?: string;
  chapter_id?: string;
  project_id?: string;
  /** The node to start at, and the option to take there. */
  s_id?: string;
  select_index?: string | number;
  [other: string]: unknown;
}

/** Gathers the start record from where its host keeps it. */
export interface StartReader {
  ready(): Promise<StartRecord>;
}

/** An entry of the start data. */
export function startValue(name: string): string | undefined {
  return UtilFun.getQueryString(name) as string | undefined;
}
