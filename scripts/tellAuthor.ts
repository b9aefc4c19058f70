import { existsSync } from 'node:fs';
import { relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { AuthorsMistakes } from '../works/writer/check/Findings';

/** What runs around a work. */
const OURS = ['../works/writer/', '../scripts/'].map(folder =>
  fileURLToPath(new URL(folder, import.meta.url)),
);
const LIBRARIES = `${sep}node_modules${sep}`;

const shown = (file: string) =>
  relative(process.cwd(), file.startsWith('file:') ? fileURLToPath(file) : file);

/** What the language says of folders, and of texts and pictures. */
const NO_PROGRAM: ReadonlySet<unknown> = new Set([
  'ERR_UNSUPPORTED_DIR_IMPORT',
  'ERR_UNKNOWN_FILE_EXTENSION',
]);

interface Call {
  word: string;
  file: string;
  line: string;
}

/** The calls that led to an error, the innermost first. */
function callsOf({ stack = '' }: Error): Call[] {
  return stack.split('\n').flatMap(text => {
    const [, word = '', place, line] = /^\s+at (?:(?:async )?(.+?) \()?(.+?):(\d+):\d+\)?$/.exec(text) ?? [];
    if (!place || place.startsWith('node:')) return [];
    return [
      { word, file: place.startsWith('file:') ? fileURLToPath(place.replace(/\?.*/, '')) : place, line },
    ];
  });
}

/** What an error says to the author of a work, without its calls; undefined when it's none of his. */
export function wordsForAuthor(error: unknown): string | undefined {
  if (error instanceof AuthorsMistakes) return error.message;
  if (!(error instanceof Error)) return undefined;
  // What can't be read as a program has its place in the message.
  if (error.name === 'TransformError' || error.name === 'SyntaxError') return error.message;
  const [, missing, asking] = /^Cannot find module '(.+?)' imported from (.+)/.exec(error.message) ?? [];
  if (missing && OURS.some(folder => asking.startsWith(folder))) return `There is no ${shown(missing)}`;
  if (missing) return `There is no ${shown(missing)}, for which ${shown(asking)} asks`;
  if ('code' in error && NO_PROGRAM.has(error.code)) {
    return 'This is no story. A story is a TypeScript file: npm start works/lighthouse.ts';
  }
  const calls = callsOf(error).filter(({ file }) => !file.includes(LIBRARIES) && existsSync(file));
  const at = calls.findIndex(({ file }) => !OURS.some(folder => file.startsWith(folder)));
  // The writers' own errors are meant for authors; others come from something that they can't use.
  const isMeant = error.constructor === Error;
  if (at < 0) return isMeant && calls[0]?.file.startsWith(OURS[0]) ? error.message : undefined;
  const { file, line } = calls[at];
  const place = `${shown(file)}, line ${line}`;
  const word = calls[at - 1]?.word.replace(/^(Object|Module)\./, '');
  if (!word || isMeant) return `${place}: ${error.message}`;
  return `${place}: ${word}(...) can't use what stands there (${error.message})`;
}
