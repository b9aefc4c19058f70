import { expect, it } from 'vitest';
import { everything } from '../works/everything';
import { snowyNight } from '../works/snowyNight';
import { background, illustration } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { tokenOf } from './kit/fakeReader';
import { openWork, type WorkOptions, type WorkReader } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

const PICTURE = /\.(png|jpe?g|svg|webp)(_|\?|$)/i;
const ANYTHING = /./;
/** Milliseconds in which all pictures come that were lost until then. */
const REST = 6000;

const CHOICES = ['Sail', 'Look', 'Stop', 'Turn back', 'Rest', 'Dig', '1', 'Home'];

/** Somebody who reads and rests in turn. In an outage nothing of what gets lost comes until he rests. */
class Reading {
  private _isOutage = false;
  private _reader!: WorkReader;

  constructor(
    private readonly _hasOutages: boolean,
    private readonly _lost = PICTURE,
  ) {}

  async open(work: Work, options: WorkOptions = {}): Promise<WorkReader> {
    const trouble = (url: string) => (this._isOutage && this._lost.test(url) ? 0 : undefined);
    this._reader = await openWork(work, {
      width: 540,
      height: 960,
      drawsOnDemand: true,
      trouble,
      ...options,
    });
    return this._reader;
  }

  /** What he has before him after it. */
  async view(act: () => Promise<void>): Promise<Buffer> {
    this._isOutage = this._hasOutages;
    await act();
    this._isOutage = false;
    await this._reader.stage.wait(REST);
    return Buffer.from(this._reader.stage.pixels());
  }
}

async function read(hasOutages: boolean): Promise<Map<string, Buffer>> {
  const reading = new Reading(hasOutages);
  const reader = await reading.open(everything);
  const views = new Map<string, Buffer>();
  const choices = [...CHOICES];
  while (!reader.hasEnded) {
    const choice = reader.options().length > 0 ? choices.shift() : undefined;
    const view = await reading.view(() => reader.next(choice));
    // The hints of gestures go on moving.
    if (!reader.isAwaitingGesture) views.set(`${views.size}: ${reader.line()}`, view);
  }
  reader.close();
  return views;
}

it('what gets lost of a story’s pictures comes later, and looks as it would have', async () => {
  const [whole, disturbed] = [await read(false), await read(true)];
  expect([...disturbed.keys()]).toEqual([...whole.keys()]);
  expect(whole.size).toBeGreaterThan(30);
  expect([...whole.keys()].filter(line => !whole.get(line)!.equals(disturbed.get(line)!))).toEqual([]);
});

it('a picture that was moved, scaled and turned before it came stands where it would have', async () => {
  const views: Buffer[] = [];
  for (const hasOutages of [false, true]) {
    const reading = new Reading(hasOutages);
    const reader = await reading.open(everything);
    while (reader.options().length === 0) await reader.tap();
    await reader.choose('Sail');
    views.push(
      await reading.view(async () => {
        while (reader.line() !== 'The gull flies.') await reader.tap();
      }),
    );
    reader.close();
  }
  expect(views[0].equals(views[1])).toBe(true);
});

it('an illustration that got lost, and comes when the reader has just gone on, holds nobody up', async () => {
  const work = new Work('Lamp');
  const ann = work.role('Ann', { stands: 'left' });
  const [lamp, day] = [work.illustration('lamp.png'), work.background('day.png')];
  const lines = [ann.says('Dark.'), illustration(lamp, 'A lamp.'), background(day), ann.says('Day.')];
  work.chapter('Night').tells(...lines);
  let lostAt = 0;
  const trouble = (url: string) => {
    if (lostAt || !url.includes('lamp')) return undefined;
    lostAt = clock.now();
    return 0;
  };
  const reader = await openWork(work, { files: picturesOf(work), drawsOnDemand: true, trouble });
  const { clock } = reader.stage.machine;
  await reader.tap();
  // It's asked for again after a second, while the text goes away.
  await reader.until(() => clock.now() > lostAt + 800);
  await reader.tap();
  expect(reader.line()).toBe('Day.');
  reader.close();
});

async function openPage(title: string, hasOutages: boolean): Promise<Buffer> {
  const reading = new Reading(hasOutages, ANYTHING);
  const reader = await reading.open(snowyNight, { isOnWorkPage: true, startData: { token: tokenOf('7') } });
  const { stage } = reader;
  await reader.read();
  await reader.choose(0);
  const view = await reading.view(async () => {
    await stage.tap(500, 925);
    await stage.wait(1000);
    await stage.tapText(title);
    await stage.wait(1000);
  });
  reader.close();
  return view;
}

it.each(['存档', '剧情回顾', '重新选择', '时间线', '角色故事'])(
  'a page of the menu that is opened without a connection looks as it would have, too: %s',
  async title => {
    expect((await openPage(title, true)).equals(await openPage(title, false))).toBe(true);
  },
);
