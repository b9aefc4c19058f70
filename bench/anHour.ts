import type { Stage } from '../tests/kit/Stage';

const HOUR = 60 * 60 * 60;
/** Code and caches settle first. */
const WARM_UP = HOUR / 6;
const MEGABYTE = 2 ** 20;

/** In an hour of auto-play, for a talk whose rounds take less than half a minute. */
export const LEAST_ROUNDS = 120;

/** Runs an hour of frames; answers how many megabytes it leaves behind. */
export async function growthInAnHour(stage: Stage): Promise<number> {
  const before = await usedMemory(stage, WARM_UP);
  return (await usedMemory(stage, HOUR)) - before;
}

async function usedMemory(stage: Stage, frames: number): Promise<number> {
  await stage.frames(frames);
  // The stage remembers all that was logged and requested; a player doesn't.
  stage.machine.lines.length = 0;
  stage.machine.network.requests.length = 0;
  globalThis.gc!();
  return process.memoryUsage().heapUsed / MEGABYTE;
}
