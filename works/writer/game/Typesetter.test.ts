/*
 * Turns parts of a story into events, lets the typesetter of a real game break their texts, and
 * looks at single arguments of the result. A line break in them is a backslash and an "n", two
 * signs, not a real new line.
 */
import { expect, it } from 'vitest';
import { choose } from './flow';
import { Game } from './Game';
import { says } from './lines';
import { type GamePart, toEvents } from './script';

const game = new Game('Lighthouse');
const set = (part: GamePart) => game.typesetter.set(toEvents(part)).map(({ argv }) => argv);

const STEPS = 'Two hundred steps, and the lamp has gone out, and nobody says why. ';

it('breaks lines between words, and goes on in the same box and colour where they fill it', () => {
  // Five lines in a box that holds three make two events; the second repeats the colour but not
  // the voice, which would otherwise play again.
  const pages = set(says('Mei', `\\c[255,0,0]${STEPS.repeat(5)}`, { voice: 7 }));
  expect(pages.map(argv => argv[0])).toEqual(['Mei', 'Mei']);
  expect(pages.map(argv => argv[18])).toEqual(['7', '']);
  const lines = pages.map(argv => argv[2].split('\\n'));
  expect(lines.map(({ length }) => length)).toEqual([3, 2]);
  expect(lines.every(([first]) => first.startsWith('\\c[255,0,0]'))).toBe(true);
  // Each break took the place of one space, so joining with spaces gives back the whole text.
  const told = lines.flat().join(' ').replaceAll('\\c[255,0,0]', '');
  expect(told).toBe(STEPS.repeat(5));
});

// "C:\new" holds the signs of a line break, so its backslash becomes a look-alike, while real
// codes stay. The 38th ideograph moves down with its full stop, which so doesn't begin a line.
it.each<[string, GamePart, argument: number, text: string]>([
  ['a short line is told as it stands', '　　Two \n lines.', 2, '　　Two \\n lines.'],
  ['every sign is shown', 'C:\\train\\new, yes/no', 2, 'C:\ufe68train\ufe68new, yes\u2044no'],
  ['codes stay', 'One\\w[10], two\\=', 2, 'One\\w[10], two\\='],
  ['ideographs keep their marks', `${'很'.repeat(38)}。`, 2, `${'很'.repeat(37)}\\n很。`],
  [
    'a long option has two lines',
    choose({ 'Climb the stairs with a lamp in your hand, and hope': [] }),
    0,
    'Climb the stairs with a lamp in your\\nhand, and hope',
  ],
  ['a long name has a plate of its own', says('The keeper of the lighthouse', 'Hm.'), 16, 'plain-name-'],
])('%s', (_what, part, argument, text) => {
  expect(set(part)[0][argument]).toContain(text);
});

it('leaves a drawn face the room that it takes on the screen, whatever its own units are', () => {
  const face = '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90" viewBox="0 0 900 900"/>';
  // The path has to be the folder plus the name given as `face`, or the face counts as 0 wide.
  const { typesetter } = new Game('Lighthouse', { files: { 'Graphics/Face/mei.svg': face } });
  const [{ argv }] = typesetter.set(toEvents(says('Mei', STEPS, { face: 'mei.svg' })));
  expect(argv[2].split('\\n')).toHaveLength(1);
});
