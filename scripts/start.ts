import { serve } from '../platform/serve';
import { settings } from '../platform/settings';
import { snowyNight } from '../works/snowyNight';
import { publishTo } from '../works/writer/publish';
import { buildPages } from './build';

console.log('Building the player ...');
await buildPages();
publishTo(settings.folders['/resource/'], snowyNight);
const { url } = await serve();
console.log(`The player is at ${url}`);
console.log(`Its host alone, without a work: ${url}/?demo`);
