import { afterEach, expect, it } from 'vitest';
import type { Mode } from '../works/writer/Chapter';
import { goTo, login } from '../works/writer/flow';
import { chat, pictureBook } from '../works/writer/looks';
import { closeScene } from '../works/writer/Scene';
import { sceneButton } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { label } from '../works/writer/widgets';
import { openWork, type WorkReader } from './kit/WorkReader';

/** Until a page has rolled to its last line. */
const REST = 2000;
/** Half of a line and of a button, in design pixels. */
const [LINE, BUTTON] = [26, 56];
/** From the middle of the value's ring to the screen's edge, in design pixels. */
const GAUGE = 235;
/** Beside the menu's, in canvas pixels. */
const OWN_BUTTON = { x: 819, y: 1824 };
const LAST = 'the end of it';
/** Words that fill a speech box, and a page. */
const [BOX, PAGE] = [9, 70];

const MODES = {
  scene: BOX,
  bust: BOX,
  phone: BOX,
  chat: PAGE,
  pictureBook: PAGE,
} satisfies Partial<Record<Mode, number>>;

let reader: WorkReader;
afterEach(() => reader.close());

it.each([
  [1080, 1920],
  [1080, 2340],
  [1536, 2048],
])('stand below all that is read on a screen of %i by %i', { timeout: 60_000 }, async (width, height) => {
  const work = new Work('Long lines');
  const fox = work.role('Fox');
  work.barNumber('Trust', { sections: [{ name: '客人', to: 9, colour: '#d98f3b' }], gauge: 'name' });
  const chapters = Object.keys(MODES).map(mode =>
    work.chapter(mode, { mode: mode as Mode, look: { ...chat('Fox'), ...pictureBook } }),
  );
  Object.values(MODES).forEach((length, at) => {
    const text = `${'Much is to be told. '.repeat(length)}${LAST}.`;
    const next = chapters[at + 1];
    chapters[at].tells(...(length === BOX ? [text] : []), fox.says(text), ...(next ? [goTo(next)] : []));
  });
  reader = await openWork(work, { width, height, drawsOnDemand: true });
  const scale = Math.min(width / 1080, height / 1920);
  while (!reader.hasEnded) {
    await reader.stage.wait(REST);
    const [line, button] = [reader.stage.find(LAST)!, reader.stage.find('客人')!];
    const { name } = chapters.find(({ id }) => id === reader.core.chapterId)!;
    const fromEdge = (width - button.x) / scale;
    expect([name, line.y + LINE * scale < button.y - BUTTON * scale]).toEqual([name, true]);
    expect(Math.abs(fromEdge - GAUGE)).toBeLessThan(3);
    await reader.tap();
  }
});

it("a work's own one opens its scene over the story, and is there when the story wants it", async () => {
  const work = new Work('Pocket', { material: new URL('../works/lastFerry/', import.meta.url) });
  const pocket = work.scene('Pocket');
  pocket.shows(label('A key.', { x: 100, y: 300, tapped: [closeScene()] }));
  work.button(work.illustration('badge.svg'), pocket);
  const landing = work.child('Landing', { mode: 'bust' }).tells('Landing.');
  work
    .chapter('Stairs')
    .tells('One.', sceneButton(true), 'Two.', goTo(landing), sceneButton(false), 'Three.');
  reader = await openWork(work, { drawsOnDemand: true });
  const tapButton = async () => {
    await reader.stage.tap(OWN_BUTTON.x, OWN_BUTTON.y);
    await reader.stage.wait(REST);
  };
  await tapButton();
  expect([reader.stage.sees('A key.'), reader.line()]).toEqual([false, 'Two.']);
  await tapButton();
  expect(reader.stage.sees('A key.')).toBe(true);
  await reader.stage.tapText('A key.');
  await reader.until(() => !reader.stage.sees('A key.'));
  expect(reader.line()).toBe('Two.');
  while (reader.line() !== 'Three.') await reader.tap();
  await tapButton();
  expect(reader.stage.sees('A key.')).toBe(false);
});

it('stand side by side after a login, also when the work’s own one is hidden', async () => {
  const work = new Work('Login');
  work.button(work.illustration('bell.svg'), work.scene('Map'));
  work.barNumber('Trust', { sections: [{ name: '客人', to: 9, colour: '#d98f3b' }], gauge: 'name' });
  work.chapter('One').tells('One.', login(), 'Two.');
  reader = await openWork(work, { drawsOnDemand: true });
  await reader.tap();
  await reader.stage.wait(REST);
  expect(Math.abs(windowInfo.width - reader.stage.find('客人')!.x - GAUGE)).toBeLessThan(3);
});
