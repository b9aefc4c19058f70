import { availableParallelism } from 'node:os';
import { parseArgs } from 'node:util';
import { Author } from '../tests/stories/Author';
import { modes } from '../tests/stories/modes';
import { ReaderPool } from '../tests/stories/ReaderPool';
import type { Report, Task } from '../tests/stories/readerProcess';
import { type Story, sourceOf } from '../tests/stories/Story';
import { shorterForms } from '../tests/stories/shorten';

const USAGE = `npm run stories -- 200               reads so many new stories
npm run stories -- --seed 17         reads one alone, and tells its failure as shortly as it can
                   --from 1          begins with this seed in place of a new one
                   --mode chat       tells all of them in that mode alone
                   --workers 4       reads in so many processes`;

const READER = new URL('../tests/stories/readerProcess.ts', import.meta.url);
const MOMENTS = 12;
/** A story that is cut shorter is tried more thoroughly, since its moments move. */
const MORE_MOMENTS = 24;
/** How long a story is cut shorter, in milliseconds. */
const PATIENCE = 90_000;
const MOST_WORKERS = 8;

/** "picture", "values", "path": what went wrong, without the details. */
const kindOf = ({ differences }: Report) => differences[0].split(/[.:,]/, 1)[0];

async function readMany(pool: ReaderPool<Task>, count: number, first: number): Promise<boolean> {
  const seeds = Array.from({ length: count }, (_, at) => first + at);
  const failed: number[] = [];
  await Promise.all(
    seeds.map(async seed => {
      const failure = await pool.check({ story: new Author(seed, told).write(), moments: MOMENTS });
      if (!failure) return;
      failed.push(seed);
      console.log(`${seed}: ${failure.moment}: ${failure.differences[0].slice(0, 200)}`);
    }),
  );
  console.log(`${count - failed.length} of ${count} stories came back from every save as they were left`);
  if (failed.length > 0) console.log(`To see one alone: npm run stories -- --seed ${failed[0]}`);
  return failed.length === 0;
}

/** Cuts a story shorter for as long as it fails in the same way, or until the time is up. */
async function shorten(pool: ReaderPool<Task>, story: Story, failure: Report): Promise<[Story, Report]> {
  const end = Date.now() + PATIENCE;
  const withHurry = failure.moment.includes('hurry');
  const moments = failure.moment.startsWith('with patience') ? 0 : MORE_MOMENTS;
  let [short, report] = [story, failure];
  let forms = shorterForms(story);
  while (forms.length > 0 && Date.now() < end) {
    const some = forms.splice(0, pool.size);
    const found = await Promise.all(some.map(form => pool.check({ story: form.story, moments, withHurry })));
    const at = found.findIndex(each => each && kindOf(each) === kindOf(failure));
    if (at < 0) continue;
    short = some[at].story;
    report = found[at]!;
    // Larger cuts have been tried.
    forms = shorterForms(short).filter(({ cut }) => cut <= some[at].cut);
  }
  return [short, report];
}

async function readAlone(pool: ReaderPool<Task>, seed: number): Promise<boolean> {
  const story = new Author(seed, told).write();
  const failure = await pool.check({ story, moments: MORE_MOMENTS });
  if (!failure) {
    console.log(`${seed}: every moment equals its load`);
    return true;
  }
  console.log(`${seed}: ${failure.moment}: ${failure.differences[0]}\nCutting the story shorter ...`);
  const [short, { moment, differences }] = await shorten(pool, story, failure);
  console.log(`\n${sourceOf(short)}\n\n${moment}\n  ${differences.join('\n  ')}`);
  return false;
}

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    seed: { type: 'string', multiple: true },
    from: { type: 'string' },
    mode: { type: 'string' },
    workers: { type: 'string' },
  },
});
const count = Number(positionals[0] ?? 50);
// Seconds since 1970 leave room for a thousand stories each.
const from = Number(values.from ?? (Math.floor(Date.now() / 1000) % 1_000_000) * 1000);
const told = modes.filter(({ name }) => !values.mode || name === values.mode);
const workers = Number(values.workers ?? Math.min(availableParallelism(), MOST_WORKERS));
if (!(count > 0 && workers > 0 && told.length > 0)) {
  console.log(USAGE);
  process.exit(1);
}
const pool = await ReaderPool.open<Task>(workers, READER);
let isFine = true;
if (values.seed) for (const seed of values.seed) isFine = (await readAlone(pool, Number(seed))) && isFine;
else isFine = await readMany(pool, count, from);
pool.close();
process.exit(isFine ? 0 : 1);
