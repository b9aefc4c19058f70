import { parseArgs } from 'node:util';
import { ScriptAuthor } from '../tests/sceneScripts/ScriptAuthor';
import { ScriptCheck } from '../tests/sceneScripts/ScriptCheck';
import { scriptText } from '../tests/sceneScripts/scriptText';

const USAGE = `npm run scenes -- 500             tries saves of so many new works with scripts in their scenes
                  --from 1        begins with this seed in place of a new one`;

const MOMENTS = 12;
const DAMAGES = 2;

const { values, positionals } = parseArgs({ allowPositionals: true, options: { from: { type: 'string' } } });
const count = Number(positionals[0] ?? 200);
const from = Number(values.from ?? (Math.floor(Date.now() / 1000) % 1_000_000) * 1000);
if (!(count > 0 && from >= 0)) {
  console.log(USAGE);
  process.exit(1);
}

/** The shortest scripts that fail: the easiest ones to understand. */
let shortest: string | undefined;
let failed = 0;
console.error = () => {};
for (let seed = from; seed < from + count; seed++) {
  const author = new ScriptAuthor(seed);
  const data = author.writeScenes();
  const check = new ScriptCheck(data, author);
  const failure = (await check.tryLoads(MOMENTS)) ?? (await check.tryDamage(DAMAGES));
  if (!failure) continue;
  failed++;
  const text = `${scriptText(data)}\n\nseed ${seed}: ${failure}`;
  if (!shortest || text.length < shortest.length) shortest = text;
}
if (shortest) console.log(shortest);
console.log(`${count - failed} of ${count} works came back from every save as they were left`);
process.exit(failed === 0 ? 0 : 1);
