import type { NPromise } from '../../../utils/NPromise';
import type { BaseEvent } from './BaseEvent';

/**
 * Waits for what a command needs before it changes the story, or lets it go on: a value that only the platform may know, or
 * the end of a pause. Meanwhile the reader may have left for a place that has other values: then it's for nobody any more.
 */
export function whileHere(
  { core }: BaseEvent,
  value: NPromise,
  // biome-ignore lint/suspicious/noExplicitAny: each command knows which values it takes
  known: (value: any) => void,
  failed?: () => void,
): void {
  const isHere = core?.watchPlace() ?? (() => true);
  value.then(
    answer => isHere() && known(answer),
    () => isHere() && failed?.(),
  );
}
