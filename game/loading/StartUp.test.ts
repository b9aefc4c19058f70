import { expect, it } from 'vitest';
import { settings } from '../../platform/settings';
import { openGame } from '../../tests/kit/GameReader';
import { play } from '../../web/game/player';
import { Game } from '../../works/writer/game/Game';
import { says } from '../../works/writer/game/lines';
import { publishGame } from '../../works/writer/game/publish';
import type { PlayerEntries } from '../Main';

it('a work that follows another one has voices of its own alone', async () => {
  const works = [1, 2].map(index => {
    const game = new Game(`Work ${index}`, { index, look: { title: { isSkipped: true } } });
    const story = game.story('One').tells(says('Keeper', `Line ${index}.`, { voice: 1 }));
    return { game, story };
  });
  const [{ game, story }, second] = works;
  const recordings = [{ voice: 1, story, name: 'a.mp3', content: 'a' }];
  game.voices = {
    id: 'v',
    version: '1',
    mods: [{ id: 'm', version: '1', speakers: ['Keeper'], recordings }],
  };
  const { files, record } = publishGame(second.game);
  const reader = await openGame(game, { files });
  const spoken = () => reader.stage.machine.sound.playing.length;
  await reader.until(() => reader.line() === 'Line 1.');
  expect(spoken()).toBe(1);
  (globalThis as unknown as PlayerEntries).exitGame();
  settings.games = { 2: record };
  play(record);
  await reader.until(() => reader.rt.tv?.storyList?.currentStory?.event);
  await reader.stage.frames(5);
  expect(spoken()).toBe(0);
  reader.close();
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
