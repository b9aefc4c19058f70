import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { editionOf, followEdition } from '../../works/writer/Edition';
import { choice, goTo, when } from '../../works/writer/flow';
import type { Part } from '../../works/writer/script';
import { Work } from '../../works/writer/Work';
import { openWork, type WorkReader } from '../kit/WorkReader';

/** What the author has done to the valley, where somebody reads, and to all around it. */
interface Changes {
  before?: (work: Work) => void;
  name?: string;
  begin?: Part;
  /** What the owl says; nothing once she's gone. */
  owl?: string;
  options?: readonly (readonly [string, Part])[];
  path?: Part;
}

const RIGHT = ['Right, by the river.', 'A bridge.', 'Behind the bridge.'];

function journey({
  before,
  name = 'Valley',
  begin = [],
  owl = 'Where to?',
  options = [],
  path = [],
}: Changes): Work {
  const work = new Work('Journey');
  const coins = work.number('coins');
  const hill = work.chapter('Hill');
  before?.(work);
  const valley = work.chapter(name);
  const home = work.ending('Home');
  hill.tells(coins.add(3), 'Hill.', goTo(valley));
  valley.tells(
    begin,
    'Valley.',
    owl ? work.role('Owl').says(owl) : [],
    choice([...options, ['Left', 'Left.'], ['Right', [path, ...RIGHT]]]),
    `With ${coins} coins.`,
    goTo(home),
  );
  home.tells('Home.');
  return work;
}

let reader: WorkReader;
const warn = vi.spyOn(console, 'warn');

beforeEach(() => void warn.mockReset());
afterEach(() => reader.leave());

it.each<[change: string, Changes]>([
  ['a line above his place', { begin: 'Morning.' }],
  ['a line in the option that he has taken', { path: 'A hedge.' }],
  ['another line', { owl: 'Where do you want to go?' }],
  ['a line less', { owl: '' }],
  ['an option before his', { options: [['Back', 'Back.']] }],
  ['a choice above his place', { begin: ['Well?', choice({ Yes: 'Yes.', No: [] })] }],
  ['a condition above his place', { begin: when([], 'Rain.') }],
  ['another name of the chapter', { name: 'The valley' }],
  ['a chapter before his', { before: work => void work.chapter('Wood').tells('Trees.') }],
])('who reads on finds his place again after %s', async (_change, changes) => {
  const first = journey({});
  reader = await openWork(first);
  while (reader.line() !== RIGHT[2]) await reader.next(reader.options().length > 0 ? 'Right' : undefined);
  await reader.bookmark(0);
  const next = journey(changes);
  followEdition(next, JSON.parse(JSON.stringify(editionOf(first))));
  reader = await reader.reopen(next);
  await reader.openBookmark(0);
  expect(await reader.read()).toEqual([RIGHT[2], 'With 3 coins.', 'Home.']);
});

it('tells the author of numbers that have moved', () => {
  const next = journey({});
  followEdition(next, { ...editionOf(next), numbers: ['steps', 'coins'] });
  expect(warn.mock.calls).toEqual([[expect.stringContaining('the number "coins" has moved')]]);
});
