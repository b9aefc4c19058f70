import { dirname, join, relative, resolve } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { EditionFolder } from '../platform/EditionFolder';
import { serve } from '../platform/serve';
import { settings } from '../platform/settings';
import { environment } from '../src/engine/config/environment';
import { AuthorsMistakes } from '../works/writer/check/Findings';
import { Game } from '../works/writer/game/Game';
import { publishGameTo } from '../works/writer/game/publish';
import { detailOf, publishTo } from '../works/writer/publish';
import { Work } from '../works/writer/Work';
import { buildPages } from './build';
import { rightWords } from './rightWords';
import { runFolder } from './runFolder';
import { tellAuthor } from './tellAuthor';
import { spelled, typeRemarks } from './typeRemarks';
import { workNumber } from './workNumber';

/** The work that a module exports, with the number of the module's file: `npm start works/lighthouse.ts`. */
async function workOf(file: string): Promise<Work | Game> {
  const exported = Object.values(await import(pathToFileURL(file).href));
  const work = exported.find(value => value instanceof Work || value instanceof Game);
  if (!work)
    throw new AuthorsMistakes(relative(process.cwd(), file), [
      'It exports no work: export const story = new Work(...).',
    ]);
  const { index, guid } = workNumber(file);
  if (work instanceof Game) Object.assign(work, { index, guid });
  else work.id = String(index);
  return work;
}

/** Writes the work's files, and tells the platform of them. */
function publish(work: Work | Game, folder: string): void {
  settings.works = {};
  const editions = new EditionFolder(join(dirname(settings.stateFile), 'editions'));
  if (work instanceof Game) {
    settings.games = { [work.index]: publishGameTo(folder, work, editions) };
    return;
  }
  publishTo(folder, work, editions);
  const hasNewNumber = work.id !== environment.work.project_id;
  settings.works = { [work.id]: { ...detailOf(work), hasNewNumber } };
}

const sample = fileURLToPath(new URL('../works/snowyNight.ts', import.meta.url));
const [path = sample] = process.argv.slice(2);
const folder = runFolder();
settings.folders['/'] = join(folder, 'pages');
settings.folders['/resource/'] = join(folder, 'works');

// A path may leave out its ending. Seen from here it names no drive, whose letter Windows writes large or small: the writers
// would be loaded once for each.
const file = fileURLToPath(import.meta.resolve(pathToFileURL(resolve(relative('', path))).href));
const remarks = typeRemarks(file, folder);
let work: Work | Game;
try {
  work = await workOf(file);
  publish(work, settings.folders['/resource/']);
} catch (error) {
  const told = tellAuthor(error, await remarks)?.join('\n');
  if (!told) throw error;
  console.error([told, ...rightWords(file, told)].join('\n'));
  process.exit(1);
}
console.log('Building the player ...');
await buildPages(settings.folders['/']);
for (const remark of await remarks) console.warn(spelled(remark));
const { url } = await serve();
// Each of the players has a page of its own.
console.log(`${work.name} is at ${url}${work instanceof Game ? '/game/' : ''}`);
console.log(`The host alone, without a work: ${url}/?demo`);
