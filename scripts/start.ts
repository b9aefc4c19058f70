import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { serve } from '../platform/serve';
import { settings } from '../platform/settings';
import { environment } from '../src/engine/config/environment';
import { snowyNight } from '../works/snowyNight';
import { detailOf, publishTo } from '../works/writer/publish';
import { Work } from '../works/writer/Work';
import { buildPages } from './build';

/** The work that a module exports: `npm start works/lighthouse.ts`. */
async function workOf(path: string): Promise<Work> {
  const exported = Object.values(await import(pathToFileURL(resolve(path)).href));
  const work = exported.find(value => value instanceof Work);
  if (!work) throw new Error(`${path} exports no work`);
  return work;
}

const [path] = process.argv.slice(2);
const work = path ? await workOf(path) : snowyNight;

console.log('Building the player ...');
await buildPages();
// It takes the place of the work that is packaged with the player.
work.id = environment.work.project_id;
work.version = environment.work.w_ver;
publishTo(settings.folders['/resource/'], work);
settings.works[1] = detailOf(work);
const { url } = await serve();
console.log(`${work.name} is at ${url}`);
console.log(`The host alone, without a work: ${url}/?demo`);
