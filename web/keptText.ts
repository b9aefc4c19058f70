import { environment } from '../src/engine/config/environment';

/** A text that a browser keeps for its reader. */
export interface KeptText {
  key: string;
  /** When it was last changed, in milliseconds since 1970. */
  time: number;
  /** Absent when it was removed then. */
  text?: string;
}

/** What differs between a page and the platform's copy. */
export interface Comparison {
  /** Later changes that the page lacks. */
  newer: KeptText[];
  /** The keys of those that the platform lacks. */
  wanted: string[];
}

/** Where the platform keeps a copy for this browser, whatever port it is asked at. */
export const COPY = `${environment.cdn}kept/`;

/** Takes the times of a page's texts by their keys, and answers a `Comparison`. */
export const COMPARE = `${COPY}compare`;
/** Takes one `KeptText`. */
export const KEEP = `${COPY}text`;
