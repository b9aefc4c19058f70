import { SALInterface } from '../sal/SALInterface';

/** Milliseconds for which a scene waits for an answer of the platform. */
const PATIENCE = 15_000;

/** Asks the platform and hears one answer. Without any, `giveUp` runs after a while, and what comes then is too late. */
export function firstAnswer<Answer extends unknown[]>(
  ask: (answered: (...answer: Answer) => void) => void,
  act: (...answer: Answer) => void,
  giveUp: () => void,
): void {
  let isOver = false;
  let timer: number | undefined;
  ask((...answer) => {
    if (isOver) return;
    isOver = true;
    if (timer !== undefined) SALInterface.SAL_clearTimeout(timer);
    act(...answer);
  });
  if (isOver) return;
  timer = SALInterface.SAL_setTimeout(() => {
    isOver = true;
    giveUp();
  }, PATIENCE);
}
