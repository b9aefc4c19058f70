import { BaseEvent } from './BaseEvent';

/** Leaves the innermost loop; the chapter's links lead on behind it. */
export class BreakEvent extends BaseEvent {
  init(): void {
    this.core.popWhileStack();
    this.finish = true;
  }
}
