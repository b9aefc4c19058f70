import { readFileSync } from 'node:fs';
import { afterEach, expect, it } from 'vitest';
import type { ParentElement } from '../../host/scene/Element';
import type { PictureBookView } from '../../src/engine/corePack/core/PictureBookView/PictureBookView';
import { advert, choice, goTo, onlyIf, pause, repeat, when } from '../../works/writer/flow';
import { background, illustration, music, noMusic, perform, sceneButton } from '../../works/writer/scenery';
import type { Part } from '../../works/writer/script';
import { Work } from '../../works/writer/Work';
import { coloredPicture } from '../kit/coloredPicture';
import { tokenOf } from '../kit/fakeReader';
import { openWork, type WorkReader } from '../kit/WorkReader';

const [WIDTH, HEIGHT] = [540, 960];
const REST = 1500;

const work = new Work('Forest');
const coins = work.number('coins');
const bear = work.role('Bear', { picture: work.figure('bear.png') });
const [wood, pond] = ['wood.png', 'pond.png'].map(name => work.background(name));
const den = work.illustration('den.png');
const [calm, storm] = ['calm.mp3', 'storm.mp3'].map(name => work.music(name));
const pictures = {
  'bear_1080.png': coloredPicture('#a64', 240, 240),
  'wood_1080.png': coloredPicture('#374', 1200, 1800),
  'pond_1080.png': coloredPicture('#27a', 1200, 1800),
  'den_1080.png': coloredPicture('#c95', 1200, 300),
};

let reader: WorkReader;

async function open(parts: Part[], files: object = pictures): Promise<void> {
  const settings = { mode: 'pictureBook', background: wood, look: { show_face: 1 } } as const;
  work.chapters.length = 0;
  work.chapter('One', settings).tells(...parts);
  reader = await openWork(work, { width: WIDTH, height: HEIGHT, drawsOnDemand: true, files: { ...files } });
  await reader.stage.wait(REST);
}

const book = () => reader.core.cmdMgr.viewMgr as unknown as PictureBookView;
const entries = () => book().bookList.items ?? [];
/** What stands on the page, also beyond the screen. */
const page = () =>
  book().bookList.itemData.map(entry => {
    if ('talkText' in entry) return entry.talkText;
    return 'text' in entry ? entry.text : 'choice';
  });

/** What the story has, shows and plays. */
function state(): unknown[] {
  const song = reader.engine.AudioMgr.getInstance().getAudioSrc(0)?.src ?? '';
  return [
    reader.value(coins),
    /[a-z]+(?=_)/.exec(book().backGround.getBgSrc())?.[0],
    /\w+(?=\.mp3)/.exec(song)?.[0],
    reader.engine.NqCommon.isShowSceneButton,
  ];
}

/** Whether a bookmark shows the page as it is now. */
async function comesBack(name: string): Promise<boolean> {
  const look = () => readFileSync(reader.picture(`book/${name}.png`));
  await reader.stage.wait(REST);
  const before = look();
  await reader.bookmark(1);
  await reader.openBookmark(1);
  await reader.stage.wait(REST);
  return look().equals(before);
}

async function drag(from: number, to: number): Promise<void> {
  const { stage } = reader;
  await stage.press(WIDTH / 2, from);
  for (let step = 1; step <= 5; step++) await stage.move(WIDTH / 2, from + ((to - from) * step) / 5);
  await stage.wait(400);
  await stage.release(WIDTH / 2, to);
}

/** Keeps pictures that aren't there yet on their way until they are let go. */
function holdPictures(): () => void {
  const { machine } = reader.stage;
  const decode = machine.decodePicture.bind(machine);
  let letGo = () => {};
  const held = new Promise<void>(resolve => {
    letGo = resolve;
  });
  machine.decodePicture = async bytes => {
    await held;
    return decode(bytes);
  };
  return letGo;
}

afterEach(() => reader.close());

it('takes the story back to a choice that is made anew, also after a load', async () => {
  await open([
    music(calm),
    'Once.',
    choice({
      Swim: [
        background(pond),
        music(storm),
        sceneButton(true),
        coins.add(5),
        bear.says('Wet.'),
        illustration(den, 'Home.'),
      ],
      Walk: ['Dry.'],
      Fly: onlyIf(coins.above(9), ['High.']),
    }),
    'End.',
  ]);
  await reader.tap();
  await reader.choose('Swim');
  await reader.tap();
  expect([page(), state()]).toEqual([
    ['Once.', 'choice', 'Wet.', 'Home.'],
    [5, 'pond', 'storm', true],
  ]);
  expect(await comesBack('swum')).toBe(true);

  // One that the reader can't take neither takes the story back nor lets it go on.
  await reader.stage.tapText('Fly');
  await reader.stage.wait(REST);
  expect([page().at(-1), page().length]).toEqual(['Home.', 4]);

  await reader.stage.tapText('Walk');
  await reader.until(() => reader.line() === 'Dry.');
  expect([page(), state()]).toEqual([
    ['Once.', 'choice', 'Dry.'],
    [0, 'wood', 'calm', false],
  ]);
  expect(await comesBack('walked')).toBe(true);
  await reader.stage.tapText('Swim');
  await reader.until(() => reader.line() === 'Wet.');
  expect([page(), state()]).toEqual([
    ['Once.', 'choice', 'Wet.'],
    [5, 'pond', 'storm', true],
  ]);
});

it('a pause takes its whole time, also when the choice that led to it was made anew meanwhile', async () => {
  await open(['Once.', choice({ Rest: ['Sleep.', pause(10), 'Awake.'], Walk: ['Dry.'] })]);
  await reader.tap();
  await reader.choose('Rest');
  await reader.stage.tap(10, HEIGHT / 2);
  await reader.stage.wait(8000);
  await reader.stage.tapText('Rest');
  await reader.stage.wait(REST);
  await reader.stage.tap(10, HEIGHT / 2);
  await reader.stage.wait(5000);
  expect(page()).toEqual(['Once.', 'choice', 'Sleep.']);
  await reader.stage.wait(5500);
  expect(page()).toEqual(['Once.', 'choice', 'Sleep.', 'Awake.']);
});

it('an advert that was asked for before a choice was made anew decides nothing behind it', async () => {
  await open(['Once.', choice({ Watch: ['Soon.', advert(['Seen.'], ['Missed.'])], Walk: ['Dry.'] })]);
  windowInfo.plat = 'ios';
  const adverts: { watched(): void; missed(): void }[] = [];
  const show = (watched: () => void, missed: () => void) => adverts.push({ watched, missed });
  reader.engine.NqCommon.observer.watch('watchAd', show);
  await reader.tap();
  await reader.choose('Watch');
  await reader.stage.tap(10, HEIGHT / 2);
  await reader.stage.tapText('Watch');
  await reader.until(() => reader.line() === 'Soon.');
  adverts[0].missed();
  await reader.stage.tap(10, HEIGHT / 2);
  await reader.stage.wait(REST);
  expect([page().at(-1), adverts.length]).toEqual(['Soon.', 2]);
  adverts[1].watched();
  await reader.until(() => reader.line() === 'Seen.');
});

it.each([
  ['in the first round of a loop', 'Rest', 0],
  ['in its second round', 'Rest', 1],
  ['in the chapter itself', 'Enter', 0],
  ['in a linked chapter that is over', 'Look', 0],
])(
  'tells all that follows a choice made anew as it was, with and without a load: %s',
  async (_where, title, at) => {
    work.chapters.length = 0;
    const [main, cave] = [
      work.chapter('Wood', { mode: 'pictureBook', background: wood }),
      work.child('Cave', { mode: 'pictureBook' }),
    ];
    main.tells(
      music(calm),
      repeat(2, [coins.add(1), 'A tree.', choice({ Rest: [background(pond), 'A nap.'], Go: [] })]),
      choice({ Enter: [noMusic()], Pass: [] }),
      goTo(cave, { keepsScreen: true }),
      background(pond),
      music(storm),
      coins.add(5),
      'Out again.',
      when(coins.above(6), ['Rich.'], ['Poor.']),
    );
    cave.tells(background(wood), choice({ Look: [music(storm), 'Dark.'], Flee: [] }), music(calm), noMusic());
    reader = await openWork(work, { width: WIDTH, height: HEIGHT, drawsOnDemand: true, files: pictures });
    const readOn = async () => {
      const told = [];
      while (reader.line() !== 'Rich.') {
        if (reader.options().length > 0) await reader.choose(0);
        else await reader.tap();
        await reader.stage.wait(REST);
        told.push([reader.line(), ...reader.options(), ...state()]);
      }
      return told;
    };
    const first = await readOn();
    expect(first.at(-1)).toEqual(['Rich.', 7, 'pond', 'storm', false]);
    for (const isLoaded of [false, true]) {
      if (isLoaded) expect(await comesBack('again')).toBe(true);
      const offering = book().bookList.choices.filter(({ cmd }) => cmd.data[0].title === title);
      await reader.chooseAnew(offering[at], 0);
      await reader.stage.wait(REST);
      const now = [reader.line(), ...reader.options(), ...state()];
      const again = [now, ...(await readOn())];
      expect(again).toEqual(first.slice(-again.length));
    }
  },
);

it('goes back to the music of the chapter before, also after a load', async () => {
  work.chapters.length = 0;
  const [road, forest] = ['Road', 'Forest'].map(name => work.chapter(name, { mode: 'pictureBook' }));
  road.tells(music(calm), 'A road.', goTo(forest));
  forest.tells(choice({ Swim: [music(storm), 'Wet.'], Walk: ['Dry.'] }));
  reader = await openWork(work, { width: WIDTH, height: HEIGHT, drawsOnDemand: true });
  await reader.tap();
  await reader.choose('Swim');
  for (let load = 1; load <= 2; load++) expect(await comesBack('music')).toBe(true);
  await reader.stage.tapText('Walk');
  await reader.until(() => reader.line() === 'Dry.');
  expect(reader.engine.AudioMgr.getInstance().getAudioSrc(0)?.src).toContain('calm');
});

it('stays where the reader has scrolled back to, until the next entry', async () => {
  const lines = Array.from({ length: 26 }, (_, at) => `Line ${at}.`);
  await open([...lines, 'Last but one.', 'Last.']);
  while (reader.line() !== 'Last but one.') await reader.tap();
  await reader.stage.wait(REST);
  expect(reader.stage.sees('Line 0.')).toBe(false);
  // Taken up while the page still rolls.
  await reader.tap();
  await drag(300, 900);
  await reader.stage.wait(REST);
  expect([reader.line(), reader.stage.sees('Line 1.'), reader.hasEnded]).toEqual(['Last.', true, false]);
  await reader.tap();
  expect(reader.hasEnded).toBe(true);
});

it('is scrolled by a finger on an option, and leaves to the host only what is in view', async () => {
  const lines = Array.from({ length: 40 }, (_, at) => `Line ${at}.`);
  const options = Object.fromEntries([...'ABCDEFG'].map(name => [name, [`${name}.`]]));
  await open([...lines, choice(options), 'End.']);
  reader.engine.NqCommon.isQuickSkip = true;
  await reader.until(() => reader.options().length > 0);
  await reader.stage.wait(REST);
  const { scrollView } = book().bookList;
  const [end, held] = [scrollView.y, () => (scrollView.container as ParentElement).children.length];
  expect([entries().length, held() < 20]).toEqual([41, true]);
  await drag(600, 800);
  expect(Math.round((scrollView.y - end) * HEIGHT)).toBe(200);
  expect([reader.options().length, reader.core.current_cmd?.finish]).toEqual([7, false]);
  await reader.choose('C');
  expect([reader.line(), held() < 20]).toEqual(['C.', true]);
});

it('takes many taps in a row for as many entries', async () => {
  await open([...Array.from({ length: 9 }, (_, at) => bear.says(`${at}.`)), choice({ A: [], B: [] })]);
  for (let tap = 0; tap < 60; tap++) await reader.stage.tap(5, HEIGHT / 2);
  await reader.until(() => reader.options().length > 0);
  await reader.stage.wait(REST);
  const tops = entries().map(({ y }) => y);
  expect(tops).toEqual([...tops].sort((one, other) => one - other));
  expect([page().length, reader.stage.sees('B')]).toEqual([10, true]);
});

it('a thumb that rests where it has chosen reads on, whatever the page brings under it', async () => {
  const lines = Array.from({ length: 14 }, (_, at) => `${at}.`);
  await open([
    ...lines,
    choice({ Go: ['G1.', 'G2.'], Stay: ['S1.'] }),
    'On.',
    choice({ Left: ['L.'], Right: [] }),
  ]);
  while (reader.options().length === 0) await reader.tap();
  await reader.stage.wait(REST);
  const { x, y } = reader.stage.find('Go')!;
  const read: string[] = [];
  while (read.at(-1) !== 'On.') {
    await reader.stage.tap(x, y);
    await reader.stage.wait(300);
    read.push(reader.line());
  }
  expect(read).toEqual(['G1.', 'G2.', 'On.']);
  // Elsewhere it chooses again, and so it does where another choice is asked.
  await reader.stage.tap(10, y);
  await reader.until(() => reader.options().length > 0);
  await reader.choose('Left');
  await reader.stage.wait(REST);
  const other = reader.stage.find('Stay')!;
  await reader.stage.tap(other.x, other.y);
  await reader.until(() => reader.line() === 'S1.');
});

it('offers options only when they can be tapped', async () => {
  await open(['Once.', 'Twice.', choice({ Swim: ['Wet.'], Walk: ['Dry.'] })]);
  await reader.tap();
  await reader.tap();
  await reader.until(() => reader.options().length > 0);
  await reader.stage.tapText('Walk');
  await reader.until(() => reader.line() === 'Dry.');
});

it('shows entries in their order when the pictures of one come late', async () => {
  await open(['0.', bear.says('1.'), '2.', '3.']);
  const letGo = holdPictures();
  reader.engine.NqCommon.bAutoPlayStory = true;
  await reader.until(() => page().length === 4);
  reader.engine.NqCommon.bAutoPlayStory = false;
  const seen = () => ['0.', '1.', '2.', '3.'].filter(text => reader.stage.sees(text));
  expect(seen()).toEqual(['0.']);
  letGo();
  await reader.stage.wait(REST);
  expect(seen()).toEqual(['0.', '1.', '2.', '3.']);
  expect(await comesBack('late')).toBe(true);
});

it('breaks no word of a name', async () => {
  const [granny, crocodile] = ['Grandmother', 'Mr. Crocodile'].map(name => work.role(name));
  await open([granny.says('Who is there?'), crocodile.says('I am.')]);
  await reader.tap();
  expect(reader.stage.texts()).toEqual(expect.arrayContaining(['Grandmother', 'Crocodile']));
});

it('goes on without pictures that are missing', async () => {
  await open([bear.says('1.'), illustration(den, '2.'), '3.'], {});
  expect(await reader.read()).toEqual(['1.', '2.', '3.']);
});

it('shows illustrations in a look whose frame has no border', async () => {
  await open(['1.', illustration(den, '2.'), '3.']);
  delete book().uiData.cg.cgBg.border;
  await reader.tap();
  await reader.tap();
  await reader.stage.wait(REST);
  const tops = entries().map(({ y }) => y);
  expect(tops).toEqual([...tops].sort((one, other) => one - other));
  expect([reader.stage.sees('2.'), reader.stage.sees('3.')]).toEqual([true, true]);
});

it.each(['nodes', 'entries'])('shows the page of an older save, which kept its %s', async kept => {
  await open(['1.', bear.says('2.'), choice({ Go: [illustration(den, '4.'), '5.'], Stay: [] }), '6.']);
  await reader.tap();
  await reader.tap();
  await reader.choose('Go');
  await reader.tap();
  const { CoreMgrFun, SaveLoad } = reader.engine;
  const size = { itemWidth: 1, itemHeight: 0.1, talkColor: [255, 255, 255, 255] };
  const sidOf = (at: number) => book().bookList.sidArr[at];
  const itemData = [
    { ...size, type: 'aside', text: '1.' },
    { ...size, type: 'talk', name: 'Bear', text: '2.', rolePic: '', nameSkinId: 0 },
    { ...size, type: 'option', optionsSid: sidOf(2), selectIId: '' },
    { ...size, type: 'option', optionsSid: 'gone', selectIId: '' },
    { ...size, type: 'cg', text: '4.', cgUrl: '' },
    { ...size, type: 'aside', text: '5.' },
  ];
  const { version: _isNew, ...saved } = SaveLoad.instance.getCurrentData(reader.core);
  const viewMgr = kept === 'nodes' ? book().save() : { bg: '', fg: '', itemData };
  let isBack = false;
  SaveLoad.instance.restoreToData({ ...saved, viewMgr } as never, CoreMgrFun.getGameView()).then(core => {
    CoreMgrFun.setCurrentCore(core);
    isBack = true;
  });
  await reader.until(() => isBack && reader.isWaiting);
  expect([page(), reader.line()]).toEqual([['1.', '2.', 'choice', '4.', '5.'], '5.']);
  await reader.tap();
  expect(reader.line()).toBe('6.');
});

it('shows the page at a node without the story, for rewinds', async () => {
  await open(['1.', choice({ Go: ['3.'], Stay: [] }), '4.']);
  await reader.tap();
  await reader.choose('Go');
  const { core } = reader;
  let isShown = false;
  book().renderRestore(core.decodeCoreData!.restore(core.currentSid)!, () => {
    isShown = true;
  });
  await reader.until(() => isShown);
  expect([page(), core.isRestoring]).toEqual([['1.', 'choice', '3.'], false]);
});

it('a finger that came down on a performance doesn’t read on the line behind it', async () => {
  await open(['One.', perform("show_text(1, 'Later', 60)", 'wait(300)', 'event_finish()'), 'Two.', 'Three.']);
  const { stage } = reader;
  const edge = [WIDTH / 100, HEIGHT / 2] as const;
  await stage.tap(...edge);
  await reader.until(() => stage.sees('Later'));
  await stage.press(...edge);
  await reader.until(() => reader.line() === 'Two.');
  await stage.release(...edge);
  expect(reader.line()).toBe('Two.');
  await stage.tap(...edge);
  expect(reader.line()).not.toBe('Two.');
});

it('a load shows how many readers took the options, as before', async () => {
  const work = new Work('Counted');
  work.chapter('Hall', { mode: 'pictureBook' }).tells(choice({ Left: ['Dark.'], Right: ['Light.'] }), 'On.');
  const startData = { token: tokenOf('7') };
  reader = await openWork(work, { width: WIDTH, height: HEIGHT, isOnWorkPage: true, startData });
  await reader.choose('Left');
  expect(reader.stage.sees('100%')).toBe(true);
  expect(await comesBack('counted')).toBe(true);
});

it('a loop that asks the same again hears the thumb that has just answered', async () => {
  const work = new Work('Rounds');
  const rounds = work.number('rounds');
  work
    .chapter('Hall', { mode: 'pictureBook' })
    .tells(repeat(9, [choice({ On: rounds.add(1), Back: [] })]), `${rounds} rounds.`);
  // From the third round on the page is full, and the options stand where the last ones stood.
  reader = await openWork(work, { width: 270, height: 480 });
  for (let round = 0; round < 9; round++) await reader.choose('On');
  expect(reader.line()).toBe('9 rounds.');
});
