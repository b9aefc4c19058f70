import { availableParallelism } from 'node:os';
import { parseArgs } from 'node:util';
import type { Task } from '../tests/restless/restlessProcess';
import { sampleWorks } from '../tests/restless/sampleWorks';
import { ReaderPool } from '../tests/stories/ReaderPool';

const USAGE = `npm run restless -- 100             lets so many new readers tap wherever they like
                    --from 17       begins with this reader in place of a new one
                    --work lastFerry  has all of them read that sample
                    --steps 1000    lets them read for longer
                    --workers 4     reads in so many processes`;

const READER = new URL('../tests/restless/restlessProcess.ts', import.meta.url);
const MOST_WORKERS = 8;

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    from: { type: 'string' },
    work: { type: 'string' },
    steps: { type: 'string' },
    workers: { type: 'string' },
  },
});
const count = Number(positionals[0] ?? 50);
const from = Number(values.from ?? (Math.floor(Date.now() / 1000) % 1_000_000) * 1000);
const steps = Number(values.steps ?? 300);
const workers = Number(values.workers ?? Math.min(availableParallelism(), MOST_WORKERS));
const works = Object.keys(sampleWorks).filter(name => !values.work || name === values.work);
if (!(count > 0 && from >= 0 && steps > 0 && workers > 0 && works.length > 0)) {
  console.log(USAGE);
  process.exit(1);
}
const pool = await ReaderPool.open<Task>(workers, READER);
let failed = 0;
await Promise.all(
  Array.from({ length: count }, async (_, at) => {
    const seed = from + at;
    const work = works[seed % works.length];
    const report = await pool.check({ work, seed, steps });
    if (!report) return;
    failed++;
    console.log(`${seed}, ${work}: ${report.moment}\n  ${report.differences.join('\n  ')}\n`);
  }),
);
pool.close();
console.log(`${count - failed} of ${count} restless readers found everything as they had left it`);
process.exit(failed === 0 ? 0 : 1);
