import { expect, it } from 'vitest';
import type { Mode } from '../works/writer/Chapter';
import { choice } from '../works/writer/flow';
import { call, chat, post } from '../works/writer/looks';
import { background, foreground, illustration, LayerPicture } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { rectangle } from './kit/svg';
import { openWork } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

/** Milliseconds; nobody waits so long for a picture. */
const LATE = 6000;
const REST = LATE + 1500;

/** A story with a picture in each line. */
function album(mode: Mode): Work {
  const work = new Work('Album', { id: '7' });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const ann = work.role('Ann', { stands: 'main', picture: work.figure('ann.svg') });
  const looks = { chat: chat('Fox'), phone: call(fox, '#'), article: post({ title: 'Post', author: 'Fox' }) };
  const look = looks[mode as keyof typeof looks];
  const gull = new LayerPicture(work.illustration('gull.svg'), 12);
  work
    .chapter('One', { mode, look, background: work.background('meadow.svg') })
    .tells(
      fox.says('One.'),
      gull.show(200, 300),
      ann.says('Two.'),
      background(work.background('river.svg')),
      foreground(work.foreground('mist.svg')),
      illustration(work.illustration('map.svg'), 'Three.'),
    );
  return work;
}

/** The work's pictures come so many milliseconds late. */
const openLate = (work: Work, delay: number) =>
  openWork(work, {
    width: 270,
    height: 480,
    drawsOnDemand: true,
    files: picturesOf(work),
    answerDelay: url => (url.includes('.svg') ? delay : 0),
  });

/** What stands behind each line once everything has come. */
async function look(mode: Mode, delay: number): Promise<Buffer[]> {
  const work = album(mode);
  const reader = await openLate(work, delay);
  const views: Buffer[] = [];
  while (!reader.hasEnded) {
    await reader.stage.wait(REST);
    views.push(reader.stage.pixels());
    if (reader.isOnPage) break;
    await reader.tap();
  }
  reader.close();
  return views;
}

it.each(['scene', 'bust', 'phone', 'chat', 'pictureBook', 'article'] as const)(
  'a %s goes on without pictures that are late, and shows them as soon as they come',
  { timeout: 60_000 },
  async mode => {
    const [late, prompt] = [await look(mode, LATE), await look(mode, 0)];
    expect(late.map((view, at) => view.equals(prompt[at]))).toEqual(prompt.map(() => true));
  },
);

it('a picture sent in a chat has its size whenever it comes, and what was said since makes room', async () => {
  const views: Buffer[] = [];
  for (const delay of [0, LATE]) {
    const work = new Work('Album', { id: '7' });
    const fox = work.role('Fox', { stands: 'left' });
    const ann = work.role('Ann', { stands: 'main' });
    const map = work.illustration('map.svg');
    const lines = [fox.sends(map), 'One.', ann.says('Two.', { picture: map }), fox.says('Three.')];
    work.chapter('One', { mode: 'chat' }).tells('Look!', ...lines, 'Four.', 'Five.', choice({ Yes: [] }));
    const reader = await openLate(work, delay);
    await reader.read();
    await reader.stage.wait(REST);
    views.push(reader.stage.pixels());
    reader.close();
  }
  expect(views[1].equals(views[0])).toBe(true);
});

it.each([
  ['the end, which is just coming', 12, 100, false],
  ['the end, where both were in view', 6, 1000, false],
  ['the lines to which he has scrolled back', 24, 1000, true],
])(
  'the page makes room for an illustration that comes late, and still shows %s',
  async (_what, count, before, isReadBack) => {
    const views: Buffer[] = [];
    const lines = Array.from({ length: count }, (_, at) => `${at}.`);
    for (const delay of [0, 3 * LATE]) {
      const work = new Work('Album', { id: '7' });
      const map = illustration(work.illustration('map.svg'));
      work.chapter('One', { mode: 'pictureBook' }).tells('Look!', map, ...lines, 'End.');
      const reader = await openLate(work, delay);
      const { stage } = reader;
      while (reader.line() !== lines.at(-1)) await reader.tap();
      await stage.wait(3 * LATE - before - stage.machine.clock.now());
      await reader.tap();
      if (isReadBack) await stage.turnWheel(1);
      await stage.wait(REST);
      views.push(stage.pixels());
      reader.close();
    }
    expect(views[1].equals(views[0])).toBe(true);
  },
);

it.each([
  ['comes into its place', 100],
  ['rolls up with the page', 300],
])('an illustration that comes late lets the new line go its way, which just %s', async (_what, before) => {
  const work = new Work('Album', { id: '7' });
  const map = illustration(work.illustration('map.svg'));
  const lines = Array.from({ length: 20 }, (_, at) => `${at}.`);
  work.chapter('One', { mode: 'pictureBook' }).tells('Look!', map, ...lines, 'End.');
  const reader = await openLate(work, 3 * LATE);
  const { stage } = reader;
  while (reader.line() !== lines.at(-1)) await reader.tap();
  await stage.wait(3 * LATE - before - stage.machine.clock.now());
  await stage.tap(5, 240);
  await stage.until(() => stage.sees('End.'));
  const way: number[] = [];
  while (way.length < 60) {
    way.push(Math.round(stage.find('End.')!.y));
    await stage.frames();
  }
  expect(way).toEqual([...way].sort((one, other) => other - one));
  reader.close();
});

it('an illustration that comes late brings no other option under the finger', async () => {
  const work = new Work('Album', { id: '7' });
  const map = illustration(work.illustration('map.svg'));
  work.chapter('One', { mode: 'pictureBook' }).tells(map, choice({ Yes: [], No: [] }));
  const reader = await openWork(work, {
    drawsOnDemand: true,
    files: { 'map.svg': rectangle('#274060', 600, 430) },
    answerDelay: url => (url.includes('map_') ? LATE : 0),
  });
  const { stage } = reader;
  while (reader.options().length === 0) await reader.tap();
  const { x, y } = stage.find('No')!;
  await stage.until(() => stage.find('No')!.y !== y);
  await stage.tap(x, y);
  await stage.wait(REST);
  expect(Math.abs(stage.find('Yes')!.y - y)).toBeLessThan(20);
  expect(reader.options()).toEqual(['Yes', 'No']);
  reader.close();
});

it('an illustration of a picture book has no frame without its picture', async () => {
  const work = new Work('Album', { id: '7' });
  work.chapter('One', { mode: 'pictureBook' }).tells('Look!', illustration(work.illustration('map.svg')));
  const reader = await openLate(work, 100 * LATE);
  const { stage } = reader;
  await stage.wait(REST);
  const before = stage.pixels();
  await reader.tap();
  await stage.wait(REST);
  expect(stage.pixels().equals(before)).toBe(true);
  reader.close();
});
