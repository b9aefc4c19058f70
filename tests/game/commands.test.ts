import { expect, it } from 'vitest';
import { IEventMaker } from '../../game/interpreter/IEventMaker';
import { registerCommands } from '../../game/interpreter/registerCommands';
import { choose, leaveFor, lifeLine, when } from '../../works/writer/game/flow';
import { backToStory, button, open, refresh } from '../../works/writer/game/screens';
import { film } from '../../works/writer/game/stage';
import { isOn } from '../../works/writer/game/values';
import { type GameReader, look, openGame } from '../kit/game/GameReader';
import { smallGame } from '../kit/game/smallGame';

/** The small work, with all that it does without. */
function everyCommand() {
  const work = smallGame({ files: { 'Graphics/Video/boats.mp4': 'film' } });
  const { game, oil, ships, morning } = work;
  const boat = game.screen('Boat');
  boat.shows(button(game.look.saves.close, leaveFor(morning)));
  const glance = game.screen('Glance').goesOnWith(refresh(), backToStory());
  ships.tells(
    lifeLine(),
    open(glance),
    film('Video/boats.mp4', { x: 0, y: 0, width: 640, height: 360 }),
    when([oil.atLeast(1), isOn('h5')], 'They wave.'),
    choose({ 'Wave back': 'They are gone.', 'Look on': 'They pass.' }),
    choose(
      { Stay: 'You stay.', Board: open(boat) },
      { background: { picture: 'plain-box.svg', x: 9, y: 9 } },
    ),
  );
  return work;
}

/** Reads on, and does what the reader wants as soon as it can be done, one after another. */
async function read(reader: GameReader, wishes: (string | { x: number; y: number })[]): Promise<void> {
  const { stage, rt } = reader;
  const isAsked = (name: string) => rt.tv.storyList.currentStory?.event?.constructor.name === name;
  for (const wish of wishes) {
    const canBe = () => (typeof wish === 'string' ? reader.sees(wish) : isAsked('IButtonDif'));
    for (let times = 0; !canBe(); times++) {
      if (times > 200) throw new Error(`no way to ${JSON.stringify(wish)}: ${stage.texts().join(' / ')}`);
      await reader.tap();
      await stage.frames(5);
    }
    if (typeof wish === 'string') await reader.tapText(wish);
    else {
      await look(stage);
      await stage.tap(wish.x, wish.y);
    }
    await stage.frames(5);
  }
}

it('a work with every command there is plays to its end', async () => {
  registerCommands();
  const { game } = everyCommand();
  const events = [...game.stories, ...game.screens, ...game.floating].flatMap(part => part.events);
  const codes = [...IEventMaker.keys()].sort((a, b) => a - b);
  expect([...new Set(events.map(({ code }) => code))].sort((a, b) => a - b)).toEqual(codes);

  const reader = await openGame(game, { drawsOnDemand: true });
  await reader.until(() => reader.seesPicture('Graphics/Button/plain-new.svg'));
  const begun = new Set<number>();
  const interpreter = Object.getPrototypeOf(reader.rt.tv.inter);
  const { MakerEvent } = interpreter;
  interpreter.MakerEvent = function (event: { Code: number }) {
    begun.add(event.Code);
    return MakerEvent.call(this, event);
  };
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  const [first, second] = [
    { x: 350, y: 350 },
    { x: 850, y: 350 },
  ];
  await read(reader, ['Fill the lamp', 'Wave back', 'Stay', first, 'Again']);
  await read(reader, ['Save the oil', 'Look on', 'Stay', second, 'Again']);
  await read(reader, ['Go to bed', 'Look on', 'Board']);
  await reader.until(() => reader.rt.tv.scene.kind === 'SCUI' && !reader.rt.tv.scene.waits);
  await reader.stage.frames(5);
  await reader.tapPicture('Graphics/Button/plain-close.svg');
  await read(reader, ['Leave']);
  await reader.until(() => reader.rt.tv.scene.kind === 'STitle');
  expect(codes.filter(code => !begun.has(code))).toEqual([]);
  expect(reader.stage.machine.lines.filter(line => /Error/.test(line))).toEqual([]);
  reader.close();
});
