import { afterEach, it } from 'vitest';
import { MemoryStore } from '../../host/node/MemoryStore';
import { choose, goTo } from '../../works/writer/game/flow';
import { Game } from '../../works/writer/game/Game';
import { followGameEdition } from '../../works/writer/game/GameEdition';
import { saveTo } from '../../works/writer/game/screens';
import { type GameReader, openGame } from '../kit/game/GameReader';

/** The names of a journey's stories by what they tell, in the order in which the author declares them. */
type Stories = Record<string, string>;

const FIRST: Stories = { Hill: 'Hill', Valley: 'Valley', Sea: 'Sea' };

function journey(names: Stories): Game {
  const game = new Game('Journey', { font: null });
  const stories = Object.entries(names).map(([told, name]) => [told, game.story(name)] as const);
  for (const [at, [told, story]] of stories.entries()) {
    const next = stories[at + 1]?.[1];
    story.tells(`${told}, first.`, `${told}, then.`, next ? choose({ On: goTo(next) }) : []);
  }
  return game;
}

let reader: GameReader;
afterEach(() => reader.close());

it.each<[change: string, ...editions: Stories[]]>([
  ['a story before all others', { Fog: 'Fog', ...FIRST }],
  ['another name of his', { ...FIRST, Valley: 'Brook' }],
  ['a time without it', { Hill: 'Hill', Sea: 'Sea', Wood: 'Wood' }, { Wood: 'Wood', ...FIRST }],
])('who reads a work in one file finds his story again after %s', async (_change, ...editions) => {
  const store = new MemoryStore();
  const works = [FIRST, ...editions].map(journey);
  let edition: object | undefined;
  for (const work of works) edition = JSON.parse(JSON.stringify(followGameEdition(work, edition)));
  reader = await openGame(works[0], { store });
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  await reader.until(() => reader.line() === 'Hill, first.');
  await reader.tap();
  await reader.until(() => reader.line() === 'Hill, then.');
  await reader.tap();
  await reader.choose('On');
  await reader.until(() => reader.line() === 'Valley, first.');
  await reader.tap();
  await reader.until(() => reader.line() === 'Valley, then.');
  reader.close();
  reader = await openGame(works.at(-1)!, { store });
  await reader.choose('继续观看');
  await reader.until(() => reader.line() === 'Valley, then.');
  await reader.tap();
  await reader.choose('On');
  await reader.until(() => reader.line() === 'Sea, first.');
});

it('who stands at the last choice of a story finds it again when there is less to read above it', async () => {
  const store = new MemoryStore();
  const evening = (...lines: string[]) => {
    const game = new Game('Evening', { font: null });
    const [dusk, night] = [game.story('Dusk'), game.story('Night')];
    dusk.tells(lines, choose({ Sleep: 'No.', Stay: goTo(night) }));
    night.tells('The lamp is low.');
    return game;
  };
  reader = await openGame(evening('Dusk.', 'Rain.'), { store });
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  for (const line of ['Dusk.', 'Rain.']) {
    await reader.until(() => reader.line() === line);
    await reader.tap();
  }
  await reader.until(() => reader.sees('Stay'));
  reader.close();
  reader = await openGame(evening('Rain.'), { store });
  await reader.choose('继续观看');
  await reader.choose('Stay');
  await reader.until(() => reader.line() === 'The lamp is low.');
});

it('a save whose story is gone says so, and costs nobody his place in another one', async () => {
  let edition: object | undefined;
  const evening = (...names: string[]) => {
    const game = new Game('Evening', { font: null });
    const stories = names.map(name => game.story(name));
    for (const [at, story] of stories.entries()) {
      const isLast = story === stories.at(-1);
      story.tells(isLast ? [] : saveTo(1), `${story.name}.`, isLast ? [] : goTo(stories[at + 1]));
    }
    edition = followGameEdition(game, edition);
    return game;
  };
  const [first, second, third] = [evening('Dusk', 'Night'), evening('Night'), evening('Morning')];
  const store = new MemoryStore({ [`saveGuide${first.guid}0`]: '1' });
  const isGone = () => reader.sees('已没有这一章');
  reader = await openGame(first, { store });
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  await reader.until(() => reader.line() === 'Dusk.');
  await reader.tap();
  await reader.until(() => reader.line() === 'Night.');
  reader.close();
  reader = await openGame(second, { store });
  await reader.choose('继续观看');
  await reader.until(() => reader.line() === 'Night.');
  const { rt, stage } = reader;
  rt.tv.canvas.clickMenu();
  await reader.tapPicture('Graphics/Button/plain-read.svg');
  await reader.until(() => rt.tv.scene.kind === 'SSavefile' && !rt.tv.scene.waits);
  await stage.wait(400);
  const { x, y } = second.look.saves.area;
  await stage.tap(x + 50, y + 50);
  await reader.until(isGone);
  reader = await reader.reopen();
  await reader.choose('继续观看');
  await reader.until(() => reader.line() === 'Night.');
  reader.close();
  reader = await openGame(third, { store });
  await reader.choose('继续观看');
  await reader.until(isGone);
  await reader.choose('从头开始');
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  await reader.until(() => reader.line() === 'Morning.');
});
