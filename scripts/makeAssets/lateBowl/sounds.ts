/*
 * Computes the music, the rain and the short effects as functions of time, and returns them as
 * buffers under their paths. For the music, bars of chords and tune become lists of timed notes,
 * which an instrument turns into a wave. The rain is made a little too long, so that its end can
 * be blended into its beginning. Effects add up struck tones and noise. A noise source is called
 * without a time, so it is made once per sound and then called once for each sample.
 */
import { chance } from '../draw';
import { mp3 } from '../mp3';
import { loopOf, type Note, noise, pitch, RATE, sound, struck } from '../sounds';

const TAU = Math.PI * 2;

// Music. Half tones count from the A of 440 Hz; three pieces share one tune.

const CHORDS = {
  F: [-28, -16, -9, -5],
  C: [-21, -14, -10, -5],
  Dm: [-31, -19, -12, -7],
  Am: [-24, -12, -9, -5],
  G: [-26, -14, -10, -7],
  Em: [-29, -17, -14, -10],
} satisfies Record<string, readonly number[]>;

/** A chord and four beats of the tune; a beat can have two notes. */
type Beat = number | null | readonly [number | null, number | null];
/**
 * The type allows any number of beats, but notesOf counts four to a bar: a fifth would sound
 * together with the next bar's first.
 */
type Bar = readonly [chord: keyof typeof CHORDS, ...tune: Beat[]];

const TUNE: Bar[] = [
  ['F', 12, [10, 7], null, 5],
  ['C', 7, null, [3, 5], null],
  ['Dm', 5, [7, 10], null, 7],
  ['Am', 3, null, null, null],
  ['F', 12, [10, 7], null, 10],
  ['C', 15, null, [12, 10], 7],
  ['G', 5, [7, 5], null, 2],
  ['C', 3, null, null, null],
];

const ANSWER: Bar[] = [
  ['Am', [0, 3], 7, null, 5],
  ['Em', 7, null, null, 2],
  ['F', [0, 3], 8, null, 7],
  ['C', 7, 3, null, null],
  ['Dm', [5, 8], 12, null, 10],
  ['Am', 12, null, [15, 12], 7],
  ['G', 10, [7, 5], null, 2],
  ['C', 3, null, null, null],
];

interface Playing {
  beat: number;
  /**
   * In half tones, so 12 is one octave up. It moves the tune only; the chords stay where they are.
   */
  octave?: number;
  /** Between the notes of a chord, in beats: at once, or one after the other. */
  spread: number;
  chordLevel: number;
  tuneLevel: number;
  decay: number;
}

function notesOf(bars: readonly Bar[], playing: Playing): { seconds: number; notes: Note[]; tune: Note[] } {
  const { beat, octave = 0, spread, chordLevel, tuneLevel, decay } = playing;
  // With a beat of 0.68 seconds and a spread of 0.5, the tones of the first chord start at 0,
  // 0.34, 0.68 and 1.02, and the second bar at 2.72. The lowest tone is the loudest.
  const notes = bars.flatMap(([chord], bar) =>
    CHORDS[chord].map(
      (tone, at): Note => ({
        start: (bar * 4 + at * spread) * beat,
        tone,
        level: chordLevel * (at ? 0.8 : 1.2),
        decay: decay * 0.7,
      }),
    ),
  );
  // A single note and a pair both become a list, and the second of a pair starts half a beat
  // later: [10, 7] on the second beat begins at 0.68 and 1.02 seconds. A null adds no note.
  const tune = bars.flatMap(([, ...beats], bar) =>
    beats.flatMap((each, at) =>
      [each]
        .flat()
        .flatMap((tone, half): Note[] =>
          tone === null
            ? []
            : [{ start: (bar * 4 + at + half / 2) * beat, tone: tone + octave, level: tuneLevel, decay }],
        ),
    ),
  );
  return { seconds: bars.length * 4 * beat, notes, tune };
}

/** A piano in a room next door. */
const piano = (time: number, { tone, level, decay }: Note) => {
  const hertz = pitch(tone);
  const tremble = 0.9 + 0.1 * Math.sin(time * 26);
  // The second string is 0.3 percent sharper, so the two drift in and out of step: about 1.3 times
  // a second at 440 Hz.
  return (
    (struck(time, hertz, decay, 2) + 0.3 * struck(time, hertz * 1.003, decay * 1.2, 3)) * level * tremble
  );
};

const box = (time: number, { tone, level, decay }: Note) => struck(time, pitch(tone), decay, 4) * level;

/** Strings that are bowed for as long as a note's decay leaves them. */
function cello(time: number, { tone, level, decay }: Note): number {
  const length = 1 / decay;
  // Past the end the second factor of swell would turn negative and the note would grow again.
  if (time > length) return 0;
  const swell = Math.min(1, time / 0.16) * Math.min(1, (length - time) / 0.28);
  const shake = 0.011 * Math.min(1, time / 0.5) * Math.sin(time * 34);
  // The vibrato is added to the angle, at most 0.2 radians. Multiplied into the pitch, it would
  // widen the longer the note lasts.
  const angle = time * pitch(tone) * TAU + shake * 18;
  let sum = 0;
  for (let part = 1; part <= 9; part++) sum += Math.sin(angle * part + part * 0.7) / part ** 1.25;
  return sum * swell * level;
}

/** Each bowed note lasts until the next one begins. */
const tied = (notes: readonly Note[], end: number): Note[] =>
  notes.map((note, at) => {
    // A rest therefore lengthens the note before it, up to 3.6 seconds. At a beat of 0.78 a
    // one-beat note lasts 0.9, and the extra 0.12 lets its fading end overlap the next note. The
    // notes have to be in order of time.
    const next = notes[at + 1]?.start ?? end;
    return { ...note, decay: 1 / Math.min(3.6, next - note.start + 0.12) };
  });

function played({ seconds, notes, tune }: ReturnType<typeof notesOf>, instrument = piano): Buffer {
  return loopOf(seconds, [...notes, ...tune], instrument);
}

function withCello(bars: readonly Bar[]): Buffer {
  const { seconds, notes, tune } = notesOf(bars, {
    beat: 0.78,
    octave: -12,
    spread: 0.5,
    chordLevel: 0.075,
    tuneLevel: 0.115,
    decay: 1.4,
  });
  // Membership goes by the object itself, so loopOf has to hand the same note objects to the
  // instrument; copies would all be played by the piano.
  const bowed = new Set(tied(tune, seconds));
  return loopOf(seconds, [...notes, ...bowed], (time, note) =>
    bowed.has(note) ? cello(time, note) : piano(time, note),
  );
}

// The rain goes on for ever: its end fades into its beginning.

function endless(seconds: number, wave: (time: number) => number): Buffer {
  const length = seconds * RATE;
  const seam = RATE;
  // One second more than needed. The first sample becomes the one that follows the last, so the
  // loop has no jump; during the next second the true beginning takes over. The square roots keep
  // the loudness of two unrelated noises even: halfway, each counts 0.71.
  const all = Float32Array.from({ length: length + seam }, (_, at) => wave(at / RATE));
  const samples = all.slice(0, length);
  for (let at = 0; at < seam; at++) {
    const way = at / seam;
    samples[at] = all[at] * Math.sqrt(way) + all[length + at] * Math.sqrt(1 - way);
  }
  return mp3(samples, RATE, true);
}

function rain(): Buffer {
  const far = noise(4, 0.12);
  const near = noise(8, 0.6);
  // Drops start anywhere in 13 seconds, not 12, because endless also asks for the extra second
  // that it blends.
  const random = chance(15);
  // Drops on the awning
  const drops = Array.from({ length: 130 }, () => ({
    start: random() * 13,
    hertz: 260 + random() * 700,
    level: 0.02 + random() * 0.06,
  }));
  return endless(12, time => {
    const close = drops.reduce(
      (sum, { start, hertz, level }) =>
        time < start || time > start + 0.12 ? sum : sum + struck(time - start, hertz, 60, 2.3) * level,
      0,
    );
    return far() * 0.62 + near() * 0.05 + close;
  });
}

/**
 * Before its turn a tone gets a negative time, so this needs struck to be silent there.
 */
const ring = (time: number, tones: readonly number[], gap: number, decay: number, level: number) =>
  tones.reduce((sum, tone, at) => sum + struck(time - at * gap, pitch(tone), decay, 3) * level, 0);

/** By their paths below "Audio/". */
export const sounds = (): Record<string, Buffer> => ({
  'BGM/awning.mp3': played(
    notesOf([...TUNE, ...ANSWER], { beat: 0.68, spread: 0.5, chordLevel: 0.09, tuneLevel: 0.15, decay: 1.5 }),
  ),
  'BGM/last-seat.mp3': played(
    notesOf(TUNE, { beat: 1.02, octave: 12, spread: 0.08, chordLevel: 0.05, tuneLevel: 0.13, decay: 1.1 }),
    box,
  ),
  'BGM/cello.mp3': withCello([...TUNE, ...ANSWER]),
  'BGS/rain.mp3': rain(),
  // Chopsticks on the rim of a bowl
  'SE/tap.mp3': sound(
    0.3,
    time => struck(time, 540, 55, 2) * 0.36 + struck(time - 0.004, 1720, 26, 1.5) * 0.12,
  ),
  'SE/back.mp3': sound(0.4, time => ring(time, [3, -4], 0.06, 16, 0.16)),
  'SE/refused.mp3': sound(0.3, time => ring(time, [-16, -18], 0.1, 26, 0.32)),
  'SE/message.mp3': sound(0.5, time => ring(time, [15, 20], 0.07, 12, 0.13)),
  // Stoneware on wood
  'SE/bowl.mp3': sound(
    0.7,
    time =>
      struck(time, 130, 40) * 0.5 +
      struck(time - 0.008, 1480, 17, 1.6) * 0.13 +
      struck(time, 2230, 24, 1.4) * 0.07,
  ),
  'SE/coins.mp3': sound(1, time =>
    [0, 0.09, 0.2, 0.27, 0.42, 0.6].reduce(
      (sum, start, at) => sum + struck(time - start, 3100 + at * 230, 20, 1.7) * 0.17,
      0,
    ),
  ),
  'SE/car.mp3': (() => {
    const air = noise(6, 0.3);
    return sound(0.8, time => struck(time, 74, 15) * 0.5 + air() * Math.exp(-time * 28) * 0.42);
  })(),
  'SE/switch.mp3': sound(
    0.2,
    time => struck(time, 900, 80, 2.7) * 0.55 + struck(time - 0.03, 620, 80, 2) * 0.46,
  ),
  // A few strokes on a form
  'SE/pen.mp3': (() => {
    const paper = noise(23, 0.7);
    const strokes = [0, 0.13, 0.24, 0.42, 0.53];
    return sound(0.7, time => {
      // The latest stroke that has begun. Each is half a sine wave of 0.09 seconds, and the paper
      // is silent from there to the next one.
      const stroke = Math.max(0, ...strokes.filter(start => time >= start));
      return paper() * Math.sin(Math.PI * Math.min(1, (time - stroke) / 0.09)) * 0.26;
    });
  })(),
  'SE/pour.mp3': (() => {
    const water = noise(9, 0.35);
    return sound(1.7, time => {
      const swell = Math.sin((Math.PI * time) / 1.7);
      // Here the wobble is multiplied by time, so the pitch swings further the longer it pours.
      const bubble = Math.sin(time * (300 + 160 * Math.sin(time * 31)) * TAU * 0.35);
      return (water() * 0.36 + bubble * 0.04) * swell;
    });
  })(),
  'SE/wash.mp3': (() => {
    const water = noise(19, 0.5);
    return sound(2.6, time => {
      // Fades in over a quarter of a second and out over the last 0.7. The 2.6 has to match the
      // length above.
      const swell = Math.min(1, time * 4) * Math.min(1, (2.6 - time) * 1.4);
      const plates = [0.6, 1.2, 1.9].reduce(
        (sum, start) => sum + struck(time - start, 1650, 22, 1.5) * 0.08,
        0,
      );
      return water() * (0.19 + 0.07 * Math.sin(time * 13)) * swell + plates;
    });
  })(),
  // A bowl on a stone floor: the blow, then its pieces
  'SE/shards.mp3': (() => {
    const blow = noise(29, 0.8);
    const random = chance(31);
    // The first five pieces follow the blow 12 milliseconds apart and equally loud. The other
    // eleven scatter between 0.06 and 0.56 seconds, mostly softer, which leaves them half a second
    // to ring out.
    const pieces = Array.from({ length: 16 }, (_, at) => ({
      start: at < 5 ? at * 0.012 : 0.06 + random() * 0.5,
      hertz: 1500 + random() * 3200,
      level: at < 5 ? 0.22 : 0.16 * random() + 0.05,
    }));
    return sound(1.1, time => {
      const ringing = pieces.reduce(
        (sum, { start, hertz, level }) => sum + struck(time - start, hertz, 26, 1.6) * level,
        0,
      );
      return blow() * Math.exp(-time * 45) * 0.9 + struck(time, 190, 38) * 0.45 + ringing;
    });
  })(),
  'SE/hammer.mp3': sound(1.9, time =>
    [0, 0.42, 0.84, 1.2].reduce((sum, start) => sum + struck(time - start, 240, 32, 3.3) * 0.55, 0),
  ),
});
