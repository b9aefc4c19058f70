import { writeFileSync } from 'node:fs';
import { sound } from '../../scripts/makeAssets/sounds';

/* Makes the sounds of the snowy night: `npx tsx works/snowyNight/makeSounds.ts`. */

const write = (name: string, file: Buffer) => writeFileSync(new URL(name, import.meta.url), file);

/** Something that was struck: its overtones die away sooner. */
const struck = (time: number, pitch: number, decay: number) =>
  time < 0
    ? 0
    : Math.exp(-time * decay) * Math.sin(time * pitch * 2 * Math.PI) +
      0.35 * Math.exp(-time * decay * 2.5) * Math.sin(time * pitch * 2.76 * 2 * Math.PI);

/** Half tones above the A of 440 Hz. */
const pitch = (tone: number) => 440 * 2 ** (tone / 12);

const BEAT = 0.5;
/** Eight bars of three beats for a music box; null is a rest. */
const MELODY = [
  ...[3, 7, 10, 12, null, 10, 7, 5, 7, 3, null, null],
  ...[0, 3, 7, 10, null, 7, 5, 3, 5, -2, null, null],
];
const BASS = [-9, -5, -12, -9, -12, -5, -7, -2];

const SECONDS = MELODY.length * BEAT;
/** Notes ring on into the next round, so that the loop has no seam. */
const ring = (time: number, start: number, tone: number, decay: number) =>
  struck((time - start + SECONDS) % SECONDS, pitch(tone), decay);

write(
  'lullaby.wav',
  sound(SECONDS, 8000, time => {
    const high = MELODY.map((tone, at) => (tone === null ? 0 : ring(time, at * BEAT, tone, 2.5)));
    const low = BASS.map((tone, bar) => ring(time, bar * 3 * BEAT, tone, 1.5) * 0.6);
    return [...high, ...low].reduce((sum, level) => sum + level, 0) * 0.22;
  }),
);

write(
  'knock.wav',
  sound(
    0.9,
    11025,
    time => [0, 0.25, 0.5].reduce((sum, start) => sum + struck(time - start, 130, 45), 0) * 0.7,
  ),
);

write(
  'bell.wav',
  sound(2, 8000, time => struck(time, 620, 2.2) * 0.5),
);
