import { afterEach, expect, it } from 'vitest';
import type { PlayerEntries } from '../../game/Main';
import { settings } from '../../platform/settings';
import { play, player } from '../../web/game/player';
import { ANSWERS, BELLS, busyInn, DOORS } from '../kit/game/busyInn';
import { type GameReader, look, openGame } from '../kit/game/GameReader';
import { smallGame } from '../kit/game/smallGame';
import { boxOf, seenElements } from '../kit/seenElements';
import { Author } from '../stories/Author';

const NEW_GAME = 'Graphics/Button/plain-new.svg';
const FROM_THE_START = '从头开始';
const SEEDS = [1, 2, 3, 4, 5];
const DEEDS = 150;
/** Milliseconds that a picture takes to come. */
const SLOW = 150;

let reader: GameReader;

afterEach(() => reader.close());

/** The middles of all that takes taps. */
function places(): { x: number; y: number }[] {
  const { canvases } = reader.stage.host;
  return canvases
    .flatMap(seenElements)
    .filter(element => element.listeners?.size)
    .map(boxOf)
    .map(({ left, right, top, bottom }) => ({ x: (left + right) / 2, y: (top + bottom) / 2 }));
}

/** Does something that no reader with patience would do just now. */
async function act(author: Author): Promise<void> {
  const { stage } = reader;
  const below = (limit: number) => author.below(limit);
  const all = places();
  const { x, y } = all[below(all.length)] ?? { x: 9, y: 9 };
  const key = { keyCode: [67, 90][below(2)] };
  const deeds = [
    () => reader.tap(),
    () => stage.tap(x, y),
    () => stage.tap(x, y),
    async () => {
      await stage.press(x, y);
      await stage.frames(below(90));
      await stage.move(below(1280), below(720));
      await stage.release(x, y);
    },
    async () => {
      player.OnKeyDown(key);
      await stage.frames(below(30));
      player.OnKeyUp(key);
    },
    () => player.SCUIExternalGoBack(),
    () => player.setWindowLine(below(2) === 0),
    () => player.WebUserChangeData(),
    () => stage.machine.hide(below(2) === 0),
  ];
  await deeds[below(deeds.length)]();
  await stage.frames(below(20));
}

it.each(SEEDS)('whatever restless reader %i does, the work goes on and begins again', async seed => {
  reader = await openGame(smallGame().game, { drawsOnDemand: true, pictureDelay: SLOW });
  const { stage, rt } = reader;
  const author = new Author(seed);
  const start = async () => {
    await reader.until(() => reader.sees(FROM_THE_START) || reader.seesPicture(NEW_GAME));
    if (reader.sees(FROM_THE_START)) await reader.tapText(FROM_THE_START);
    await reader.tapPicture(NEW_GAME);
  };
  await start();
  for (let deeds = 0; deeds < DEEDS && rt.tv; deeds++) await act(author);
  player.setWindowLine(true);

  (globalThis as unknown as PlayerEntries).exitGame();
  expect(stage.host.canvases).toEqual([]);
  await stage.wait(1000);
  expect(stage.machine.sound.playing).toEqual([]);
  play(settings.games[1]);
  await start();
  await reader.until(() => reader.line() === 'The lamp is low.');
  expect(stage.machine.lines.filter(line => /(Type|Range|Reference)Error/.test(line))).toEqual([]);
});

/** Whoever breaks in, and whatever leads away: the story waits, and goes on. */
it.each(Array.from({ length: 16 }, (_, at) => at + 1))(
  'an inn whose bells are rung by restless reader %i closes all the same',
  async seed => {
    const isSplit = seed % 2 === 0;
    const answerDelay = () => (isSplit ? SLOW : 0);
    reader = await openGame(busyInn({ isSplit }), { drawsOnDemand: true, answerDelay });
    const { stage, rt } = reader;
    const author = new Author(seed);
    const any = <T>(list: readonly T[]): T => list[author.below(list.length)];
    const readOn = async () => {
      const answer = ANSWERS.find(reader.sees, reader);
      if (!['SGame', 'SStart'].includes(rt.tv.scene.kind)) player.SCUIExternalGoBack();
      else if (answer) {
        await look(stage);
        // Time may have run out while he looked.
        if (reader.sees(answer)) await stage.tapText(answer);
      } else if (!rt.tv.canvas.ButtonChoice.isFinish()) await stage.tap(DOORS[0].x, DOORS[0].y);
      else await reader.tap();
    };
    const deeds = [
      readOn,
      readOn,
      () => stage.tap(any(BELLS).x, BELLS[0].y),
      () => stage.tap(any(BELLS).x, BELLS[0].y),
      async () => {
        const { x, y } = any(places()) ?? BELLS[0];
        await stage.tap(x, y);
      },
      () => player.OnKeyUp({ keyCode: 67 }),
    ];
    await reader.tapPicture(NEW_GAME);
    await reader.until(() => rt.tv.scene.kind === 'SGame');
    for (let count = 0; count < 40 && rt.tv.scene.kind !== 'STitle'; count++) {
      await any(deeds)();
      await stage.frames(author.below(30));
    }
    for (let taps = 0; rt.tv.scene.kind !== 'STitle'; taps++) {
      expect([taps, stage.texts()]).not.toEqual([150, expect.anything()]);
      await readOn();
      await stage.frames(20);
    }
    expect(stage.machine.lines.filter(line => /(Type|Range|Reference)Error/.test(line))).toEqual([]);
  },
);
