/*
 * Writes works from consecutive seeds, checks them one after another with checkGame, and goes on
 * after a failure. Of the failing ones it prints just the shortest text, with its seed, moment and
 * differences. The exit code is 0 if none failed, else 1.
 */
import { parseArgs } from 'node:util';
import { GameAuthor } from '../tests/games/GameAuthor';
import { checkGame } from '../tests/games/GameCheck';
import { sourceOf } from '../tests/stories/Story';

const USAGE = `npm run games -- 50               reads so many new works in one file, and loads them where they were left
                 --from 1         begins with this seed in place of a new one`;

const MOMENTS = 12;

const { values, positionals } = parseArgs({ allowPositionals: true, options: { from: { type: 'string' } } });
const count = Number(positionals[0] ?? 50);
/**
 * Each second has a start of its own, 1000 seeds after the last, so runs of up to 1000 works begun
 * in neighbouring seconds share none.
 */
const from = Number(values.from ?? (Math.floor(Date.now() / 1000) % 1_000_000) * 1000);
// Put as a negation so that NaN from a mistyped number ends here too.
if (!(count > 0 && from >= 0)) {
  console.log(USAGE);
  process.exit(1);
}

// The player of each work puts its own console in place.
const { log } = console;
/** The shortest work that fails: the easiest one to understand. */
let shortest: string | undefined;
let failed = 0;
for (let seed = from; seed < from + count; seed++) {
  const author = new GameAuthor(seed);
  const story = author.write();
  const failure = await checkGame(story, author.options, MOMENTS);
  if (!failure) continue;
  failed++;
  const text = `${sourceOf(story)}\n\nseed ${seed}: ${failure.moment}\n  ${failure.differences.join('\n  ')}`;
  if (!shortest || text.length < shortest.length) shortest = text;
}
if (shortest) log(shortest);
log(`${count - failed} of ${count} works came back from every save as they were left`);
process.exit(failed === 0 ? 0 : 1);
