import { afterEach, beforeEach, expect, it } from 'vitest';
import { music, sound, voice } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { openWork, type WorkReader } from './kit/WorkReader';

const work = new Work('Station');
const [waltz, rain] = [work.music('waltz.mp3'), work.music('rain.mp3')];
const [ann, bell, hello] = [work.role('Ann'), work.sound('bell.mp3'), work.voice('hello.mp3')];
work.chapter('Platform', { music: waltz }).tells(
  // Sounds belong to the line behind them.
  'Night.',
  sound(bell),
  'A bell.',
  voice(hello),
  ann.says('Hello?'),
  music(rain, { volume: 50 }),
  'Rain.',
);

/** Canvas pixels: the button of the menu, that of the settings on its page, and the middle of their switches. */
const MENU = { x: 997, y: 1847 };
const SETTINGS = { x: 96, y: 130 };
const SWITCH_X = 920;

/** How long sounds last, in milliseconds; null while they can't be had. */
let sounds: Record<string, number | null>;
let reader: WorkReader;

beforeEach(async () => {
  sounds = { 'waltz.mp3': 60_000, 'rain.mp3': 60_000, 'hello.mp3': 3000, 'bell.mp3': 3000 };
  reader = await openWork(work, { sounds, drawsOnDemand: true });
});
afterEach(() => reader.close());

/** What is heard at this moment, by file names and volumes. */
const heard = () => reader.stage.machine.sound.heard;
const WALTZ = 'waltz.mp3 0.512';
const RAIN = 'rain.mp3 0.32';

async function readTo(line: string): Promise<void> {
  while (reader.line() !== line) await reader.tap();
}

it('music that got lost on the way is heard as soon as it can be had', async () => {
  sounds['rain.mp3'] = null;
  await readTo('Rain.');
  await reader.stage.wait(10_000);
  expect(heard()).toEqual([]);
  sounds['rain.mp3'] = 60_000;
  reader.stage.machine.goOnline();
  await reader.stage.frames(2);
  expect(heard()).toEqual([RAIN]);
});

it('an effect that comes late stays silent, a voice speaks as long as its line stands', async () => {
  const { sound } = reader.stage.machine;
  sound.delayOf = url => (/hello|bell/.test(url) ? 2000 : 0);
  await readTo('A bell.');
  await reader.stage.wait(2500);
  expect(heard()).toEqual([WALTZ]);
  await readTo('Hello?');
  await reader.bookmark(0);
  await reader.stage.wait(3000);
  expect(heard()).toEqual([WALTZ, 'hello.mp3 0.512']);

  await reader.openBookmark(0);
  await reader.stage.wait(1000);
  await readTo('Rain.');
  await reader.stage.wait(3000);
  expect(heard()).toEqual([RAIN]);
});

it('auto-play goes on without a voice that cannot be had', async () => {
  sounds['hello.mp3'] = null;
  reader.engine.NqCommon.setAutoPlayStory(true);
  await reader.until(() => reader.line() === 'Hello?');
  await reader.stage.wait(3000);
  expect(reader.line()).toBe('Hello?');
  await reader.until(() => reader.line() === 'Rain.');
});

it('what the reader has switched off stays silent after a reload, until he switches it on', async () => {
  const tapSwitch = async (caption: string) => {
    await reader.stage.tap(MENU.x, MENU.y);
    await reader.stage.frames();
    await reader.stage.tap(SETTINGS.x, SETTINGS.y);
    await reader.stage.frames();
    await reader.stage.tap(SWITCH_X, reader.stage.find(caption)!.y);
    reader.engine.CustomFunc.instance.openType('close_all');
    // The button has a sound of its own.
    await reader.stage.wait(1500);
  };
  await tapSwitch('音乐');
  expect(heard()).toEqual([]);
  reader = await reader.reopen();
  await readTo('A bell.');
  await reader.stage.wait(200);
  expect(heard()).toEqual(['bell.mp3 0.512']);
  await tapSwitch('音乐');
  expect(heard()).toContain(WALTZ);
  reader = await reader.reopen();
  await reader.stage.wait(200);
  expect(heard()).toEqual([WALTZ]);
});

it('a hidden page is silent, whatever comes to the stage meanwhile', async () => {
  const { machine } = reader.stage;
  await reader.bookmark(0);
  await readTo('Rain.');
  machine.hide(true);
  await reader.openBookmark(0);
  await reader.stage.wait(1000);
  expect(heard()).toEqual([]);
  machine.hide(false);
  await reader.stage.wait(1000);
  expect(heard()).toEqual([WALTZ]);
});
