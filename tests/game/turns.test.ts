/*
 * Lets things happen beside the story, behind a bell that can be rung at any moment, and sees that
 * the story is afterwards where it was or where it was led. Most tests build an inn, `begin` it,
 * read some lines and `ring`. Many then save in the middle of a change and load that save, since a
 * half-finished call, fade or question is easily lost there. Equal pixels before and after show
 * that nothing of the side events is left on the screen.
 */
import { afterEach, expect, it } from 'vitest';
import { MemoryStore } from '../../host/node/MemoryStore';
import { player } from '../../web/game/player';
import { digestOf } from '../../works/writer/game/digest';
import { choose, goTo, inNote, toTitle, visit, when } from '../../works/writer/game/flow';
import { Game, type GameSettings } from '../../works/writer/game/Game';
import { says } from '../../works/writer/game/lines';
import type { Story } from '../../works/writer/game/Story';
import {
  backToStory,
  button,
  loadFrom,
  open,
  pictureOf,
  saveTo,
  showFloating,
} from '../../works/writer/game/screens';
import type { GamePart } from '../../works/writer/game/script';
import { Layer } from '../../works/writer/game/stage';
import { type GameOptions, type GameReader, openGame } from '../kit/game/GameReader';
import { rectangle } from '../kit/svg';

const START = 'Graphics/Button/plain-new.svg';
const CLOSE = 'Graphics/Button/plain-close.svg';
const BELL = 'Graphics/Other/bell.svg';

let reader: GameReader;

afterEach(() => reader.close());

/** An inn with a bell on the counter, which guests may ring at any time. */
function inn(settings: GameSettings = {}) {
  const game = new Game('Inn', {
    ...settings,
    files: { [BELL]: rectangle('#e8b04a', 100), 'Graphics/Other/hat.svg': rectangle('#b03a3a', 100) },
  });
  // Bound, as `map` would otherwise call the method without its game.
  const [evening, cellar, attic] = ['Evening', 'Cellar', 'Attic'].map(game.story.bind(game));
  const coins = game.number();
  // Makes the bell, a button that floats above the story. The events passed in are what happens
  // when it's rung.
  const floats = (...events: GamePart[]) =>
    game.floats('Bell', { x: 20, y: 20 }, [pictureOf('bell.svg', { x: 0, y: 0 })], ...events);
  return { game, evening, cellar, attic, coins, floats };
}

const begin = async (game: Game, options: GameOptions = {}) => {
  reader = await openGame(game, { drawsOnDemand: true, ...options });
  await reader.tapPicture(START);
};
const ring = () => reader.tapPicture(BELL);
/**
 * Taps after each line, the last one too, so the story has already moved on when this returns.
 */
const reads = async (...lines: string[]) => {
  for (const line of lines) {
    await reader.until(() => reader.line() === line);
    await reader.tap();
  }
};
/**
 * Reads a number of the running game, not one of those that outlive a load.
 */
const numberAt = (index: number) => reader.rt.tv.system.vars.getVar(index);

it('a question beside the story leaves its own as it was', async () => {
  const { game, evening, floats } = inn();
  const bell = floats(choose({ 'Ask for soup': 'There is none.', 'Never mind': [] }));
  evening.tells(
    showFloating(bell),
    'A guest sleeps.',
    choose({ 'Wake him': 'He is angry.', 'Let him sleep': 'He snores.' }),
  );
  await begin(game);
  await reads('A guest sleeps.');
  await reader.until(() => reader.sees('Wake him'));
  // What the screen has to look like again after each of the bell's questions.
  const asked = Buffer.from(reader.stage.pixels());
  // "Never mind" has no events and leads straight back. "Ask for soup" first tells a line, which
  // needs a tap.
  for (const answer of ['Never mind', 'Ask for soup']) {
    await ring();
    await reader.until(() => reader.sees(answer));
    // Two questions must not be seen at once, or a tap could answer the wrong one.
    expect(reader.sees('Wake him')).toBe(false);
    await reader.tapText(answer);
    if (answer === 'Ask for soup') {
      await reader.until(() => reader.sees('There is none.'));
      await reader.stage.frames(60);
      await reader.tap();
    }
    await reader.until(() => reader.sees('Wake him'));
    expect(reader.stage.pixels().equals(asked)).toBe(true);
  }
  // The story's own question has to be answerable still, not just visible.
  await reader.tapText('Let him sleep');
  await reads('He snores.');
});

/** Somebody leads away while the story asks something. */
async function leadAway(way: (cellar: Story) => GamePart) {
  const { game, evening, cellar, coins, floats } = inn();
  evening.tells(
    showFloating(floats(way(cellar))),
    'Who is there?',
    choose({ A: coins.add(1), B: coins.add(2) }),
    coins.add(10),
    'Nobody.',
  );
  cellar.tells('It is cold here.');
  await begin(game);
  await reads('Who is there?');
  await reader.until(() => reader.sees('A'));
  // Two frames after the bell the way has begun, but its fade of half a second isn't over.
  await ring();
  await reader.stage.frames(2);
  // Given as a function, since the coins matter at the end of the way and not now.
  return () => numberAt(coins.index);
}

const toCellar = (cellar: Story) => goTo(cellar, { fade: 0.5 });
const isInCellar = () => reader.line() === 'It is cold here.';

it.each<[where: string, way: (cellar: Story) => GamePart, isThere: () => boolean]>([
  ['to another story', toCellar, isInCellar],
  ['to the title', () => toTitle(0.5), () => reader.seesPicture(START)],
])('a way %s that was begun beside the story is gone to its end', async (_, way, isThere) => {
  const coins = await leadAway(way);
  // The bell whose events lead away is hidden meanwhile. The way must not depend on its being
  // there.
  reader.rt.tv.canvas.sFloatButton?.setVisible(false);
  await reader.until(isThere);
  // If the story had gone on behind its question, there would be at least 10 coins.
  expect(coins()).toBe(0);
});

it('a save made on the way is at its end', async () => {
  await leadAway(toCellar);
  // Writes the save that the offer to go on loads, here in the middle of the fade.
  reader.rt.operationFrame.DeParseFrameInfo(-100);
  reader = await reader.reopen();
  await reader.choose('继续观看');
  await reader.until(isInCellar);
});

it('a save from within a called story leads back into it, whoever loads it', async () => {
  const { game, evening, cellar, coins } = inn();
  const loads = game.keptNumber();
  evening.tells(
    'One.',
    visit(cellar),
    coins.add(1),
    'Three.',
    when(loads.below(1), [loads.add(1), loadFrom(2)]),
    'Four.',
  );
  // The save has to hold the way back as well: without it, "Three." couldn't follow "Two." after
  // the load.
  cellar.tells(saveTo(2), 'Two.');
  await begin(game);
  await reads('One.', 'Two.', 'Three.');
  await reader.until(() => reader.line() === 'Two.');
  // The coin was added after the save was made, so the load takes it away again.
  expect(numberAt(coins.index)).toBe(0);
  await reads('Two.', 'Three.', 'Four.');
});

it('a save made while the last screen of a called story closes leads behind it', async () => {
  const { game, evening, cellar } = inn();
  const { close } = game.look.saves;
  cellar.tells(open(game.screen('Shelf').shows(button(close, backToStory(0.5)))));
  evening.tells('One.', visit(cellar), 'Two.');
  await begin(game);
  await reads('One.');
  await reader.tapPicture(CLOSE);
  // The closing takes half a second, so the scene is still that of the screen when the save is
  // made.
  expect(reader.rt.tv.scene.kind).toBe('SCUI');
  reader.rt.operationFrame.DeParseFrameInfo(-100);
  reader = await reader.reopen();
  await reader.choose('继续观看');
  // The screen was the last event of the called story, so the load leads on to the caller and
  // doesn't open the shelf again.
  await reads('Two.');
});

it('stories called at once by the story and beside it are told one after the other', async () => {
  const { game, evening, cellar, attic, floats } = inn({ isSplit: true });
  const bell = floats([visit(attic), 'You come down again.']);
  evening.tells(showFloating(bell), 'Down or up?', visit(cellar), 'Good night.');
  cellar.tells('It is cold here.');
  attic.tells('It is warm here.');
  const digests = new Map(Object.entries(game.files).map(([path, file]) => [path, file]));
  // One file of the split work comes 1000 ms late, so the bell can be rung while a called story is
  // still on its way.
  const slow = (url: string) => (url.endsWith(digestOf(digests.get('game2.bin')!)) ? 1000 : 0);
  await begin(game, { answerDelay: slow });
  await reads('Down or up?');
  await ring();
  // The bell's story is told to its end, with the line behind it, before that of the evening
  // begins. Neither call may replace the other.
  await reads('It is warm here.');
  await reader.until(() => reader.sees('You come down again.'));
  await reader.tap();
  await reads('It is cold here.', 'Good night.');
});

it('a note that calls a story waits for it', async () => {
  const { game, evening, cellar, coins } = inn();
  // The coin stands behind the note. It may be added only when the called story is over, which the
  // 0 at "Two." shows.
  evening.tells('One.', inNote(visit(cellar)), coins.add(1), 'Three.');
  cellar.tells('Two.');
  await begin(game);
  await reads('One.');
  await reader.until(() => reader.line() === 'Two.');
  expect(numberAt(coins.index)).toBe(0);
  await reads('Two.', 'Three.');
});

it('a save made while somebody speaks beside the story leads to what it was at', {
  timeout: 60_000,
}, async () => {
  const { game, evening, attic, floats } = inn({
    files: { 'Graphics/Other/hat.svg': rectangle('#b03a3a', 200) },
  });
  const guest = new Layer(5);
  const bell = floats(
    says('Cook', 'What may it be?', { stepsForward: 5, staysIn: 'second' }),
    choose({ Soup: says('Cook', 'There is none.'), Bread: [] }),
    visit(attic),
  );
  attic.tells('It is warm here.', choose({ Stay: [], Leave: [] }));
  evening.tells(
    showFloating(bell),
    guest.show('Other/hat.svg', { x: 500, y: 200 }),
    says('Guest', 'Good evening.', { stepsForward: 5 }),
    choose({ Greet: 'Hello.', Nod: [] }),
  );
  const answers = ['Soup', 'Stay'];
  // First the story is at its line, then at the question behind it.
  for (const stop of [0, 1]) {
    const store = new MemoryStore();
    await begin(game, { store });
    await reader.until(() => reader.line() === 'Good evening.');
    if (stop) await reader.tap();
    await reader.stage.frames(30);
    // The story at rest. It ends the loop below, and each load has to lead back to it.
    const picture = Buffer.from(reader.stage.pixels());
    await ring();
    const { rt } = reader;
    const saves = new Map<string, Record<string, string>>();
    // Saves once in each frame while the bell's events run. The first frames still look like the
    // story at rest, so the loop doesn't end before frame 11, and 400 frames are the limit.
    for (let frame = 0; frame < 400 && !(frame > 10 && reader.stage.pixels().equals(picture)); frame++) {
      rt.operationFrame.DeParseFrameInfo(-100);
      const kept = Object.fromEntries(store.keys().map(key => [key, store.get(key)!]));
      const [text = ''] = Object.entries(kept).flatMap(([key, value]) =>
        key.endsWith('-100') ? [value] : [],
      );
      // The time is cut out of the key, so saves that differ in nothing else count as one and
      // aren't loaded again and again.
      saves.set(text.replace(/"SaveTime":\d+/, ''), kept);
      const answer = answers.find(title => reader.sees(title));
      // Goes on at every 20th frame, so there are saves from the middle of movements as well as
      // from moments at rest.
      if (frame % 20 === 19) await (answer ? reader.tapText(answer) : reader.tap());
      await reader.stage.frames();
    }
    expect(reader.stage.pixels().equals(picture)).toBe(true);
    reader.close();
    expect(saves.size).toBeGreaterThan(3);
    for (const kept of saves.values()) {
      reader = await openGame(game, { drawsOnDemand: true, store: new MemoryStore(kept) });
      await reader.choose('继续观看');
      await reader.until(() => reader.rt.tv.scene.kind === 'SGame');
      const { storyList, system } = reader.rt.tv;
      // More than one story means that the save was made within the one called by the bell, which
      // has to be finished first. With one, the load went back to the evening, and its line must
      // not stand in the log twice.
      if (storyList.length > 1) {
        await reader.until(() => reader.line() || reader.sees('Stay'));
        if (reader.line()) await reader.tap();
        await reader.choose('Stay');
      } else {
        const told = system.replay.replay.filter(line => line === 'Good evening.');
        expect(told).toHaveLength(1);
      }
      await reader.stage.frames(60);
      expect(reader.stage.pixels().equals(picture)).toBe(true);
      reader.close();
    }
  }
});

it('the time of a question beside the story stands still while the reader is in the menu', async () => {
  const { game, evening, floats } = inn();
  const bell = floats(choose({ Soup: [] }, { seconds: 1, late: 'Too late.' }));
  evening.tells(showFloating(bell), 'Good evening.');
  await begin(game);
  await reader.until(() => reader.line() === 'Good evening.');
  await ring();
  player.OnKeyUp({ keyCode: 67 });
  // Twice the time that the question allows. If the clock ran on behind the menu, the question
  // would be gone.
  await reader.stage.wait(2000);
  player.SCUIExternalGoBack();
  await reader.stage.frames(10);
  expect(reader.sees('Soup')).toBe(true);
  // The clock does go on afterwards, and the late answer still comes.
  await reader.until(() => reader.sees('Too late.'));
});

it('a screen opened in the middle of a line, and all that is opened from it, leave the line as it was', async () => {
  const others = ['menu', 'log', 'pictures', 'music', 'save', 'load', 'settings', 'shop'] as const;
  const { game, evening, floats } = inn();
  const pictures = { 'Button/door': '#8a5a3c', 'Other/wall': '#0000ff', 'Other/street': '#00ff00' };
  for (const [name, colour] of Object.entries(pictures)) {
    game.addFile(`Graphics/${name}.svg`, rectangle(colour, name.startsWith('Button') ? 60 : 1280));
  }
  const hall = game.screen('Hall');
  const door = game.buttonStyle('door', 'door.svg');
  game.sells('Soup', { price: 1, changes: [] });
  // One door for each screen, at 100, 200 and so on, and a last one at 1000 that leads back to the
  // story. The doors are 60 wide, so the taps below add 30 to hit their middle.
  hall.shows(
    pictureOf('wall.svg', { x: 0, y: 0 }),
    ...others.map((other, at) => button(door.at(100 + at * 100, 300), open(other))),
    button(door.at(1000, 300), backToStory()),
  );
  const street = new Layer(1).show('Other/street.svg');
  evening.tells(street, showFloating(floats(open(hall))), 'Who comes to an inn so late in the evening?');
  const store = new MemoryStore({ [`saveGuide${game.guid}0`]: '1' });
  // Each answer takes 100 ms, so the screens have something to wait for and a gap between two of
  // them would show.
  await begin(game, { store, answerDelay: () => 100 });
  const { stage, rt } = reader;
  const isIn = (kind: string) => rt.tv.scene.kind === kind && !rt.tv.scene.waits && !rt.sLoading?.loading;
  await reader.until(reader.line.bind(reader));
  await stage.wait(1000);
  const told = Buffer.from(stage.pixels());
  // The first byte of the pixel in the middle, at four bytes each. For 1280 by 720 that is
  // (3686400 + 5120) / 2 = 1845760: 360 whole rows and 640 pixels.
  const middle = (game.height * game.width * 4 + game.width * 4) / 2;
  const colour = () => [...stage.pixels().subarray(middle, middle + 3)].join();
  const story = colour();
  for (const at of others.keys()) {
    rt.tv.inter.jumpToIndex(2);
    // From 10 to 31 frames, so each screen interrupts the line at another spot.
    await stage.frames(10 + at * 3);
    await ring();
    await reader.until(() => isIn('SCUI'));
    await stage.wait(600);
    await stage.tap(130 + at * 100, 330);
    for (let frame = 0; frame < 10; frame++) {
      // Between the hall and the next screen the street must not show through, not even for a
      // frame.
      expect([others[at], colour()]).not.toEqual([others[at], story]);
      await stage.frames();
    }
    await reader.until(() => !isIn('SCUI'));
    player.SCUIExternalGoBack();
    await reader.until(() => isIn('SCUI'));
    await stage.wait(600);
    await stage.tap(1030, 330);
    await stage.wait(3000);
    // After both screens are closed and the line has had 3 seconds to end, it must look as it did
    // when nothing had interrupted it.
    expect([others[at], stage.pixels().equals(told)]).toEqual([others[at], true]);
  }
});
