import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { serve } from '../platform/serve';
import { settings } from '../platform/settings';
import { environment } from '../src/engine/config/environment';
import { snowyNight } from '../works/snowyNight';
import { Game } from '../works/writer/game/Game';
import { publishGameTo } from '../works/writer/game/publish';
import { detailOf, publishTo } from '../works/writer/publish';
import { Work } from '../works/writer/Work';
import { buildPages } from './build';

/** The work that a module exports: `npm start works/lighthouse.ts`. */
async function workOf(path: string): Promise<Work | Game> {
  const exported = Object.values(await import(pathToFileURL(resolve(path)).href));
  const work = exported.find(value => value instanceof Work || value instanceof Game);
  if (!work) throw new Error(`${path} exports no work`);
  return work;
}

const [path] = process.argv.slice(2);
const work = path ? await workOf(path) : snowyNight;
const resources = settings.folders['/resource/'];

console.log('Building the player ...');
await buildPages();
if (work instanceof Game) settings.games[work.index] = publishGameTo(resources, work);
else {
  // It takes the place of the work that is packaged with the player.
  work.id = environment.work.project_id;
  work.version = environment.work.w_ver;
  publishTo(resources, work);
  settings.works[1] = detailOf(work);
}
const { url } = await serve();
// Each of the players has a page of its own.
console.log(`${work.name} is at ${url}${work instanceof Game ? '/game/' : ''}`);
console.log(`The host alone, without a work: ${url}/?demo`);
