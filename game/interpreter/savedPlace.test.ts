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
