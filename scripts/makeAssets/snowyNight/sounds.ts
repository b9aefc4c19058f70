import { driven, knocked, loopOf, type Note, noise, pitch, sound, struck } from '../sounds';

/** A bar of a waltz: the bass, and the two notes above it. */
type Chord = readonly [bass: number, low: number, high: number];

const CHORDS = {
  Am: [-24, -9, -5],
  F: [-28, -12, -9],
  C: [-21, -5, -2],
  G: [-26, -10, -7],
  Em: [-29, -14, -10],
  E: [-29, -13, -10],
  Dm: [-19, -7, -4],
} satisfies Record<string, Chord>;

type Bar = readonly [chord: keyof typeof CHORDS, ...melody: (number | null)[]];

const LULLABY: Bar[] = [
  ['Am', 7, null, 3],
  ['F', 3, 5, 8],
  ['C', 7, null, 10],
  ['G', 5, null, null],
  ['Am', 7, null, 3],
  ['F', 12, null, 8],
  ['C', 10, 7, 3],
  ['E', 2, null, null],
  ['F', 0, 3, 8],
  ['G', 2, 5, 10],
  ['Em', 7, null, 14],
  ['Am', 15, null, 12],
  ['F', 12, 10, 8],
  ['C', 7, null, 3],
  ['Dm', 5, 8, 2],
  ['Am', 0, null, null],
  // The same once more, as somebody remembers it who is far away
  ['F', 8, null, 3],
  ['C', 10, null, 7],
  ['G', 5, 2, 5],
  ['Am', 3, null, null],
  ['F', 12, null, 8],
  ['C', 15, null, 10],
  ['Dm', 8, 5, 2],
  ['E', -1, null, null],
  ['Am', 3, 7, 12],
  ['F', 12, null, 8],
  ['C', 10, null, 3],
  ['G', 5, null, 2],
  ['F', 0, 3, 5],
  ['Em', 2, null, 7],
  ['Dm', 5, 2, -1],
  ['Am', 0, null, null],
];

/** For two at the stove: it goes up and down like somebody who tells something. */
const HEARTH: Bar[] = [
  ['C', 3, 7, 10],
  ['Am', 12, null, 10],
  ['F', 8, 7, 5],
  ['G', 7, null, null],
  ['C', 3, 7, 10],
  ['Em', 14, null, 10],
  ['F', 12, 10, 8],
  ['C', 10, null, null],
  ['Am', 7, 10, 12],
  ['Em', 10, null, 7],
  ['F', 8, null, 5],
  ['C', 7, null, 3],
  ['Dm', 5, 8, 12],
  ['G', 10, null, 5],
  ['F', 8, 7, 5],
  ['C', 3, null, null],
  ['F', 12, null, 15],
  ['G', 14, null, 10],
  ['Am', 12, 10, 7],
  ['Em', 7, null, null],
  ['F', 8, 10, 12],
  ['C', 10, 7, 3],
  ['G', 5, null, 2],
  ['C', 3, null, null],
];

const MORNING: Bar[] = [
  ['C', 7, 10, 15],
  ['G', 14, 10, 5],
  ['Am', 12, 7, 3],
  ['F', 8, null, 12],
  ['C', 10, 7, 3],
  ['F', 8, 5, 3],
  ['G', 2, 5, 10],
  ['C', 3, null, null],
  ['C', 15, 14, 15],
  ['Am', 12, null, 7],
  ['F', 8, 12, 15],
  ['G', 17, null, 14],
  ['F', 12, 8, 5],
  ['C', 7, 10, 7],
  ['G', 5, 2, 5],
  ['C', 3, null, null],
];

/** Music lies below all that happens. */
const QUIET = 0.6;

/** A music box that plays a waltz. Its notes ring on into the next round, so that the loop has no seam. */
function musicBox(bars: readonly Bar[], beat: number): Buffer {
  const seconds = bars.length * 3 * beat;
  const notes: Note[] = bars.flatMap(([chord, ...melody], bar) => {
    const start = bar * 3 * beat;
    const [bass, low, high] = CHORDS[chord];
    const sung = melody.flatMap((tone, at) =>
      tone === null ? [] : [{ start: start + at * beat, tone: tone + 12, level: 0.2, decay: 2.2 }],
    );
    return [
      ...sung,
      { start, tone: bass, level: 0.2, decay: 1.6 },
      { start: start + beat, tone: low, level: 0.08, decay: 2.4 },
      { start: start + beat, tone: high, level: 0.08, decay: 2.4 },
      { start: start + 2 * beat, tone: high, level: 0.07, decay: 2.4 },
    ];
  });
  return loopOf(
    seconds,
    notes,
    (time, { tone, level, decay }) => struck(time, pitch(tone), decay, 2) * level * QUIET,
  );
}

const knocks = (times: readonly number[], level: number) =>
  sound(1, time => driven(times.reduce((sum, start) => sum + knocked(time - start), 0) * level));

/** Air that swells and dies away. */
function gust(seconds: number, share: number, level: (time: number) => number): Buffer {
  const air = noise(11, share);
  return sound(seconds, time => air() * level(time));
}

/** The sounds of the snowy night by their files. */
export const sounds = (): Record<string, Buffer> => ({
  'lullaby.mp3': musicBox(LULLABY, 0.62),
  'hearth.mp3': musicBox(HEARTH, 0.7),
  'morning.mp3': musicBox(MORNING, 0.44),
  'knock.mp3': knocks([0, 0.25, 0.5], 2.2),
  'soft-knock.mp3': knocks([0, 0.34], 0.5),
  'bell.mp3': sound(2.4, time => struck(time, 523, 1.9) * 0.22 + struck(time, 784, 2.6) * 0.1),
  // Two bells that a clapper strikes in turn, twice
  'telephone.mp3': sound(2.2, time => {
    const own = time % 1.1;
    const strikes = Math.floor(Math.min(own, 0.6) * 22);
    return struck(own - strikes / 22, strikes % 2 ? 1180 : 1320, 7) * 0.2;
  }),
  'wind.mp3': gust(
    3,
    0.062,
    time => 1.3 * Math.sin((Math.PI * time) / 3) ** 2 * (0.8 + 0.2 * Math.sin(time * 9)),
  ),
  'wings.mp3': gust(
    1.4,
    0.106,
    time => 1.7 * Math.max(0, Math.sin(time * 4.5 * Math.PI)) ** 2 * (1 - time / 1.4),
  ),
  'paper.mp3': gust(0.34, 0.5, time => 0.22 * Math.sin((Math.PI * time) / 0.34) ** 2),
  'refused.mp3': sound(0.3, time => struck(time, 330, 26, 2) * 0.26 + struck(time - 0.12, 294, 26, 2) * 0.26),
  'wipe.mp3': sound(
    0.3,
    time => Math.sin(time * (900 + time * 1900) * 2 * Math.PI) * 0.09 * Math.sin((Math.PI * time) / 0.3),
  ),
  'stamp.mp3': sound(0.4, time => struck(time, 84, 22) * 0.5 + knocked(time) * 0.5),
});
