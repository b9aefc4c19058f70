import { expect, it } from 'vitest';
import type { Mode } from '../../works/writer/Chapter';
import { choice, waitFor } from '../../works/writer/flow';
import { illustration } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { openWork } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

/** Until boxes and options have come to rest, in milliseconds. */
const REST = 2000;
const CHOICES = 3;
const WIDE = { isWideScreen: '1' };

function question(mode: Mode): Work {
  const work = new Work('Question');
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const ann = work.role('Ann', { stands: 'main', picture: work.figure('ann.svg') });
  const map = work.illustration('map.svg');
  const options = () => choice({ A: [], B: [], C: [], D: [] });
  const main = work.chapter('Main', { mode });
  main.tells(fox.says('Which way?'), options(), ann.says('No idea. '.repeat(9)), options());
  main.tells(illustration(map, 'A map.'), options());
  return work;
}

it.each<Mode>(['scene', 'bust', 'phone'])(
  '%s: options leave room for a text that comes after them',
  async mode => {
    const work = question(mode);
    const files = picturesOf(work);
    const screen = async () => {
      await reader.stage.wait(REST);
      return reader.stage.pixels().toString('base64');
    };
    const covered: number[] = [];

    let reader = await openWork(work, {
      width: 270,
      height: 480,
      drawsOnDemand: true,
      pictureDelay: 300,
      files,
    });
    for (let at = 0; at < CHOICES; at++) {
      while (reader.options().length === 0) await reader.tap();
      const before = await screen();
      await reader.bookmark(0);
      reader = await reader.reopen();
      reader.engine.CoreMgrFun.closeAutoReadTips();
      await reader.openBookmark(0);
      if ((await screen()) !== before) covered.push(at);
      await reader.choose('A');
    }
    reader.close();

    expect(covered).toEqual([]);
  },
);

it.each<[Mode, layout: string]>([
  ['chat', 'tall'],
  ['chat', 'wide'],
  ['scene', 'wide'],
  ['bust', 'wide'],
  ['phone', 'wide'],
])('%s, %s: what stands above options comes down again where nothing follows', async (mode, layout) => {
  const work = new Work('Down');
  const fox = work.role('Fox', { stands: 'left' });
  const lines = Array.from({ length: 12 }, (_, at) => fox.says(`${at}.`));
  const gesture = () => waitFor({ type: 'tap', leadsTo: [] }, { type: 'hold', leadsTo: [] });
  const main = work.chapter('Main', { mode });
  main.tells(...lines, choice({ A: [], B: [] }), gesture());
  main.tells('Which way?', choice({ A: [], B: [], C: [] }), gesture());
  const size = layout === 'wide' ? { width: 480, height: 270, startData: WIDE } : { width: 270, height: 480 };
  const reader = await openWork(work, { ...size, drawsOnDemand: true });
  const screen = async () => {
    await reader.stage.wait(REST);
    // Its hint never rests.
    reader.engine.CoreMgr.instance._WaitOperator!.alpha = 0;
    return reader.stage.pixels().toString('base64');
  };
  const changed: string[] = [];
  for (const what of ['line', 'narration']) {
    while (reader.options().length === 0) await reader.tap();
    await reader.choose('A');
    const before = await screen();
    await reader.bookmark(0);
    await reader.openBookmark(0);
    if ((await screen()) !== before) changed.push(what);
    await reader.choose(0);
  }
  reader.close();
  expect(changed).toEqual([]);
});

it.each<Mode>(['scene', 'bust', 'phone'])('%s, wide: a spoken line ends above its options', async mode => {
  const work = new Work('Above');
  const fox = work.role('Fox', { stands: 'left' });
  work
    .chapter('Main', { mode })
    .tells(fox.says(`${'Which way? '.repeat(12)}Left?`), choice({ A: [], B: [] }));
  const reader = await openWork(work, { width: 480, height: 270, startData: WIDE, drawsOnDemand: true });
  while (reader.options().length === 0) await reader.tap();
  await reader.stage.wait(REST);
  const heightOf = (text: string) => reader.stage.find(text)!.y;
  const [line, option] = ['Left?', 'A'].map(heightOf);
  reader.close();
  expect(line).toBeLessThan(option);
});

it.each<Mode>(['chat', 'scene', 'bust', 'phone'])(
  '%s: while options wait, the scene is read again, and its terms open',
  async mode => {
    const work = new Work('Again');
    const tide = work.term('Tide', 'Water that comes and goes.');
    const fox = work.role('Fox', { stands: 'left' });
    const said = Array.from({ length: 80 }, (_, at) => `word${at}`);
    const lines =
      mode === 'chat' ? said.slice(0, 20).map(word => fox.says(word)) : [fox.says(said.join(' '))];
    work
      .chapter('Main', { mode })
      .tells('Dusk.', ...lines, choice({ A: [], B: [] }), fox.says(`A ${tide}?`), choice({ C: [], D: [] }));
    const reader = await openWork(work, { drawsOnDemand: true });
    const { stage } = reader;
    const readOn = async () => {
      while (reader.options().length === 0) {
        await stage.tap(10, 900);
        await stage.wait(300);
      }
      await stage.wait(REST);
    };
    await readOn();
    const before = stage.pixels();
    await stage.press(400, 1250);
    for (let way = 0; way <= 200; way += 40) await stage.move(400, 1250 + way);
    await stage.wait(REST);
    const isMoved = !stage.pixels().equals(before);
    await stage.release(400, 1450);
    await reader.choose('B');
    await readOn();
    await stage.tapText('Tide');
    const isOpen = stage.sees('Water that comes and goes.');
    reader.close();
    expect([isMoved, isOpen]).toEqual([true, true]);
  },
);

it.each<Mode>(['scene', 'bust', 'phone'])(
  '%s: whoever takes a lower option before all have come in reads on as usual',
  async mode => {
    const work = new Work('Quick');
    const ann = work.role('Ann', { stands: 'main' });
    const fox = work.role('Fox', { stands: 'left' });
    const options = Object.fromEntries([...'ABCDEF'].map(title => [title, [] as never[]]));
    const main = work.chapter('Main', { mode });
    main.tells(fox.says('Which way?'), choice(options), ann.says('This way.'), fox.says('So be it.'));
    const read = async (hesitation: number) => {
      const reader = await openWork(work, { width: 270, height: 480, drawsOnDemand: true });
      await reader.stage.tap(5, 200);
      await reader.until(() => reader.stage.sees('F'));
      await reader.stage.wait(hesitation);
      await reader.stage.tapText('F');
      const pictures: string[] = [];
      for (const line of ['This way.', 'So be it.']) {
        await reader.until(() => reader.line() === line);
        await reader.stage.wait(REST);
        pictures.push(reader.stage.pixels().toString('base64'));
        await reader.tap();
      }
      reader.close();
      return pictures;
    };
    const usual = await read(REST);
    const changed = [];
    for (const hesitation of [50, 100, 150, 200]) {
      const pictures = await read(hesitation);
      if (pictures.join() !== usual.join()) changed.push(hesitation);
    }
    expect(changed).toEqual([]);
  },
);
