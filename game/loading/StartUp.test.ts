import { afterEach, describe, expect, it } from 'vitest';
import { settings } from '../../platform/settings';
import { type GameReader, openGame } from '../../tests/kit/game/GameReader';
import { rectangle } from '../../tests/kit/svg';
import { play } from '../../web/game/player';
import { Game } from '../../works/writer/game/Game';
import { says } from '../../works/writer/game/lines';
import { publishGame } from '../../works/writer/game/publish';
import type { PlayerEntries } from '../Main';

const RESUME = '继续观看';
const player = globalThis as unknown as PlayerEntries;

let reader: GameReader;
afterEach(() => reader.close());

const spoken = () => reader.stage.machine.sound.playing.length;
const comesTo = (line: string) => reader.until(() => reader.line() === line);

/** A line, and its recording if it has one. */
function work(index: number, isSpoken: boolean): Game {
  const game = new Game(`Work ${index}`, { index, look: { title: { isSkipped: true } } });
  const story = game.story('One').tells(says('Keeper', `Line ${index}.`, { voice: 1 }));
  const recordings = [{ voice: 1, story, name: 'a.mp3', content: 'a' }];
  const mods = [{ id: 'm', version: '1', speakers: ['Keeper'], recordings }];
  if (isSpoken) game.voices = { id: 'v', version: '1', mods };
  return game;
}

it('a work that follows another one has voices of its own alone', async () => {
  const { files, record } = publishGame(work(2, false));
  reader = await openGame(work(1, true), { files });
  await comesTo('Line 1.');
  expect(spoken()).toBe(1);
  player.exitGame();
  settings.games = { 2: record };
  play(record);
  await reader.until(() => reader.rt.tv?.storyList?.currentStory?.event);
  await reader.stage.frames(5);
  expect(spoken()).toBe(0);
});

it('voices that could not be had are asked for again by the next start', async () => {
  let isLost = true;
  reader = await openGame(work(1, true), {
    trouble: url => (isLost && url.includes('group.bin') ? 0 : undefined),
  });
  await comesTo('Line 1.');
  expect(spoken()).toBe(0);
  player.exitGame();
  isLost = false;
  play(settings.games[1]);
  await reader.until(() => reader.sees(RESUME));
  await reader.tapText(RESUME);
  await comesTo('Line 1.');
  expect(spoken()).toBe(1);
});

it.each(['oapi_map', 'Game_mini.bin'])(
  'one request for %s without an answer holds up no start',
  async file => {
    let asked = 0;
    const answerDelay = (url: string) => (url.includes(file) && ++asked === 1 ? 1e9 : 0);
    reader = await openGame(work(1, false), { answerDelay });
    await reader.until(() => reader.line() === 'Line 1.', 20_000);
    expect(asked).toBe(2);
  },
);

it('a picture of the splash that never comes holds up the start once', async () => {
  reader = await openGame(work(1, false), {
    answerDelay: url => (url.includes('newLoading/logo') ? 1e9 : 0),
  });
  await reader.until(() => reader.line() === 'Line 1.', 6000);
});

it('a finger that lay on the screen when the player was left hurries nobody on', async () => {
  const game = new Game('Work', { index: 1, look: { title: { isSkipped: true } } });
  game.story('One').tells(says('Keeper', 'One.'), says('Keeper', 'Two.'));
  const reader = await openGame(game);
  const { rt, stage } = reader;
  await reader.until(() => reader.line() === 'One.');
  await stage.press(100, 100);
  await stage.frames(5);
  (globalThis as unknown as PlayerEntries).exitGame();
  play(settings.games[1]);
  await reader.choose('从头开始');
  await reader.until(() => rt.tv?.storyList?.currentStory?.event);
  await stage.frames(100);
  expect([rt.onTouchDown, reader.line()]).toEqual([false, 'One.']);
  reader.close();
});

it('a work that is started again while it is read begins alone', async () => {
  const game = new Game('Work', { index: 1, look: { title: { isSkipped: true } } });
  game.story('One').tells(says('Keeper', 'One.'));
  const reader = await openGame(game);
  await reader.until(() => reader.line() === 'One.');
  play(settings.games[1]);
  await reader.stage.frames(5);
  expect(reader.stage.host.canvases).toHaveLength(1);
  await reader.choose('从头开始');
  await reader.until(() => reader.line() === 'One.');
  reader.close();
});

describe('an advert', () => {
  const AD = 'http://ads.example/boat.svg';
  const PROMPT = '点击任意位置进入';
  let opened: unknown[];

  /** One that is as large as the screen, on a splash that lasts a little. */
  async function show(isLost: boolean): Promise<void> {
    opened = [];
    const list = JSON.stringify({ status: 1, data: { ad: { imgurl: AD, adurl: 'http://ads.example' } } });
    reader = await openGame(work(1, false), {
      trouble: url => {
        if (url === AD) return isLost ? 0 : rectangle('#884422', 1280, 720);
        return url.includes('ad_list') ? list : undefined;
      },
      device: { openWebView: (_style, address) => void opened.push(address) },
    });
  }

  it('lets the reader in by the words that say so, and opens its page everywhere else', async () => {
    await show(false);
    await reader.until(() => reader.sees(PROMPT));
    await reader.stage.tap(640, 100);
    expect([opened, reader.sees(PROMPT)]).toEqual([['http://ads.example'], true]);
    await reader.tapText(PROMPT);
    await comesTo('Line 1.');
    expect(opened).toHaveLength(1);
  });

  it('holds nobody up when its picture does not come', async () => {
    await show(true);
    await comesTo('Line 1.');
  });
});
