import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { AuthorsLine, isOurs, shownFile } from '../works/writer/authorsLine';
import { AuthorsMistakes } from '../works/writer/check/Findings';
import type { Remark } from './typeRemarks';

/** The two writers, by what authors make with them. */
const STORY = { name: 'a story', folder: folderAt('../works/writer/'), maker: 'Work.ts' };
const FILE = { name: 'a work in one file', folder: folderAt('../works/writer/game/'), maker: 'Game.ts' };
type Writer = typeof STORY;

/** `import { goTo, when as either } from './writer/flow'`; types alone do no harm. */
const IMPORT = /^[ \t]*import\s+\{([^}]+)\}\s+from\s+['"](.+?)['"]/gm;
const WORD = /(?<!type\s+)\b(?!type\s)(\w+)(?:\s+as\s+(\w+))?/g;

/** Words of one writer that have another name in the other. */
const ALIKE: Readonly<Record<string, string>> = {
  choose: 'choice',
  choice: 'choose',
  open: 'openScene',
  openScene: 'open',
  Layer: 'LayerPicture',
  LayerPicture: 'Layer',
};

/** A word that an author uses: as its module calls it, and as his file does. */
interface Word {
  at: AuthorsLine;
  name: string;
  own: string;
}

interface Import {
  /** The module as he names it, and where it lies. */
  path: string;
  module: string;
  words: readonly Word[];
}

/** Words that a work takes from the writer for the other player. Both have a `goTo`, but neither player knows the other's. */
export class StrangeWords extends AuthorsMistakes {
  private constructor(
    file: string,
    private readonly _imports: readonly Import[],
    writer: Writer,
  ) {
    const mistakes = _imports.flatMap(({ path, words }) =>
      words.map(word => `${word.at}: In ${writer.name} ${homeOf(word, path, writer)}.`),
    );
    super(shownFile(file), mistakes);
  }

  /** Looks for them in a work's file, and in its author's other files for it. */
  static in(file: string): StrangeWords | undefined {
    const imports = importsOf(file);
    const [writer, ...others] = [STORY, FILE].filter(({ folder, maker }) =>
      imports.some(({ module }) => module === join(folder, maker)),
    );
    if (!writer || others.length > 0) return undefined;
    const isForFiles = (module: string) => module.startsWith(FILE.folder);
    const strange = imports.filter(
      ({ module, words }) => isOurs(module) && isForFiles(module) !== (writer === FILE) && words.length > 0,
    );
    return strange.length > 0 ? new StrangeWords(file, strange, writer) : undefined;
  }

  /** Those with which something is wrong. Others do no harm: a file of names may serve works for both players. */
  static refusedBy(remarks: readonly Remark[], file: string): StrangeWords | undefined {
    const strange = StrangeWords.in(file);
    return strange && remarks.some(({ at }) => strange.explains(at)) ? strange : undefined;
  }

  /** Whether something is wrong with a line since such a word stands in it. */
  explains({ file, line }: AuthorsLine): boolean {
    const text = readFileSync(file, 'utf8').split('\n')[line - 1];
    return this._imports.some(({ words }) =>
      words.some(({ at, own }) => at.file === file && wordIn(text, own)),
    );
  }
}

function folderAt(path: string): string {
  return fileURLToPath(new URL(path, import.meta.url));
}

const wordIn = (text: string, word: string) => new RegExp(`\\b${word}\\b`).test(text);

function importsOf(file: string, known = new Set<string>()): Import[] {
  if (known.has(file) || isOurs(file) || moduleAt(file) !== file) return [];
  known.add(file);
  const text = readFileSync(file, 'utf8');
  const rest = text.replace(IMPORT, '');
  return [...text.matchAll(IMPORT)].flatMap(({ 1: list, 2: path, index }) => {
    const module = moduleAt(resolve(dirname(file), path));
    if (!module) return [];
    const start = text.indexOf(list, index);
    const words = [...list.matchAll(WORD)].map(({ 1: name, 2: own = name, index }) => {
      const line = text.slice(0, start + index).split('\n').length;
      return { at: new AuthorsLine(file, line), name, own };
    });
    // Editors leave some behind that nobody uses.
    const used = words.filter(({ own }) => wordIn(rest, own));
    return [{ path, module, words: used }, ...importsOf(module, known)];
  });
}

const moduleAt = (path: string) =>
  [path, `${path}.ts`, path.replace(/\.js$/, '.ts'), join(path, 'index.ts')].find(
    each => each.endsWith('.ts') && existsSync(each),
  );

/** Where the right word comes from. */
function homeOf({ at, name }: Word, path: string, { folder }: Writer): string {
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
