import type { BaseEvent } from '../cmdEvent/BaseEvent';

/** Ends a command that isn't shown. Whoever waits for it to be on show is told first, even if a voice holds its end. */
export function endAtOnce(event: BaseEvent): void {
  event.showComplete = true;
  event.finish = true;
}
