import { noteLine } from '../authorsLine';
import type { ButtonStyle } from './records';

export interface Caption {
  at: number;
  style?: ButtonStyle;
  /** Offered only at times. */
  isConditional?: boolean;
}

/** An event of a story: the number of its command and the arguments as texts. */
export interface GameEvent {
  readonly code: number;
  readonly argv: readonly string[];
  /** How deep it stands in the blocks around it. */
  readonly indent: number;
  /** Which of its arguments stand on buttons, and on which; without a style on those of the work's choices. */
  readonly captions?: readonly Caption[];
}

type Argument = string | number | boolean;

/** Texts that authors write over several lines have a code for that. */
const spelled = (argument: Argument): string =>
  typeof argument === 'boolean' ? String(Number(argument)) : String(argument).replace(/\r?\n/g, '\\n');

/** An argument that is a function answers what it is by the time when the event is written out. */
export function event(code: number, ...given: (Argument | (() => Argument))[]): GameEvent {
  const argv = given.map(argument => spelled(typeof argument === 'function' ? argument() : argument));
  for (const [at, argument] of given.entries()) {
    if (typeof argument !== 'function') continue;
    Object.defineProperty(argv, at, { get: () => spelled(argument()), enumerable: true });
  }
  return { code, argv: noteLine(argv), indent: 0 };
}

export const FRAMES_A_SECOND = 60;

/** Events count their time in frames. */
export const frames = (seconds: number) => Math.round(seconds * FRAMES_A_SECOND);
