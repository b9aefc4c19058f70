import { authorsLine, isOurs, shownFile } from '../works/writer/authorsLine';
import { AuthorsMistakes } from '../works/writer/check/Findings';
import { NoText } from '../works/writer/needText';
import { type Remark, spelled } from './typeRemarks';

/** What the language says of folders, and of texts and pictures. */
const NO_PROGRAM: ReadonlySet<unknown> = new Set([
  'ERR_UNSUPPORTED_DIR_IMPORT',
  'ERR_UNKNOWN_FILE_EXTENSION',
]);

/** What the types say of something that stands among the parts of a story and is none. */
const NO_PART = /Part\b/;
const MISSING = /^Expected .* arguments/;

/**
 * What a start that has failed tells the author of the work: each mistake once, without the calls that led to it.
 * Undefined when it's none of his.
 */
export function tellAuthor(error: unknown, remarks: readonly Remark[]): string[] | undefined {
  const words = wordsFor(error, remarks);
  // What the types refuse may break the writers anywhere.
  if (!words) return error instanceof TypeError && remarks.length > 0 ? remarks.map(spelled) : undefined;
  const left = remarks.filter(({ at }) => !words.includes(`${at}: `));
  return withOwnLines(words, left);
}

/** Where something that is no part of a story was written, as far as the writers know. */
const FROM = /^- (.+), from line (\d+) on: /gm;

/**
 * Its very line is known to the types alone. They pass over some: which is which is clear only where they have found as
 * many as the writers.
 */
function withOwnLines(words: string, remarks: readonly Remark[]): string[] {
  const found = [...words.matchAll(FROM)];
  if (found.length === 0) return [words, ...remarks.map(spelled)];
  const own = remarks.filter(({ text }) => NO_PART.test(text) || MISSING.test(text));
  const isClear =
    own.length === found.length &&
    found.every(([, file, line], at) => own[at].at.file === file && own[at].at.line >= Number(line));
  const others = remarks.filter(remark => !(isClear ? own.includes(remark) : NO_PART.test(remark.text)));
  const told = isClear ? words.replace(FROM, () => `- ${own.shift()!.at}: `) : words;
  return [told, ...others.map(spelled)];
}

function wordsFor(error: unknown, remarks: readonly Remark[]): string | undefined {
  if (error instanceof AuthorsMistakes) return error.message;
  if (!(error instanceof Error)) return undefined;
  // What can't be read as a program has its place in the message.
  if (error.name === 'TransformError' || error.name === 'SyntaxError') return error.message;
  const [, missing, asking] = /^Cannot find module '(.+?)' imported from (.+)/.exec(error.message) ?? [];
  if (missing && isOurs(asking)) return `There is no ${shownFile(missing)}`;
  if (missing) return `There is no ${shownFile(missing)}, for which ${shownFile(asking)} asks`;
  if ('code' in error && NO_PROGRAM.has(error.code)) {
    return 'This is no story. A story is a TypeScript file: npm start works/lighthouse.ts';
  }
  // The writers' own errors are meant for authors; others come from something that they can't use.
  const isMeant = error.constructor === Error;
  const line = authorsLine(error);
  if (!line) return isMeant ? error.message : undefined;
  const { word } = line;
  if (error instanceof NoText) return `${line}: ${word}(...) ${error.message}`;
  if (isMeant) return `${line}: ${error.message}`;
  const refused = remarks.filter(({ at }) => String(at) === String(line)).map(({ text }) => text);
  const reason = refused.join(' ') || error.message;
  return `${line}: ${word ? `${word}(...) can't use what stands there: ` : ''}${reason}`;
}
