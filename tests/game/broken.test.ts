import { afterEach, expect, it } from 'vitest';
import { IEventMaker } from '../../game/interpreter/IEventMaker';
import { registerCommands } from '../../game/interpreter/registerCommands';
import type { SaveFrame } from '../../game/saves/FrameInfo';
import { MemoryStore } from '../../host/node/MemoryStore';
import { Chat } from '../../works/writer/game/chat';
import { event } from '../../works/writer/game/event';
import { choose, repeatForever, visit } from '../../works/writer/game/flow';
import { Game } from '../../works/writer/game/Game';
import { says } from '../../works/writer/game/lines';
import { publishGame } from '../../works/writer/game/publish';
import type { Story } from '../../works/writer/game/Story';
import { backToStory, open, pictureOf, saveTo } from '../../works/writer/game/screens';
import type { GamePart } from '../../works/writer/game/script';
import { Layer, preload, unlockPicture } from '../../works/writer/game/stage';
import { type GameOptions, type GameReader, openGame } from '../kit/game/GameReader';

const BILLIONS = 2_000_000_000;
const NEW_GAME = 'Graphics/Button/plain-new.svg';

let reader: GameReader;
afterEach(() => reader.close());

async function begin(game: Game, options: GameOptions = {}): Promise<void> {
  reader = await openGame(game, { drawsOnDemand: true, ...options });
  await reader.tapPicture(NEW_GAME);
}

// Files

/** It has files of all kinds, and needs none but the first. */
function harbour(): Game {
  const game = new Game('Harbour', { files: { 'Graphics/Oafs/a.svg': '<svg/>' } });
  const waves = game.animation('waves', {
    width: 9,
    height: 9,
    actions: { roll: [[{ picture: 'a.svg' }]] },
  });
  const ripple = game.pictureAnimation('ripple', { slow: [['a.svg', 6]] });
  const glance = game.screen('Glance').shows(pictureOf('lamp.svg', { x: 0, y: 0 }));
  glance.goesOnWith(backToStory());
  game.sells('Oil', { price: 3 });
  const evening = game
    .story('Evening')
    .tells(
      new Layer(1).play(waves, { roll: 'again' }),
      new Layer(2).play(ripple, { slow: 'again' }),
      open(glance),
      says('Keeper', 'It gets dark.', { voice: 1 }),
    );
  const recordings = [{ voice: 1, story: evening, name: 'a.mp3', content: 'a' }];
  game.voices = {
    id: 'v',
    version: '1',
    mods: [{ id: 'm', version: '1', speakers: ['Keeper'], recordings }],
  };
  return game;
}

type Damage = (file: Buffer) => Buffer;
const page: Damage = () => Buffer.from('<!DOCTYPE html><title>404</title>');
const cut: Damage = file => file.subarray(0, file.length / 2);
/** A number at a place, which may be counted from a text. */
const number =
  (value: number, at: number, behind = ''): Damage =>
  file => {
    file.writeInt32LE(value, file.indexOf(behind) + behind.length + at);
    return file;
  };

/** The files of a work of which some are damaged, by their paths in the work or on the platform. */
function damaged(game: Game, which: RegExp, damage: Damage): GameOptions['files'] {
  const { record, files } = publishGame(game);
  const pathOf = (place: string) => record.files.find(([, , digest]) => place.endsWith(digest))?.[0] ?? place;
  const found = Object.entries(files).filter(([place]) => which.test(pathOf(place)));
  expect(found).not.toEqual([]);
  return Object.fromEntries(found.map(([place, content]) => [place, damage(Buffer.from(content))]));
}

it.each<[what: string, which: RegExp, damage: Damage]>([
  ['a font whose letters lie nowhere', /xfi$/, number(BILLIONS, 20)],
  ['a font without rows', /xfi$/, number(0, 0)],
  ['a font that is a page', /font\.list$/, page],
  ['a shop that is cut off', /mallnew\.bin$/, cut],
  ['an animation that goes on for years', /oafx$/, number(BILLIONS, 4, 'slow')],
  ['an animation that is cut off', /oaf2$/, cut],
  ['a screen with no letters in its texts', /game\.bin$/, number(-1, 0, 'lamp')],
  ['voices with no letters in their names', /modbin/, number(-1, 10)],
])('a work is played without %s', async (_what, which, damage) => {
  const game = harbour();
  await begin(game, { files: damaged(game, which, damage) });
  await reader.until(() => reader.line() === 'It gets dark.');
});

it('a picture that never comes holds up the story once, whatever shows it', async () => {
  const game = new Game('Harbour', { files: { 'Graphics/Background/bay.svg': '<svg/>' } });
  const bay = new Layer(1).show('Background/bay.svg');
  const chat = new Chat(8);
  const captain = game.contact('Captain', { face: '../Background/bay.svg' });
  const messages = ['Ahoy?', 'Ahoy!'].map(text => chat.says(captain, text));
  const area = { x: 0, y: 0, width: 600, height: 500 };
  game
    .story('Evening')
    .tells(bay, 'Dusk.', preload('Graphics/Background/bay.svg'), bay, chat.open(area), ...messages, 'Night.');
  const [, , digest] = publishGame(game).record.files.find(([path]) => path.includes('bay'))!;
  await begin(game, { answerDelay: url => (url.includes(digest) ? 1e9 : 0) });
  await reader.until(() => reader.line() === 'Dusk.');
  const start = reader.stage.machine.clock.now();
  while (reader.line() !== 'Night.') await reader.tap();
  expect(reader.stage.machine.clock.now() - start).toBeLessThan(3000);
});

it('an option can be taken while its picture never comes', async () => {
  const game = new Game('Harbour');
  game.story('Evening').tells('Dusk.', choose({ Stay: 'Night.' }));
  const [, , digest] = publishGame(game).record.files.find(([path]) => path.endsWith('plain-option.svg'))!;
  await begin(game, { answerDelay: url => (url.includes(digest) ? 1e9 : 0) });
  await reader.until(() => reader.line() === 'Dusk.');
  await reader.tap();
  await reader.choose('Stay');
  await reader.until(() => reader.line() === 'Night.');
});

it('a shop whose file lacks its last field sells what it has', async () => {
  const game = harbour();
  await begin(game, { files: damaged(game, /mallnew\.bin$/, file => file.subarray(0, file.length - 4)) });
  expect(reader.rt.tv.gameNewMall?.goodList.goods).toHaveLength(1);
});

it.each([
  ['a page', page],
  ['cut off', cut],
])('a story file that is %s is told of', async (_what, damage) => {
  const game = harbour();
  const told: string[] = [];
  const device = { alert: (text: string) => told.push(text) };
  reader = await openGame(game, { device, files: damaged(game, /game\.bin$/, damage) });
  await reader.until(() => told.length);
  expect(told).toEqual(['资源加载失败!']);
});

// Stories

registerCommands();
/** These lead away, or round and round, as they're meant to. */
const LEADS_AWAY = [203, 208];
const withoutArguments = [...IEventMaker.keys()].filter(code => !LEADS_AWAY.includes(code));

it.each<[what: string, tell: (game: Game, story: Story) => GamePart]>([
  ['commands without arguments', () => withoutArguments.map(code => event(code))],
  ['a choice of billions', () => event(1011, BILLIONS, 1, 0, 0, 0, '', '', 0, 0, 0, '', 0, 0, '', 1)],
  ['a save in a slot of billions', () => saveTo(BILLIONS)],
  ['a story that calls itself', (_, story) => visit(story)],
])('a story goes on behind %s', async (_what, tell) => {
  const game = new Game('Ring');
  const [first, second] = [game.story('First'), game.story('Second')];
  first.tells(visit(second), 'The end.');
  second.tells(tell(game, second));
  await begin(game);
  for (let times = 0; reader.line() !== 'The end.' && times < 400; times++) {
    await reader.tap();
    await reader.stage.frames(5);
  }
  expect(reader.line()).toBe('The end.');
});

it('strings that take each other up stay short', async () => {
  const game = new Game('Strings');
  const [one, other] = [game.text(), game.text()];
  game.story('Ring').tells(one.set('a'), repeatForever(other.set(`${one}${one}`), one.set(`${other}`)));
  await begin(game);
  await reader.until(() => reader.rt.tv.scene.kind === 'SGame');
  await reader.stage.frames(3);
  expect(reader.rt.tv.system.string.getVar(0).length).toBeLessThan(20_000);
});

// Saves

it.each<[what: string, damage: (save: SaveFrame) => unknown]>([
  ['billions of values', save => (save.SystemDefine.Vars = `${BILLIONS}|0|5|`)],
  ['billions of lines', save => (save.RePlay = { length: BILLIONS })],
  ['billions of blocks', save => (save.Logic.IndentStack = { length: BILLIONS })],
  ['animations that are none', save => (save.OAF2 = { OafDataList: [null as never] })],
  ['no such message box', save => (save.Canvas.Messages = { inUse: 'constructor' as never, boxes: [] })],
])('a save with %s is gone on from', async (_what, damage) => {
  const game = new Game('Saves');
  game.story('One').tells('Dusk.', 'Night.');
  const store = new MemoryStore();
  await begin(game, { store });
  await reader.until(() => reader.line() === 'Dusk.');
  await reader.tap();
  await reader.until(() => reader.line() === 'Night.');
  const key = store.keys().find(each => each.endsWith('-100'))!;
  const save: SaveFrame = JSON.parse(store.get(key)!);
  damage(save);
  store.set(key, JSON.stringify(save));
  reader = await reader.reopen();
  await reader.choose('继续观看');
  await reader.until(() => reader.line() === 'Night.');
});

it.each(['written', 'read or written'])('a device where nothing can be %s tells it once', async what => {
  const refuse = () => {
    throw new Error('refused');
  };
  const store = Object.assign(new MemoryStore(), { set: refuse }, what !== 'written' && { get: refuse });
  const game = new Game('Saves', { files: { 'Graphics/Background/bay.svg': '<svg/>' } });
  const visits = game.keptNumber();
  const bay = game.galleryPicture('Bay', 'bay.svg');
  game
    .story('One')
    .tells('Dusk.', 'Night.', visits.add(1), 'Rain.', unlockPicture(bay), 'Fog.', visits.add(1), 'Dawn.');
  const told: string[] = [];
  await begin(game, { store });
  const note = () => {
    for (const text of reader.stage.texts())
      if (text.includes('失败') && told.at(-1) !== text) told.push(text);
  };
  for (const line of ['Dusk.', 'Night.', 'Rain.', 'Fog.', 'Dawn.']) {
    await reader.until(() => reader.line() === line);
    for (let times = 0; times < 30; times++) {
      note();
      await reader.stage.wait(150);
    }
    await reader.tap();
  }
  expect(told).toEqual([
    '自动保存失败，下次可能无法从这里继续。',
    '记录保存失败，下次可能会丢失。',
    '图鉴保存失败，下次可能会丢失。',
  ]);
});
