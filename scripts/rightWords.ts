import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { AuthorsLine, isOurs } from '../works/writer/authorsLine';

/** The two writers, by what authors make with them. */
const STORY = { name: 'a story', folder: folderAt('../works/writer/'), maker: 'Work.ts' };
const FILE = { name: 'a work in one file', folder: folderAt('../works/writer/game/'), maker: 'Game.ts' };
type Writer = typeof STORY;

/** `import { goTo, when as either } from './writer/flow'`; types alone do no harm. */
const IMPORT = /^[ \t]*import\s+\{([^}]+)\}\s+from\s+['"](.+?)['"]/gm;
const WORD = /(?<!type\s+)\b(?!type\s)(\w+)(?:\s+as\s+(\w+))?/g;
const QUOTED = /'(?:\\.|[^'\\])*'|"(?:\\.|[^"\\])*"/g;

/** Words of one writer that have another name in the other. */
const ALIKE: Readonly<Record<string, string>> = {
  choose: 'choice',
  choice: 'choose',
  open: 'openScene',
  openScene: 'open',
  Layer: 'LayerPicture',
  LayerPicture: 'Layer',
};

/** What an author takes from a module. */
interface Import {
  /** The module as he names it, and where it lies. */
  path: string;
  module: string;
  /** The words as the module calls them, and as his file does. */
  words: readonly { at: AuthorsLine; name: string; own: string }[];
}

/**
 * Both writers have a `goTo`, but neither player knows the other's. Answers where the right words come from, for each line
 * that an author is told of and in which a wrong one stands. Elsewhere they do no harm: a file of names may serve works for
 * both players.
 */
export function rightWords(file: string, told: string): string[] {
  const imports = importsOf(file);
  const [writer, ...others] = [STORY, FILE].filter(({ folder, maker }) =>
    imports.some(({ module }) => module === join(folder, maker)),
  );
  if (!writer || others.length > 0) return [];
  const isForFiles = (module: string) => module.startsWith(FILE.folder);
  const strange = imports.filter(({ module }) => isOurs(module) && isForFiles(module) !== (writer === FILE));
  const lines = [...told.matchAll(/^(?:- )?(.+), line (\d+): /gm)].map(
    ([, path, line]) => new AuthorsLine(resolve(path), Number(line)),
  );
  // Where it's taken from its module it does nothing yet.
  const isWrong = ({ at, own }: Import['words'][number]) =>
    lines.some(line => line.file === at.file && line.line !== at.line && standsIn(line, own));
  return strange.flatMap(({ path, words }) =>
    words
      .filter(isWrong)
      .map(({ at, name }) => `${at}: In ${writer.name} ${homeOf(name, at, path, writer)}.`),
  );
}

function folderAt(path: string): string {
  return fileURLToPath(new URL(path, import.meta.url));
}

/** Whether a line has a word outside of its texts. */
function standsIn({ file, line }: AuthorsLine, word: string): boolean {
  const text = readFileSync(file, 'utf8').split('\n')[line - 1] ?? '';
  return new RegExp(`\\b${word}\\b`).test(text.replace(QUOTED, ''));
}

function importsOf(file: string, known = new Set<string>()): Import[] {
  if (known.has(file) || isOurs(file) || moduleAt(file) !== file) return [];
  known.add(file);
  const text = readFileSync(file, 'utf8');
  return [...text.matchAll(IMPORT)].flatMap(({ 1: list, 2: path, index }) => {
    const module = moduleAt(resolve(dirname(file), path));
    if (!module) return [];
    const start = text.indexOf(list, index);
    const words = [...list.matchAll(WORD)].map(({ 1: name, 2: own = name, index }) => {
      const line = text.slice(0, start + index).split('\n').length;
      return { at: new AuthorsLine(file, line), name, own };
    });
    return [{ path, module, words }, ...importsOf(module, known)];
  });
}

const moduleAt = (path: string) =>
  [path, `${path}.ts`, path.replace(/\.js$/, '.ts'), join(path, 'index.ts')].find(
    each => each.endsWith('.ts') && existsSync(each),
  );

/** Where the right word comes from. */
function homeOf(name: string, at: AuthorsLine, path: string, { folder }: Writer): string {
  const find = (word: string) => {
    const isThere = new RegExp(`^export (const|function|class) ${word}\\b`, 'm');
    const module = readdirSync(folder).find(
      each => /^\w+\.ts$/.test(each) && isThere.test(readFileSync(join(folder, each), 'utf8')),
    );
    return module && `'${pathTo(join(folder, module), at)}'`;
  };
  const home = find(name);
  if (home) return `${name} comes from ${home}, not from '${path}'`;
  const alike = ALIKE[name];
  if (alike) return `${name} is called ${alike}, and comes from ${find(alike)}`;
  if (folder === STORY.folder && ['says', 'speaker'].includes(name))
    return "roles speak: work.role('Keeper').says('Good evening.')";
  return `there is nothing like ${name} from '${path}'`;
}

/** A module as an author's file names it. */
function pathTo(module: string, { file }: AuthorsLine): string {
  const path = relative(dirname(resolve(file)), module)
    .replaceAll('\\', '/')
    .replace(/\.ts$/, '');
  return path.startsWith('.') ? path : `./${path}`;
}
