import { serve } from '../platform/serve';
import { buildPages } from './build';

console.log('Building the player ...');
await buildPages();
const { url } = await serve();
console.log(`The player is at ${url}`);
console.log(`Its host alone, without a work: ${url}/?demo`);
