import { BaseEvent } from './BaseEvent';
import type { SwitchChapterList } from './SwitchChapterList';

/** A jump to another chapter. */
export class SwitchChapter extends BaseEvent {
  /** Not 0: a child chapter of the same mode goes on in its parent's core, on the screen as it stands. */
  isIndependent = 0;
  /** How long the curtain takes, in milliseconds; a jump outside a list has the usual times. */
  fadeInTime?: number;
  fadeOutTime?: number;
  /** The list that the jump belongs to. */
  parent?: SwitchChapterList;

  get chapterId(): string {
    return this.argv.id;
  }
}
