import type { BaseEvent } from '../cmdEvent/BaseEvent';

/** Ends a command that isn't shown. Whoever waits for it to be on show is told first, even if a voice holds its end. */
export function endAtOnce(event: BaseEvent): void {
  event.showComplete = true;
  event.finish = true;
}

/** Ends a command that has failed, even if a voice holds its end or those who wait for it fail in their turn. */
export function giveUp(event: BaseEvent): void {
  try {
    endAtOnce(event);
  } catch (error) {
    console.error(error);
  }
  event.restoreFinish = true;
}
