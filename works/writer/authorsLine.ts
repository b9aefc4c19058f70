import { existsSync } from 'node:fs';
import { normalize, relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';

/** What runs around a work. */
const OURS = ['./', '../../scripts/', '../../platform/'].map(folder =>
  fileURLToPath(new URL(folder, import.meta.url)),
);
const LIBRARIES = `${sep}node_modules${sep}`;

export const isOurs = (file: string) => OURS.some(folder => file.startsWith(folder));

/** A path as authors type it. */
export const shownFile = (file: string) =>
  relative(process.cwd(), file.startsWith('file:') ? fileURLToPath(file) : file);

/** A line of an author's file, as it's told him. */
export class AuthorsLine {
  readonly file: string;

  constructor(
    file: string,
    readonly line: number,
    /** The word of the writers that he calls there. Without one he has gone wrong by himself. */
    readonly word?: string,
  ) {
    this.file = shownFile(file);
  }

  toString(): string {
    return `${this.file}, line ${this.line}`;
  }
}

/** The innermost line of an author's own among the calls that led to an error. */
export function authorsLine({ stack = '' }: Error): AuthorsLine | undefined {
  let word: string | undefined;
  for (const text of stack.split('\n')) {
    const [, caller, place, line] = /^\s+at (?:(?:async )?(.+?) \()?(.+?):(\d+):\d+\)?$/.exec(text) ?? [];
    if (!place || place.startsWith('node:')) continue;
    const file = place.startsWith('file:') ? fileURLToPath(place.replace(/\?.*/, '')) : normalize(place);
    if (file.includes(LIBRARIES) || !existsSync(file)) continue;
    if (!isOurs(file)) return new AuthorsLine(file, Number(line), word);
    if (caller !== '<anonymous>') word = caller?.replace(/^\w+\./, '');
  }
  return undefined;
}

/** By the arguments of what was written: the calls in which that happened, to be looked at if it's a mistake. */
const calls = new WeakMap<object, Error>();

/** Remembers which line of an author's has these arguments. */
export function noteLine<Arguments extends object>(argv: Arguments): Arguments {
  calls.set(argv, new Error());
  return argv;
}

export const hasLine = (argv: object) => calls.has(argv);

export function lineOf(argv: object): AuthorsLine | undefined {
  const call = calls.get(argv);
  return call && authorsLine(call);
}
