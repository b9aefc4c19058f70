import { afterEach, beforeEach, expect, it } from 'vitest';
import { DAnimation } from '../../game/data/DAnimation';
import { DMain } from '../../game/data/DMain';
import { DoafData } from '../../game/data/DoafData';
import { OByteReader } from '../../game/data/OByteReader';
import { DWmodData, DWmodStory } from '../../game/data/wmod';
import { rt } from '../../game/runtime/globals';
import type { Format, Game } from '../../works/writer/game/Game';
import { voiceFiles } from '../../works/writer/game/voices';
import { bareGame } from '../kit/game/bareGame';
import { smallGame } from '../kit/game/smallGame';
import { openStage, type Stage } from '../kit/Stage';

/** The letters that a story file begins with. */
const LETTERS = 6;

let stage: Stage;

beforeEach(async () => {
  stage = await openStage({ width: 1280, height: 720 });
  bareGame(stage);
});

afterEach(() => stage.close());

const readerOf = (game: Game, path: string) => new OByteReader(game.fileAt(path) as Uint8Array);

function read(game: Game): { data: DMain; reader: OByteReader } {
  rt.isNew = game.isSplit;
  const file = game.files[game.isSplit ? 'game00.bin' : 'data/game.bin'];
  const reader = new OByteReader(file as Uint8Array);
  reader.cursor = LETTERS;
  return { data: new DMain(reader), reader };
}

it.each([100, 101, 102, 103, 104, 105, 106] as const)(
  'are read to their ends in version %i',
  (format: Format) => {
    for (const isSplit of [false, true]) {
      const { game } = smallGame({ format, isSplit });
      const { data, reader } = read(game);
      expect(reader.cursor).toBe(reader.length);
      expect([data.Headr.ver, data.System.Buttons.length]).toEqual([format, game.styles.length]);
      expect(data.System.Setting.TitleButton.index).toBe(game.look.settings.title.style.index);
      expect(data.System.Cuis?.length).toBe(format >= 103 ? 1 : undefined);
      expect(data.DFloatButton.length).toBe(format >= 104 ? 1 : 0);
      expect(data.chatCharacter.chatCharacters.length).toBe(format >= 105 ? 1 : 0);
    }
  },
);

it('tell the stories as they were written', () => {
  const { game, ships } = smallGame();
  const { data } = read(game);
  for (const { id, name, events } of game.stories) {
    const story = data.readStoryFromData(id)!;
    expect(story.Name).toBe(name);
    expect(story.events.map(({ Code, Indent }) => [Code, Indent])).toEqual(
      events.map(({ code, indent }) => [code, indent]),
    );
  }
  const line = data.getLocalStoryData(ships.id)!.events.find(({ Code }) => Code === 100)!;
  expect(line.Argv[2]).toBe('Nobody reads this.');
});

it('bring screens, controls and contacts with their places', () => {
  const { game, oil } = smallGame();
  const { data } = read(game);
  const [screen] = data.System.Cuis!;
  screen.loadEventData();
  expect(screen.controls.map(({ type, x, index }) => [type, x, index])).toEqual([
    [3, 40, 0],
    [1, 200, 0],
    [2, 200, oil.index],
    [4, 200, oil.index],
    [0, 900, game.styles.at(-1)!.index],
    [0, game.look.saves.close.x, game.look.saves.close.style.index],
  ]);
  expect(screen.controls[4].event.map(({ Code }) => Code)).toEqual([207, 150]);
  const [gauge] = data.DFloatButton;
  expect([gauge.name, gauge.x, gauge.DFloatItem[1].varIndex]).toEqual(['Gauge', 20, oil.index]);
  const captain = data.chatCharacter.GetChatCharacterByID(1)!;
  expect([captain.name, captain.bgPath, captain.msgFontSize]).toEqual(['Captain', 'plain-box.svg', 26]);
});

it('have animations of both kinds', () => {
  const { game } = smallGame();
  const waves = readerOf(game, 'Graphics/Oafs/waves.oaf2');
  const animation = new DAnimation(waves);
  expect(waves.cursor).toBe(waves.length);
  expect([animation.MaxWidth, animation.picList]).toEqual([100, ['wave-1.svg', 'wave-2.svg']]);
  expect(animation.getActionData(0)!.map(frame => frame?.[0].posX)).toEqual([0, 2, undefined]);
  expect(animation.getActionData(1)![0]![0]).toMatchObject({ posY: -8, opacity: 128 / 255, mirrorType: 1 });
  const ripple = readerOf(game, 'Graphics/Oafs/ripple.oafx');
  const pictures = new DoafData(ripple);
  expect([ripple.cursor, pictures.load, pictures.getActionData(0)!.length]).toEqual([
    ripple.length,
    true,
    12,
  ]);
});

it('have voices of their own', () => {
  const { game, evening } = smallGame();
  const recordings = [{ voice: 3, story: evening, name: 'Hello.mp3', content: 'hello' }];
  const mods = [{ id: '5', version: '2', speakers: ['Keeper'], recordings }];
  game.voices = { id: '8', version: '1', mods };
  const files = voiceFiles(game);
  const { list } = JSON.parse(files['groupbin/8/online/1/group.bin'] as string);
  expect(list).toEqual([{ roleName: 'Keeper', wmodId: '5', modUrl: 'modbin/5/online/2/mod.bin' }]);
  const mod = new DWmodData(new OByteReader(files[list[0].modUrl] as Uint8Array));
  rt.guid = game.guid;
  const pathOf = (name: string) => mod.resList.get(name)!.getUrl().split('/voices/')[1];
  expect(files[pathOf('hello.mp3')]).toBe('hello');
  const story = new DWmodStory(new OByteReader(files[pathOf('gamemod_1.bin')] as Uint8Array));
  expect(story.eventList!.get('3')!.name).toBe('Hello.mp3');
});
