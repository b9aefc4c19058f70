import { chance } from './draw';
import { mp3 } from './mp3';

/** The sound at a moment in seconds, from -1 to 1. */
type Wave = (time: number) => number;

/** Samples a second of all that is made here. */
export const RATE = 22050;

/** A sound file of one channel. */
export function sound(seconds: number, wave: Wave): Buffer {
  const samples = new Float32Array(Math.round(seconds * RATE));
  for (let at = 0; at < samples.length; at++) samples[at] = Math.max(-1, Math.min(1, wave(at / RATE)));
  return mp3(samples, RATE);
}

/** Noise without its high part; the smaller the share of each new sample, the duller. */
export function noise(seed: number, share: number): () => number {
  const random = chance(seed);
  let level = 0;
  return () => {
    level += (random() * 2 - 1 - level) * share;
    return level;
  };
}

/** Half tones above the A of 440 Hz. */
export const pitch = (tone: number) => 440 * 2 ** (tone / 12);

/** Something that was struck: its overtones die away sooner. */
export function struck(time: number, hertz: number, decay: number, overtone = 2.76): number {
  if (time < 0) return 0;
  const angle = time * hertz * 2 * Math.PI;
  return (
    Math.exp(-time * decay) * Math.sin(angle) +
    0.35 * Math.exp(-time * decay * 2.5) * Math.sin(angle * overtone)
  );
}

/** A knuckle on a door. Small loudspeakers leave out all but the clatter of its panel, so that has to carry it. */
export const knocked = (time: number) =>
  struck(time, 150, 26) * 0.4 + struck(time, 440, 17, 2.3) * 0.7 + struck(time, 980, 40) * 0.45;

/** Makes a sound louder than its peaks would allow. */
export const driven = (level: number) => Math.tanh(level);

/** A note of a melody; its tone counts half tones. */
export interface Note {
  start: number;
  tone: number;
  level: number;
  decay: number;
}

/** After so many seconds nothing is heard of a note. */
const LONGEST_NOTE = 4;

/**
 * Music that goes on for ever. Its notes ring on into the next round, so that the loop has no seam. An instrument says
 * how a note sounds so long after its beginning.
 */
export function loopOf(
  seconds: number,
  notes: readonly Note[],
  instrument: (time: number, note: Note) => number,
): Buffer {
  const samples = new Float32Array(Math.round(seconds * RATE));
  for (const note of notes) {
    const first = Math.round(note.start * RATE);
    for (let at = 0; at < LONGEST_NOTE * RATE; at++) {
      const time = at / RATE;
      // A soft beginning: without it each note clicks.
      const attack = Math.min(1, time * 250);
      samples[(first + at) % samples.length] += instrument(time, note) * attack;
    }
  }
  return mp3(samples, RATE, true);
}

/** Two curtains of a camera's shutter, one after the other. */
function makeShutter(): Buffer {
  const hiss = noise(5, 0.8);
  const click = (time: number) => (time < 0 ? 0 : Math.exp(-time * 90));
  return sound(0.3, time => hiss() * (click(time - 0.01) + 0.8 * click(time - 0.12)) * 0.9);
}

/** The jet engines, heard in the cabin: dull noise with a hum in it. */
function makeEngine(): Buffer {
  const seconds = 14;
  const rumble = noise(7, 0.026);
  return sound(seconds, time => {
    const edge = Math.min(1, time, (seconds - time) / 2);
    const hum = Math.sin(time * 2 * Math.PI * 92) * 0.07 + Math.sin(time * 2 * Math.PI * 138.5) * 0.04;
    return (rumble() * 3.65 + hum) * edge;
  });
}

/** "Caw, caw, caw": a rough tone that falls. */
function makeCrowCall(): Buffer {
  const rough = noise(3, 0.27);
  let phase = 0;
  return sound(2.1, time => {
    const own = (time % 0.7) / 0.42;
    if (own >= 1) return 0;
    phase += (620 - 190 * own) / RATE;
    const buzz = (phase % 1) * 2 - 1;
    const body = buzz * 0.55 + Math.sin(phase * 4 * Math.PI) * 0.25 + rough() * 1.05 * Math.abs(buzz);
    return body * Math.sin(Math.PI * Math.sqrt(own)) * 0.7;
  });
}

/** A soft note that dies away. */
const note = (time: number, hertz: number, decay = 14) =>
  time < 0 ? 0 : Math.exp(-time * decay) * Math.min(1, time * 300) * Math.sin(time * hertz * 2 * Math.PI);

/** Three notes upwards, as cards are laid out. */
function makeOptionsIn(): Buffer {
  return sound(0.6, time => (note(time, 660) + note(time - 0.07, 880) + note(time - 0.14, 990)) * 0.2);
}

/** A drop that leaves upwards. */
function makeMessageSent(): Buffer {
  let phase = 0;
  return sound(0.22, time => {
    phase += (520 + 2600 * Math.min(time, 0.12)) / RATE;
    return Math.sin(phase * 2 * Math.PI) * Math.exp(-time * 24) * Math.min(1, time * 300) * 0.32;
  });
}

/** Two drops on glass, the second one higher. */
function makeMessageReceived(): Buffer {
  return sound(0.5, time => (note(time, 784, 18) + 0.9 * note(time - 0.09, 1175, 13)) * 0.24);
}

/** A fingertip on wood. */
export const click = sound(0.15, time => note(time, 420, 55) * 0.4 + note(time, 190, 40) * 0.35);
export const optionsIn = makeOptionsIn();
export const messageSent = makeMessageSent();
export const messageReceived = makeMessageReceived();
export const shutter = makeShutter();
export const engine = makeEngine();
export const crowCall = makeCrowCall();
