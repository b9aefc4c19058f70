import { driven, knocked, loopOf, type Note, noise, pitch, RATE, sound, struck } from '../sounds';

/** A horn that is blown by mouth: many overtones, and a little air. The duller, the fewer of them come through. */
function blown(breaths: readonly number[], hertz: number, overtones: number): Buffer {
  const air = noise(13, 0.2);
  const pause = 0.25;
  let phase = 0;
  return sound(
    breaths.reduce((sum, breath) => sum + breath + pause, 0),
    time => {
      let own = time;
      let breath = 0;
      while (own >= breaths[breath] + pause) own -= breaths[breath++] + pause;
      const left = breaths[breath] - own;
      if (left <= 0) return 0;
      const swell = Math.min(1, own / 0.2) * Math.min(1, left / 0.4);
      // It slides up to its tone, and sinks when the breath ends.
      const bend = 1 - 0.09 * Math.exp(-own * 9) - 0.05 * Math.max(0, 1 - left / 0.5);
      phase += (hertz * bend * 2 * Math.PI) / RATE;
      let tone = 0;
      for (let at = 1; at <= overtones; at++) tone += Math.sin(phase * at + at) / at ** 0.9;
      return driven((tone * (1 + 0.06 * Math.sin(own * 33)) + air() * 0.7) * swell * 0.4);
    },
  );
}

/** What a line sounds like while somebody walks to the telephone. */
const tone = (time: number, hertz: number) => Math.sin(time * hertz * 2 * Math.PI) * 0.13;

type Chord = readonly number[];

/** An electric piano: warm, with a shimmer that goes to and fro. */
const piano = (time: number, { tone: half, level, decay }: Note) =>
  struck(time, pitch(half), decay, 3) * level * 0.7 * (0.86 + 0.14 * Math.sin(time * 30));

/** A toy piano, as in every kindergarten. */
const toy = (time: number, { tone: half, level, decay }: Note) =>
  struck(time, pitch(half), decay, 4.1) * level * 0.7;

// Half tones from the A of 440 Hz. Slow and wide, like something that crosses a river.
const CROSSING: [Chord, ...(number | null)[]][] = [
  [[-28, -16, -9, -5], 7, null, null, 3],
  [[-28, -16, -9, -5], null, 2, 3, null],
  [[-26, -14, -10, -5], 5, null, null, 2],
  [[-26, -14, -10, -5], null, null, -2, null],
  [[-24, -12, -9, -5], 3, null, null, 7],
  [[-24, -12, -9, -5], null, 10, 7, null],
  [[-21, -9, -5, -2], 3, null, null, null],
  [[-19, -7, -4, 0], null, 0, 2, null],
];

const SCRIBBLE: [Chord, ...(number | null)[]][] = [
  [[-21, -9], 7, 10, 7, 3],
  [[-14, -10], 5, null, 5, null],
  [[-21, -9], 7, 10, 15, 10],
  [[-14, -10], 14, null, 10, null],
  [[-16, -9], 12, 12, 8, 12],
  [[-21, -9], 10, null, 7, null],
  [[-14, -10], 5, 7, 5, 2],
  [[-21, -9], 3, null, null, null],
];

/** A melody over its chords, four beats a bar. */
function melody(bars: typeof CROSSING, beat: number, octave: number, sung: number, decay: number) {
  const notes = bars.flatMap(([chord, ...tones], bar): Note[] => [
    ...chord.map((low, at) => ({
      start: (bar * 4 + at * 0.06) * beat,
      tone: low,
      level: 0.11,
      decay: decay * 0.7,
    })),
    ...tones.flatMap((high, at) =>
      high === null ? [] : [{ start: (bar * 4 + at) * beat, tone: high + octave, level: sung, decay }],
    ),
  ]);
  return { seconds: bars.length * 4 * beat, notes };
}

const crossing = melody(CROSSING, 0.92, 0, 0.15, 1.3);
const scribble = melody(SCRIBBLE, 0.36, 12, 0.2, 5);

/** The sounds of the last ferry by their files. */
export const sounds = (): Record<string, Buffer> => ({
  'river.mp3': loopOf(crossing.seconds, crossing.notes, piano),
  'toy-piano.mp3': loopOf(scribble.seconds, scribble.notes, toy),
  'horn.mp3': blown([3.6], 116, 9),
  'horn-twice.mp3': blown([0.5, 0.6], 116, 9),
  // Through two towels and a sock
  'horn-muffled.mp3': blown([2.2], 98, 3),
  'ringing.mp3': sound(3.4, time => (time < 1 || time > 2.4 ? tone(time, 450) : 0)),
  'hang-up.mp3': sound(1.6, time => (time % 0.7 < 0.35 ? tone(time, 450) : 0)),
  'tap.mp3': sound(0.12, time => struck(time, 620, 60, 2) * 0.28),
  'open.mp3': sound(0.42, time => struck(time, 392, 14, 2) * 0.2 + struck(time - 0.07, 587, 12, 2) * 0.22),
  'coin.mp3': sound(0.5, time => struck(time, 1568, 14, 2) * 0.2 + struck(time - 0.08, 2093, 9, 2) * 0.2),
  'refused.mp3': sound(0.26, time => struck(time, 392, 26, 2) * 0.26 + struck(time - 0.1, 349, 26, 2) * 0.26),
  'switch.mp3': sound(
    0.1,
    time => struck(time, 1050, 90, 2.7) * 0.3 + struck(time - 0.025, 700, 90, 2) * 0.2,
  ),
  'asleep.mp3': sound(
    1.9,
    time =>
      [3, 0, -5, -9].reduce((sum, tone, at) => sum + struck(time - at * 0.16, pitch(tone), 2.6, 3), 0) * 0.16,
  ),
  'knock.mp3': sound(0.8, time => driven((knocked(time) + knocked(time - 0.22)) * 1.1)),
  'buzz.mp3': sound(0.9, time =>
    time % 0.45 < 0.26 ? Math.sign(Math.sin(time * 150 * 2 * Math.PI)) * 0.2 * Math.sin(time * 40) : 0,
  ),
});
