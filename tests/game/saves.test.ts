/*
 * Saves works at many moments, loads each of the saves chosen, and compares how the story goes on
 * with how it went on without a load. `EverySave` plays a work once and keeps its moments; an
 * empty list from `compare` means that there was no difference. Long works are only sampled. The
 * last tests look at single loads more closely: late pictures, loads made by the story itself, and
 * states that a load has to end.
 */
import { describe, expect, it } from 'vitest';
import { lateBowl } from '../../works/lateBowl';
import { digestOf } from '../../works/writer/game/digest';
import { choose, pause, quickPlay, toTitle, when } from '../../works/writer/game/flow';
import { Game, type GameSettings } from '../../works/writer/game/Game';
import { loadFrom, saveTo } from '../../works/writer/game/screens';
import { Layer } from '../../works/writer/game/stage';
import { GameAuthor } from '../games/GameAuthor';
import { checkGame } from '../games/GameCheck';
import { busyInn } from '../kit/game/busyInn';
import { EverySave } from '../kit/game/EverySave';
import { type GameOptions, openGame } from '../kit/game/GameReader';
import { smallGame } from '../kit/game/smallGame';
import { rectangle } from '../kit/svg';
import { sourceOf } from '../stories/Story';

const START = 'Graphics/Button/plain-new.svg';
const WAY = { options: ['Fill the lamp', 'Hold on', 'Leave'] };

/** Old works, split ones, and pictures that come late. Each takes its own part of the moments. */
const WORKS: [name: string, settings: GameSettings, device: GameOptions][] = [
  ['of the newest version', {}, {}],
  ['of version 105, with late pictures', { format: 105 }, { pictureDelay: 300 }],
  ['of version 104', { format: 104 }, {}],
  ['of version 103, in many files', { format: 103, isSplit: true }, { pictureDelay: 60 }],
];

/** Of the moments of a long work: all of them would take minutes. */
const PART = 23;

describe.each(WORKS)('a work %s', (_, settings, device) => {
  it('goes on from every save as it would have gone on by itself', async () => {
    const saves = await EverySave.of(smallGame(settings).game, WAY, device);
    // Found by identity, as two settings with the same content would still be different objects.
    // The index is where this work begins: the third one takes the moments 2, 6, 10 and so on, so
    // the four together cover each remainder.
    const first = WORKS.findIndex(([, other]) => other === settings);
    // With no moments, the loop would pass without comparing anything.
    expect(saves.moments.length).toBeGreaterThan(40);
    for (let at = first; at < saves.moments.length; at += WORKS.length) {
      const moment = saves.moments[at];
      // The name stands on both sides, so that a failure tells which moment it was.
      expect([moment.name, await saves.compare(moment)]).toEqual([moment.name, []]);
    }
  });
});

it('the last bowl of the evening is served after every load, too', { timeout: 120_000 }, async () => {
  const saves = await EverySave.of(lateBowl, {
    options: ['“灯泡，老K那儿有。”', '（给她加汤）', '“八块。”', '“送你的。”', '回到街口'],
    exit: { x: 1030, y: 625 },
  });
  expect(saves.moments.length).toBeGreaterThan(300);
  // More than 300 moments in steps of 23 make at least 14 comparisons.
  for (let at = 0; at < saves.moments.length; at += PART) {
    const moment = saves.moments[at];
    expect([moment.name, await saves.compare(moment)]).toEqual([moment.name, []]);
  }
});

it('stories called by notes, rooms and doors come back from every save', async () => {
  const exit = { x: 930, y: 530 };
  const saves = await EverySave.of(busyInn({}), { options: ['(greet)', '(nod)', '(stay)'], exit });
  expect(saves.moments.length).toBeGreaterThan(20);
  for (const moment of saves.moments) {
    expect([moment.name, await saves.compare(moment)]).toEqual([moment.name, []]);
  }
});

it.each([2, 7, 12])('a work that nobody has read before comes back from its saves: seed %i', async seed => {
  const author = new GameAuthor(seed);
  const story = author.write();
  // `checkGame` gives nothing if it finds no difference, and `differences` is then undefined.
  // Otherwise the message shows the moment and the source of the story, which is enough to repeat
  // it.
  const { moment, differences } = (await checkGame(story, author.options, 8)) ?? {};
  expect(differences, `${moment}\n${sourceOf(story)}`).toBeUndefined();
});

it('a save made by hand brings back a line, a choice, a chat and a storm', async () => {
  const saves = await EverySave.of(smallGame().game, WAY);
  for (const stop of [1, 2, 6, 12]) expect([stop, await saves.compareByHand(stop)]).toEqual([stop, []]);
});

it('a load shows its moment as a whole, however late its pictures are', async () => {
  const [yard, picture] = ['Background/yard.svg', rectangle('#3a7b5c', 1280)];
  const game = new Game('Yard', { files: { [`Graphics/${yard}`]: picture } });
  game.story('Yard').tells(new Layer(1).show(yard), saveTo('auto'), pause(99));
  // The picture comes 300 ms late, on the first reading and again on the load.
  const answerDelay = (url: string) => (url.endsWith(digestOf(picture)) ? 300 : 0);
  let reader = await openGame(game, { drawsOnDemand: true, answerDelay });
  await reader.tapPicture(START);
  // Past the save, which is event 1: the story now stands at the pause, event 2.
  await reader.until(() => reader.rt.tv.inter.pos === 2);
  reader = await reader.reopen();
  await reader.choose('继续观看');
  await reader.stage.wait(100);
  // The offer is gone after 100 ms, though the picture can't have come yet.
  expect(reader.sees('继续观看')).toBe(false);
  await reader.until(() => reader.rt.tv.scene.kind === 'SGame');
  const first = Buffer.from(reader.stage.pixels());
  await reader.stage.wait(1000);
  // The first picture of the game was complete: a second later nothing has been added to it.
  expect(reader.stage.pixels().equals(first)).toBe(true);
  reader.close();
});

it('a story that saves and loads by itself goes on from there', async () => {
  const game = new Game('Again');
  const loads = game.keptNumber();
  // The number outlives a load, or the story would go round forever. It is 0 and then 1 when
  // asked, so there are two loads, and at 2 the story goes on: "Two." is read three times in all.
  const again = when(loads.below(2), [loads.add(1), loadFrom(2)]);
  game.story('Again').tells('One.', saveTo(2), 'Two.', again, 'Three.');
  const reader = await openGame(game, { drawsOnDemand: true });
  await reader.tapPicture(START);
  const pictures: Buffer[] = [];
  for (const line of ['One.', 'Two.', 'Two.', 'Two.', 'Three.']) {
    await reader.until(() => reader.line() === line);
    pictures.push(Buffer.from(reader.stage.pixels()));
    await reader.tap();
  }
  // Pictures 1 to 3 are those of "Two.": each load must bring back the same view.
  expect([pictures[2].equals(pictures[1]), pictures[3].equals(pictures[1])]).toEqual([true, true]);
  reader.close();
});

it('a story that hurries on by itself does so no more behind a load, or in a new game', async () => {
  const game = new Game('Hurry');
  // The save lies before the hurry begins, so loading it has to bring back the slow pace as well.
  game
    .story('Hurry')
    .tells(saveTo(2), 'One.', quickPlay(true), 'Two.', choose({ Again: loadFrom(2), Leave: toTitle() }));
  const reader = await openGame(game, { drawsOnDemand: true });
  await reader.tapPicture(START);
  // The line must still stand after 60 frames, which it wouldn't if the story went on by itself.
  const readsOne = async () => {
    await reader.until(() => reader.line() === 'One.');
    await reader.stage.frames(60);
    expect(reader.line()).toBe('One.');
    await reader.tap();
  };
  await readsOne();
  await reader.choose('Again');
  await readsOne();
  await reader.choose('Leave');
  await reader.tapPicture(START);
  await readsOne();
  reader.close();
});
