import type { CommandRecord } from '../../createScript/chapterScript';
import type { Side } from './speakerSides';

/** What the reader's path knows of a bust screen beside its pictures. */
export interface BustTalkRecord {
  /** The line, illustration, narration and choice on show; views look them up again by node and code. */
  said: readonly CommandRecord[];
  /** Where somebody spoke last, whether or not he is still there. */
  side?: Side;
  /** To which side the background has moved since it came. */
  background?: Side;
}
