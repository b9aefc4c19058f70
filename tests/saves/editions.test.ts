import { afterEach, expect, it, vi } from 'vitest';
import type { PictureBookView } from '../../src/engine/corePack/core/PictureBookView/PictureBookView';
import type { Chapter, Mode } from '../../works/writer/Chapter';
import { followEdition } from '../../works/writer/Edition';
import { choice, goTo, leaveLoop, onlyIf, repeat, repeatForever, when } from '../../works/writer/flow';
import { closeScene } from '../../works/writer/Scene';
import { background, openScene } from '../../works/writer/scenery';
import type { Part } from '../../works/writer/script';
import { Work } from '../../works/writer/Work';
import { label } from '../../works/writer/widgets';
import { openWork, type WorkReader } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

/** What the author has done to the valley, where somebody reads, and to all around it. */
interface Changes {
  before?: (work: Work) => void;
  name?: string;
  begin?: Part;
  /** What the owl says; nothing once she's gone. */
  owl?: string;
  /** Before the two that are always there. */
  options?: readonly (readonly [string, Part])[];
  path?: Part;
  /** What he has told of the way that the reader takes; without any the option has gone. */
  right?: readonly string[];
  /** Who tells that. */
  speaker?: string;
  isWithoutChoice?: boolean;
}

const RIGHT = ['Right, by the river.', 'A bridge.', 'Behind the bridge.'];

function journey({
  before,
  name = 'Valley',
  begin = [],
  owl = 'Where to?',
  options = [],
  path = [],
  right = RIGHT,
  speaker,
  isWithoutChoice = false,
}: Changes): Work {
  const work = new Work('Journey');
  const coins = work.number('coins');
  const hill = work.chapter('Hill');
  before?.(work);
  const valley = work.chapter(name);
  const home = work.ending('Home');
  hill.tells(coins.add(3), 'Hill.', goTo(valley));
  const guide = speaker ? work.role(speaker) : undefined;
  const found = right.map(line => [guide?.says(line) ?? line, coins.add(1)]);
  const ways: [string, Part][] = right.length > 0 ? [['Right', [path, found]]] : [];
  valley.tells(
    begin,
    'Valley.',
    owl ? work.role('Owl').says(owl) : [],
    isWithoutChoice ? [] : choice([...options, ['Left', 'Left.'], ...ways]),
    `With ${coins} coins.`,
    goTo(home),
  );
  home.tells('Home.');
  return work;
}

/** What the starts of a work leave for each other. */
function startOneAfterAnother(...works: Work[]): void {
  let edition: object | undefined;
  for (const work of works) edition = JSON.parse(JSON.stringify(followEdition(work, edition)));
}

let reader: WorkReader;
afterEach(() => reader?.leave());

/** Wherever there's something to choose, the reader takes the option of this title. */
async function readTo(line: string, title?: string): Promise<void> {
  while (reader.line() !== line) await reader.next(reader.options().length > 0 ? title : undefined);
}

/** The reader keeps his place in the first edition, and opens it in the last one. */
async function goOnIn(...editions: Work[]): Promise<void> {
  await reader.bookmark(0);
  startOneAfterAnother(...editions);
  reader = await reader.reopen(editions.at(-1)!);
  await reader.openBookmark(0);
}

/** The reader comes back to where he had stopped behind the bridge, after some changes. */
async function comeBack(changes: Changes, ...meanwhile: Changes[]): Promise<void> {
  const first = journey({});
  reader = await openWork(first);
  await readTo(RIGHT[2], 'Right');
  await goOnIn(first, ...meanwhile.map(journey), journey(changes));
}

it.each<[change: string, changes: Changes, ...meanwhile: Changes[]]>([
  ['a line above his place', { begin: 'Morning.' }],
  ['a line in the option that he has taken', { path: 'A hedge.' }],
  ['another line', { owl: 'Where do you want to go?' }],
  ['a line less', { owl: '' }],
  ['the same line told by somebody', { speaker: 'Guide' }],
  ['the same line told by somebody, and one less above it', { speaker: 'Guide', right: RIGHT.slice(1) }],
  ['an option before his', { options: [['Back', 'Back.']] }],
  ['a choice above his place', { begin: ['Well?', choice({ Yes: 'Yes.', No: [] })] }],
  ['a condition above his place', { begin: when([], 'Rain.') }],
  ['another name of the chapter', { name: 'The valley' }],
  [
    'another name of the chapter, which has grown',
    { name: 'The valley', begin: ['Fog.', 'Rain.', 'A bird.', 'Mud.', 'A fence.', 'Cows.', 'Sun.', 'Dew.'] },
  ],
  ['a chapter before his', { before: work => void work.chapter('Wood').tells('Trees.') }],
  [
    'a time without his line',
    { path: 'A hedge.' },
    { right: RIGHT.slice(0, 2) },
    { right: [RIGHT[0], 'A bird.'] },
  ],
  [
    'a time without his option',
    { begin: 'Morning.' },
    { right: [] },
    { right: [], options: [['Back', 'Back.']] },
  ],
  [
    'a time without his choice',
    { owl: '' },
    { isWithoutChoice: true },
    { isWithoutChoice: true, begin: 'Rain.' },
  ],
])('who reads on finds his place again after %s', async (_change, changes, ...meanwhile) => {
  await comeBack(changes, ...meanwhile);
  expect(await reader.read()).toEqual([RIGHT[2], 'With 6 coins.', 'Home.']);
});

it.each<[gone: string, changes: Changes, told: string[], isAnew?: boolean]>([
  ['line', { right: RIGHT.slice(0, 2) }, [...RIGHT.slice(0, 2), 'With 5 coins.', 'Home.']],
  ['option', { right: [] }, ['Left.', 'With 3 coins.', 'Home.']],
  ['whole way', { isWithoutChoice: true }, ['Valley.', 'Where to?', 'With 3 coins.', 'Home.'], true],
])(
  'who reads on where his %s is gone does so from the last moment before it, as he was then',
  async (_gone, changes, told, isAnew = false) => {
    await comeBack(changes);
    expect(reader.sees('已从本章重新开始')).toBe(isAnew);
    expect(await reader.read('Left')).toEqual(told);
  },
);

it('scenes, too, are as they were at the last moment before a line that is gone', async () => {
  const [first, next] = [['A bill.'], []].map(lines => {
    const work = new Work('Journey');
    const [coins, visits] = [work.number('coins'), work.sharedNumber('visits')];
    const shop = work.scene('Shop');
    shop.shows(
      label(`${coins} coins, ${visits} visits`),
      label('Sell', { y: 1000, tapped: [coins.add(1), visits.add(1), closeScene()] }),
    );
    work.chapter('Valley').tells('Valley.', openScene(shop), lines, 'Dusk.');
    return work;
  });
  reader = await openWork(first, { taps: ['Sell'] });
  await readTo('A bill.');
  await goOnIn(first, next);
  await reader.next();
  expect(reader.sees('0 coins, 0 visits')).toBe(true);
});

it.each<[mode: Mode, pays: readonly number[]]>([
  ['scene', [1]],
  ['pictureBook', [1, 10]],
])('a chapter that begins anew takes back what the reader got behind its choices: %s', async (mode, pays) => {
  const [first, next] = [pays, []].map(choices => {
    const work = new Work('Journey');
    const coins = work.number('coins');
    const ways = choices.map(pay => choice({ Left: [coins.add(pay), `${pay} found.`], Right: [] }));
    work.chapter('Valley', { mode }).tells(ways, 'Dusk.', `With ${coins} coins.`);
    return work;
  });
  reader = await openWork(first);
  const place = `${pays.at(-1)} found.`;
  await readTo(place, 'Left');
  await goOnIn(first, next);
  expect(await reader.read()).toEqual(['Dusk.', 'With 0 coins.']);
});

const NONE = '还没有可以重新选择的选项';

it.each<[state: string, offered: string, choices?: Part]>([
  ['below another one', 'Left', [choice({ Up: [], Down: [] }), choice({ Left: [], Right: [] })]],
  ['gone', NONE, []],
  ['gone with its chapter', NONE],
])('the page with the last choice has it for as long as it’s there: %s', async (_state, offered, choices) => {
  const [first, next] = [choice({ Left: [], Right: [] }), choices].map(way => {
    const work = new Work('Journey');
    const hill = way && work.chapter('Hill');
    const valley = work.chapter('Valley').tells('Valley.', 'Dusk.');
    if (hill) hill.tells('Hill.', way, goTo(valley));
    return work;
  });
  reader = await openWork(first);
  await readTo('Dusk.', 'Left');
  startOneAfterAnother(first, next);
  reader = await reader.reopen(next);
  reader.engine.CustomFunc.instance.observe.notice('store_back_view', 1);
  await reader.until(() => reader.stage.sees(offered));
});

it('a choice on the page of a picture book puts the story back when the one below it is gone', async () => {
  const [first, next] = [true, false].map(hasSecond => {
    const work = new Work('Journey');
    const coins = work.number('coins');
    const [one, two] = [1, 10].map(pay => choice({ Left: coins.add(pay), Right: coins.add(2 * pay) }));
    const valley = work.chapter('Valley', { mode: 'pictureBook' });
    valley.tells(one, 'Valley.', hasSecond ? two : [], 'Dusk.', `With ${coins} coins.`);
    return work;
  });
  reader = await openWork(first);
  await readTo('Dusk.', 'Left');
  await goOnIn(first, next);
  const { bookList } = reader.core.cmdMgr.viewMgr as PictureBookView;
  await reader.chooseAnew(bookList.choices[0], 1);
  expect((await reader.read()).at(-1)).toBe('With 2 coins.');
});

it.each<[what: string, inside: (part: Part) => Part]>([
  ['an option', part => choice({ Left: [], Right: part })],
  ['a loop', part => [choice({ Left: [], Right: [] }), repeat(1, part)]],
])(
  'who has been through %s finds his place again when it has a choice in it by now',
  async (_what, inside) => {
    const [first, next] = ['Ash.', choice({ On: 'Ash.', Back: [] })].map(part => {
      const work = new Work('Journey');
      work.chapter('Valley').tells('Valley.', inside(part), 'Dusk.', 'Night.');
      return work;
    });
    reader = await openWork(first);
    await readTo('Night.', 'Right');
    startOneAfterAnother(first, next);
    reader = await reader.reopen(next);
    expect(await reader.read()).toEqual(['Dusk.', 'Night.']);
  },
);

it.each<[whereto: string, leave: (home: Chapter) => Part]>([
  ['out of the loop', leaveLoop],
  ['to another chapter', home => goTo(home)],
])(
  'who has asked something goes on behind it, though his option has the number of one by now that leads %s',
  async (_whereto, leave) => {
    const [first, next] = [
      ['Who?', 'Where?', 'When?'],
      ['Where?', 'When?'],
    ].map(questions => {
      const work = new Work('Journey');
      const [valley, home] = [work.chapter('Valley'), work.chapter('Home').tells('Home.')];
      const asked = questions.map((question): [string, Part] => [question, `${question} Hm.`]);
      const ways = choice([...asked, ['Enough.', leave(home)]]);
      valley.tells(repeat(9, ['Well?', ways, 'So it is.']), goTo(home));
      return work;
    });
    reader = await openWork(first);
    await readTo('So it is.', 'When?');
    await goOnIn(first, next);
    expect(await reader.read('Enough.')).toEqual(['So it is.', 'Well?', 'Home.']);
  },
);

it('who asks around in a loop stays there when the chapter is split behind it', async () => {
  const [first, next] = [false, true].map(isSplit => {
    const work = new Work('Journey');
    const valley = work.chapter('Valley');
    const evening = ['Dusk.', 'Night.'];
    const rest = isSplit ? goTo(work.chapter('Evening').tells(evening)) : evening;
    valley.tells(repeatForever(['Well?', choice({ Ask: 'Hm.', Enough: leaveLoop() })]), rest);
    return work;
  });
  reader = await openWork(first);
  await readTo('Hm.', 'Ask');
  await goOnIn(first, next);
  expect(await reader.read('Enough')).toEqual(['Hm.', 'Well?', 'Dusk.', 'Night.']);
});

it('who reads a day finds it again behind a new one, also where all days have the same loop', async () => {
  const hours = repeatForever(['What now?', choice({ Work: 'Phew.', Sleep: leaveLoop() }), 'An hour later.']);
  const [first, next] = [
    ['Rain.', 'Sun.'],
    ['Rain.', 'Fog.', 'Sun.'],
  ].map(days => {
    const work = new Work('Journey');
    const chapters = days.map((_, at) => work.chapter(`Day ${at + 1}`));
    for (const [at, day] of chapters.entries()) {
      day.tells(days[at], hours, chapters[at + 1] ? goTo(chapters[at + 1]) : 'Home.');
    }
    return work;
  });
  reader = await openWork(first);
  await readTo('Sun.', 'Sleep');
  await readTo('Phew.', 'Work');
  await goOnIn(first, next);
  expect(await reader.read('Sleep')).toEqual(['Phew.', 'An hour later.', 'What now?', 'Home.']);
});

it.each<[where: string, isThere: boolean, told: string[]]>([
  ['behind the one that does so by now', true, ['Light.']],
  ['to the last moment before it', false, ['Valley.', 'Light.']],
])('a detour leads back when the line is gone that had led into it: %s', async (_where, isThere, told) => {
  const [first, next] = [true, false].map(isFirst => {
    const work = new Work('Journey');
    const [valley, cave] = [work.chapter('Valley'), work.child('Cave')];
    valley.tells('Valley.', isFirst ? 'A cave!' : [], isFirst || isThere ? goTo(cave) : [], 'Light.');
    cave.tells('Dark.', 'A bat.');
    return work;
  });
  reader = await openWork(first);
  await readTo('A bat.');
  startOneAfterAnother(first, next);
  reader = await reader.reopen(next);
  expect(await reader.read()).toEqual(['Dark.', 'A bat.', ...told]);
});

it('a loop that has come around the line of a detour is over after this round, also within another one', async () => {
  const [first, next] = [(part: Part) => part, (part: Part) => repeat(3, part)].map(around => {
    const work = new Work('Journey');
    const [valley, cave] = [work.chapter('Valley'), work.child('Cave')];
    valley.tells(repeat(2, ['Fog.', around(['A cave!', goTo(cave)])]), 'Light.');
    cave.tells('Dark.');
    return work;
  });
  reader = await openWork(first);
  await readTo('Dark.');
  await goOnIn(first, next);
  await reader.next();
  expect(reader.line()).toBe('Fog.');
});

it('a detour keeps the picture of a chapter that has a condition above its line by now', async () => {
  const [first, next] = [[], when([], 'Rain.')].map(above => {
    const work = new Work('Journey');
    const [valley, cave] = [work.chapter('Valley'), work.child('Cave')];
    valley.tells(above, background(work.background('wood.svg')), 'A cave!', goTo(cave), 'Light.');
    cave.tells('Dark.');
    return work;
  });
  const picture = async () => {
    await reader.stage.wait(2000);
    return reader.stage.pixels();
  };
  reader = await openWork(first, { drawsOnDemand: true, files: picturesOf(first) });
  await readTo('Dark.');
  const before = await picture();
  await goOnIn(first, next);
  expect(before.equals(await picture())).toBe(true);
});

it('a value bar that came later shows its number to who reads on, and the story goes by it', async () => {
  const [first, next] = [false, true].map(hasBar => {
    const work = new Work('Journey');
    const sections = [{ name: 'Friend', to: 9, colour: '#d98f3b' }];
    const trust = hasBar ? work.barNumber('Trust', { start: 2, sections }) : undefined;
    work.chapter('Valley').tells('Valley.', trust ? [trust.add(3), `Trust: ${trust}.`] : [], 'Dusk.');
    return work;
  });
  reader = await openWork(first);
  await goOnIn(first, next);
  await reader.next();
  expect([reader.line(), reader.sees('Friend')]).toEqual(['Trust: 5.', true]);
});

it('a list that the work brings along by now is as full for who reads on as for others', async () => {
  const [first, next] = [false, true].map(hasTools => {
    const work = new Work('Journey');
    const count = work.number('count');
    const packs = hasTools ? work.systemList('rope', 'lamp').countInto(count) : [];
    work.chapter('Valley').tells('Valley.', packs, `Tools: ${count}.`);
    return work;
  });
  reader = await openWork(first);
  await goOnIn(first, next);
  expect(await reader.read()).toEqual(['Valley.', 'Tools: 2.']);
});

it('an article leads whoever reads on by the start of a number that came later, as it does others', async () => {
  const [first, next] = [false, true].map(hasGuards => {
    const work = new Work('Journey');
    const guards = hasGuards ? work.systemNumber('guards', 2) : undefined;
    // Has left room for three numbers above itself.
    work.money(100);
    const [hill, post] = [work.chapter('Hill'), work.chapter('Post', { mode: 'article' })];
    const [gate, road] = ['Gate', 'Road'].map(name => work.chapter(name).tells(name));
    hill.tells('Hill.', goTo(post));
    post.tells('Post.', guards ? goTo(onlyIf(guards.atLeast(2), gate)) : [], goTo(road));
    return work;
  });
  reader = await openWork(first);
  await goOnIn(first, next);
  for (let taps = 0; taps < 2; taps++) await reader.tap();
  expect(reader.line()).toBe('Gate');
});

/** Options by what follows them: their titles. */
type Titles = Record<string, string>;

it.each<[change: string, taken: string, changed: Titles]>([
  ['their order has changed', 'A', { X: 'X', C: 'C', B: 'B', A: 'A' }],
  ['it has another title, and the one before it is gone', 'B', { B: 'Brook', C: 'C' }],
])('who reads on after a choice finds his option again when %s', async (_change, taken, changed) => {
  const [first, next] = [{ A: 'A', B: 'B', C: 'C' }, changed].map(titles => {
    const work = new Work('Journey');
    const ways = Object.entries(titles).map(([way, title]): [string, Part] => [
      title,
      [`${way}, first.`, `${way}, then.`],
    ]);
    work.chapter('Hill').tells('Hill.', choice(ways));
    return work;
  });
  const place = `${taken}, then.`;
  reader = await openWork(first);
  await readTo(place, taken);
  await goOnIn(first, next);
  expect(reader.line()).toBe(place);
});

const VALLEY = ['Valley.', 'A bridge.', 'Behind the bridge.'];
const SEA = ['Sea.', 'A boat.'];
const WOOD = ['Wood.', 'An owl.', 'Another owl.'];

type Lines = Record<string, readonly string[]>;

/** A walk over a hill to the first of some chapters, with the lines of each. */
function walk(lines: Lines): Work {
  const work = new Work('Walk');
  const hill = work.chapter('Hill').tells('Hill.');
  const chapters = Object.entries(lines).map(([name, told]) => work.chapter(name).tells(...told));
  for (const first of chapters.slice(0, 1)) hill.tells(goTo(first));
  return work;
}

it.each<[how: string, meanwhile: readonly Lines[], then: Lines]>([
  ['as it was', [{ Sea: SEA }], { Valley: VALLEY, Sea: SEA }],
  ['after several starts', [{ Sea: SEA }, {}, { Sea: SEA }], { Valley: VALLEY, Sea: SEA }],
  ['when another one is the last', [{}, { Wood: WOOD }], { Wood: WOOD, Valley: VALLEY }],
  ['together with a new one', [{ Sea: SEA }], { Wood: WOOD, Valley: VALLEY }],
  [
    'with other lines around his',
    [{ Sea: SEA }],
    { Valley: ['Fog.', 'Rain.', 'A bird.', ...VALLEY.slice(1)] },
  ],
  ['with another name', [{ Sea: SEA }], { Wood: WOOD, Brook: ['Fog.', ...VALLEY] }],
  [
    'while its name is another one’s',
    [{ Brook: VALLEY }, { Valley: WOOD, Brook: VALLEY }],
    { Valley: VALLEY },
  ],
])(
  'who reads on finds his place again in a chapter that was left out and comes back %s',
  async (_how, meanwhile, then) => {
    const first = walk({ Valley: VALLEY, Sea: SEA });
    reader = await openWork(first);
    await readTo(VALLEY[1]);
    await reader.bookmark(0);
    const next = walk(then);
    const between = meanwhile.map(walk);
    startOneAfterAnother(first, ...between, next);
    const { id } = first.chapters[1];
    const others = between.flatMap(({ chapters }) =>
      chapters.filter(({ parts }) => !parts.includes(VALLEY[1])),
    );
    expect(others.map(other => other.id)).not.toContain(id);
    reader = await reader.reopen(next);
    await reader.openBookmark(0);
    expect(reader.line()).toBe(VALLEY[1]);
    await reader.next();
    expect(reader.line()).toBe(VALLEY[2]);
  },
);

it.each<[kind: string, declare: (work: Work, name: string) => void, what?: string]>([
  ['number', (work, name) => work.number(name)],
  ['keptNumber', (work, name) => work.keptNumber(name)],
  ['systemNumber', (work, name) => work.systemNumber(name)],
  ['sharedNumber', (work, name) => work.sharedNumber(name)],
  ['term', (work, name) => work.term(name, 'Explained.'), 'term'],
])('tells the author when a new %s has moved others, and only then', (_kind, declare, what = 'number') => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const lists = [['luck'], ['luck', 'steps', 'luck'], ['coins', 'luck', 'steps', 'luck']];
  const [first, below, above] = lists.map(names => {
    const work = new Work('Journey');
    for (const name of names) declare(work, name);
    return work;
  });
  startOneAfterAnother(first, below);
  expect(warn).not.toHaveBeenCalled();
  startOneAfterAnother(below, above);
  expect(warn.mock.calls).toEqual([[expect.stringContaining(`the ${what} "luck" has moved`)]]);
  warn.mockRestore();
});

it('no new line gets the id of one that was left out', () => {
  const [long, short, changed] = [VALLEY, VALLEY.slice(0, 2), ['Fog.', ...VALLEY.slice(0, 2)]].map(lines =>
    walk({ Valley: lines }),
  );
  startOneAfterAnother(long, short, changed);
  const idsIn = ({ chapters }: Work) => chapters[1].script.cmd_sequence_list.map(({ s_id }) => s_id);
  expect(idsIn(long)).not.toContain(idsIn(changed)[0]);
});

it('goes on from lists that say nothing of later kinds', () => {
  const next = walk({ Sea: SEA });
  const nodes = next.chapters[1].script.cmd_sequence_list;
  const { chapters } = followEdition(next, { chapters: [{ id: '7', name: 'Sea', nodes }], numbers: [] });
  expect(chapters.map(({ id, name }) => [id, name])).toEqual([
    ['8', 'Hill'],
    ['7', 'Sea'],
  ]);
});
