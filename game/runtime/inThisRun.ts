import { rt } from './globals';

/** For answers and timers: they come to nothing once the player has been left, also when another work is played. */
export function inThisRun<Answer extends unknown[]>(
  act: (...answer: Answer) => void,
): (...answer: Answer) => void {
  const { tv } = rt;
  return (...answer) => {
    if (rt.tv === tv) act(...answer);
  };
}
