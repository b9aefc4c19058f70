// Reads for `npm run restless`, one reader after another, in a process of its own.
import { keepPictures } from '../stories/keepPictures';
import type { Report } from '../stories/readerProcess';
import { RestlessReader } from './RestlessReader';
import { sampleWorks } from './sampleWorks';

export interface Task {
  /** The name of a sample work. */
  work: string;
  seed: number;
  steps: number;
}

async function read({ work, seed, steps }: Task): Promise<Report | null> {
  const trouble = await new RestlessReader(sampleWorks[work], seed).read(steps);
  if (!trouble) return null;
  const { circumstances, steps: last, what, pictures, size } = trouble;
  const files = keepPictures(`restless-${seed}`, pictures, size);
  return { moment: `${circumstances}\n  ${last.join(' | ')}`, differences: [...what, ...files] };
}

process.on('message', async (task: Task) => {
  process.send!(await read(task));
});
