import { afterEach, expect, it } from 'vitest';
import type { Mode } from '../works/writer/Chapter';
import { choice } from '../works/writer/flow';
import { openScene } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { group, label, list } from '../works/writer/widgets';
import { openWork, type WorkReader } from './kit/WorkReader';

/** Pixels from the top at which something can be scrolled in all modes. */
const HEIGHT = 800;
/** Longer than the wheel's drag takes to end. */
const REST = 500;

let reader: WorkReader;

afterEach(() => reader.close());

const names = (count: number) => Array.from({ length: count }, (_, at) => `Line ${at + 1}.`);

async function turn(amount: number, times = 1, height = HEIGHT): Promise<void> {
  for (let turned = 0; turned < times; turned++) await reader.stage.turnWheel(amount, undefined, height);
  await reader.stage.wait(REST);
}

const place = () => [reader.core.currentSid, reader.core.current_cmd?.code, reader.options()];

async function open(mode: Mode, count: number, options = ['Yes', 'No']): Promise<void> {
  const work = new Work('Long', { id: '7' });
  const fox = work.role('Fox', { stands: 'left' });
  const answers = Object.fromEntries(options.map(option => [option, ['Good.']]));
  work.chapter('Long', { mode }).tells(...names(count).map(line => fox.says(line)), choice(answers));
  reader = await openWork(work, { drawsOnDemand: true });
}

it.each(['chat', 'pictureBook', 'article'] as const)(
  'the wheel goes through what was told, and reads nothing on: %s',
  async mode => {
    await open(mode, 30);
    while (mode !== 'article' && reader.line() !== 'Line 30.') await reader.tap();
    const before = place();
    await turn(1, 40);
    expect([reader.stage.sees('Line 1.'), reader.stage.sees('Line 30.')]).toEqual([true, false]);
    await turn(-1, 40);
    expect([reader.stage.sees('Line 1.'), reader.stage.sees('Line 30.')]).toEqual([false, true]);
    expect(place()).toEqual(before);
  },
);

it.each(['scene', 'chat', 'bust', 'phone'] as const)(
  'where nothing can be scrolled the wheel does nothing, and taps go on as ever: %s',
  async mode => {
    await open(mode, 3);
    const before = place();
    await turn(-1, 5);
    await turn(0.01);
    await reader.stage.wait(3000);
    expect(place()).toEqual(before);
    await reader.tap();
    expect(reader.line()).toBe('Line 2.');
  },
);

it.each(['chat', 'article'] as const)(
  'over options that all fit the wheel scrolls the text behind them, and taps none: %s',
  async mode => {
    await open(mode, 30);
    await reader.read();
    await reader.stage.wait(3 * REST);
    const before = place();
    for (const option of ['Yes', 'No']) {
      const { y } = reader.stage.find(option, true)!;
      await turn(1, 40, y);
      expect([reader.stage.sees('Line 1.'), reader.stage.sees('Line 30.')]).toEqual([true, false]);
      await turn(-1, 40, y);
      expect([reader.stage.sees('Line 1.'), reader.stage.sees('Line 30.')]).toEqual([false, true]);
    }
    expect(place()).toEqual(before);
    // What lies below the menu stays still.
    const { y } = reader.stage.find('No', true)!;
    await reader.stage.tap(1000, 1850);
    await reader.until(() => reader.stage.sees('存档'));
    await turn(1, 40, y);
    reader.engine.CustomFunc.instance.observe.notice('close_all');
    await reader.stage.wait(REST);
    expect([reader.stage.sees('Line 1.'), reader.stage.sees('Line 30.')]).toEqual([false, true]);
    // A finger on an option is for the option alone, however it trembles.
    const no = reader.stage.find('No', true)!;
    const line = reader.stage.find('Line 30.')!;
    await reader.stage.press(no.x, no.y);
    for (const way of [-20, 0, 20, 50]) await reader.stage.move(no.x, no.y + way);
    expect(reader.stage.find('Line 30.')!.y).toBe(line.y);
    await reader.stage.release(no.x, no.y + 50);
    await reader.until(() => reader.stage.sees('Good.'));
  },
);

it('the wheel brings the last of many options into view, and takes none', async () => {
  const options = Array.from({ length: 20 }, (_, at) => `Door ${at + 1}`);
  await open('scene', 1, options);
  await reader.read();
  await reader.stage.wait(REST);
  const before = place();
  const { y } = reader.stage.find('Door 2')!;
  expect(reader.stage.sees('Door 20')).toBe(false);
  await turn(-1, 10, y);
  expect([reader.stage.sees('Door 20'), place()]).toEqual([true, before]);
  await reader.stage.tapText('Door 20');
  await reader.until(() => reader.line() === 'Good.');
});

it('a list in a scene takes the wheel, and the story below it nothing', async () => {
  const work = new Work('Letters', { id: '7' });
  const post = work.list();
  const row = work.showcase('Row', { w: 800, h: 120 });
  const title = row.takes(row.text());
  row.shows(group({ w: 800, h: 110, color: '#604020' }), label(`${title}`, { x: 20, y: 20 }));
  const scene = work.scene('Desk');
  const picked = scene.number();
  scene.shows(
    group({ x: 100, y: 200 }, list(post, row, { w: 800, h: 1200, picked })),
    label(`Number ${picked}`, { x: 100, y: 20 }),
  );
  const hall = work.chapter('Hall', { mode: 'chat' });
  hall.tells(...names(20), openScene(scene), 'Done.');
  reader = await openWork(work, { drawsOnDemand: true });
  reader.engine.DataStore.instance.setVal(post.path, names(60));
  while (!reader.isInScene) await reader.tap();
  await reader.until(() => reader.stage.sees('Line 2.'));
  await turn(-1, 40);
  expect([reader.stage.sees('Line 60.'), reader.stage.sees('Number 0')]).toEqual([true, true]);
});
