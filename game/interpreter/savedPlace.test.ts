import { expect, it } from 'vitest';
import { eventsOf } from '../../tests/kit/game/gameStory';
import { choose, pause, repeatForever } from '../../works/writer/game/flow';
import type { GamePart } from '../../works/writer/game/script';
import { findPlace, savedEvent } from './savedPlace';

const asked = choose({ Go: ['Gone.', pause(1)], Stay: ['Stayed.', pause(1)] });
const askedMore = choose({ Go: ['Gone.', pause(1)], Stay: ['Stayed.', pause(1)], Sing: 'La.' });

const ask = ({ Argv }: { Argv: readonly string[] }) => (Argv[0] === 'Go' ? 'Go?' : Argv[2]);

it.each<[what: string, before: GamePart, stood: string, after: GamePart, stands: string]>([
  ['lines have come above', ['A', 'B', 'C'], 'B', ['X', 'Y', 'A', 'B', 'C'], 'B'],
  ['lines above a last choice are gone', ['A', 'B', 'C', asked], 'Go?', ['C', asked], 'Go?'],
  ['a choice has come above', ['A', 'B'], 'B', [asked, 'A', 'B'], 'B'],
  ['his line is in a loop now', ['A', 'B'], 'B', repeatForever('A', 'B'), 'B'],
  ['his line has another text', ['A', 'B', 'C'], 'B', ['A', 'Bee', 'C'], 'Bee'],
  ['his line is gone', ['A', 'B', 'C'], 'B', ['A', 'C'], 'C'],
  ['his line is gone, the last one', ['A', 'B', 'C'], 'C', ['A', 'B'], 'B'],
  ['his line is gone, the last one, below a choice', ['A', asked, 'C'], 'C', ['A', asked], 'Go?'],
  [
    'his choice has another option, and less above it',
    ['A', 'B', 'C', asked],
    'Go?',
    ['C', askedMore],
    'Go?',
  ],
  [
    'one of two equal lines is gone',
    ['A', '...', 'B', 'C', 'D', '...'],
    '...',
    ['A', 'B', 'C', 'D', '...'],
    'B',
  ],
  ['his choice has another option, and more above it', ['A', asked], 'Go?', ['A', 'B', 'C', askedMore], 'B'],
  ['his line is gone, and one above a choice, too', ['A', 'B', 'C', asked], 'B', [asked], 'Go?'],
  ['all lines are others', ['A', 'B', 'C'], 'C', [pause(1), pause(2)], ''],
])('a reader goes on near his place when %s', (_what, before, stood, after, stands) => {
  const [old, present] = [before, after].map(part => eventsOf(part));
  const place = old.findIndex(event => ask(event) === stood);
  const saved = JSON.parse(JSON.stringify(savedEvent(old, place)));
  expect(findPlace(old, place, saved)).toBe(place);
  expect(ask(present[findPlace(present, place, saved)]) ?? '').toBe(stands);
});

const DAY = ['Dawn.', '...', 'Noon.', 'Rain.', '...', 'Dusk.', '...'];
/** Longer than what a save notes of its surroundings. */
const TALE = Array.from({ length: 40 }, (_, at) => `Verse ${at}.`);

it.each<[what: string, before: GamePart, place: number, after: GamePart, stands: number]>([
  ['more have come above', DAY, 4, ['...', 'Night.', '...', DAY], 7],
  ['others have come right before it', DAY, 4, ['...', DAY.slice(0, 4), 'Hail.', 'Snow.', DAY.slice(4)], 7],
  ['one above is gone', DAY, 4, ['Dawn.', DAY.slice(2)], 3],
  ['it is the one that is gone', DAY, 4, [DAY.slice(0, 4), DAY.slice(5)], 4],
  ['a long passage is told twice', [TALE, TALE], 60, ['Listen.', TALE, 'Again.', TALE], 62],
])('of several equal lines a save leads to its own when %s', (_what, before, place, after, stands) => {
  const saved = savedEvent(eventsOf(before), place);
  expect(findPlace(eventsOf(after), place, saved)).toBe(stands);
});
