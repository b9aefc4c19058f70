/*
 * Checks how DMain reads story files of each version, whole or split, and how it answers those who
 * ask for stories when files come late, never or broken. A small work is built with the writer,
 * its bytes go straight to DMain, and a stubbed SAL_request answers what is fetched afterwards
 * from memory. The stub notes each path in `fetched`, which the tests share and each call of
 * `serve` empties. So a test opens the work first and only then swaps the files being served.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { type Format, Game, type GameFiles } from '../../works/writer/game/Game';
import { Layer } from '../../works/writer/game/stage';
import { rt } from '../runtime/globals';
import { DMain } from './DMain';
import type { DStory } from './DStory';
import { OByteReader } from './OByteReader';

/** Two stories; the first shows an animation of each kind, each twice. */
function lighthouse(settings: { format?: Format; isSplit?: boolean } = {}): Game {
  const game = new Game('Lighthouse', {
    ...settings,
    width: 1000,
    height: 600,
    files: { 'graphics/oafs/a.png': 'a' },
  });
  // Its file ends in .oaf2 and that of `lamp` in .oafx, so a story with both goes through either
  // branch of the key lookup.
  const wave = game.animation('wave', {
    width: 30,
    height: 40,
    actions: { wave: [[{ picture: 'a.png' }]] },
  } as never);
  const lamp = game.pictureAnimation('lamp', { burn: [['a.png', 2]] });
  const layer = new Layer(1);
  const shows = [layer.play(wave, { wave: 'once' }), layer.play(lamp, { burn: 'again' })];
  game.story('Night').tells(...shows, ...shows, 'The \n lamp\n is low.');
  game.story('Dawn').tells('Bright.');
  game.contact('Keeper');
  game.screen('Menu');
  game.floats('Oil', { x: 5, y: 6 }, []);
  return game;
}

let stage: Stage;
let fetched: string[];
/**
 * The stub finds a path only by its exact spelling, so the keys must be in the lower case that
 * requests use.
 */
const lowerCased = (files: GameFiles): GameFiles =>
  Object.fromEntries(Object.entries(files).map(([path, content]) => [path.toLowerCase(), content]));
const serve = (given: GameFiles) => {
  const files = lowerCased(given);
  fetched = [];
  vi.stubGlobal(
    'SAL_request',
    (path: string, _: string, __: string, callback: (status: number, data?: unknown) => void) => {
      // Noted before the lookup, so failed requests count too.
      fetched.push(path);
      const content = files[path];
      const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
      // The answer comes after the request has returned, as from a network. The copy gives a
      // buffer with just this file's bytes, even where the content is a view into a larger one.
      queueMicrotask(() => callback(bytes ? 200 : 404, bytes?.slice().buffer));
    },
  );
};

function open(game: Game): DMain {
  const served = lowerCased(game.files);
  serve(served);
  // `isNew` has to be set before DMain is built: its constructor looks for the tree of stories
  // only when it's false.
  bareGame(stage, { files: Object.keys(served), rt: { isNew: game.isSplit } });
  const reader = new OByteReader(served[game.isSplit ? 'game00.bin' : 'data/game.bin'] as Uint8Array);
  // Also moves the reader past the six letters, where DMain expects it.
  expect(reader.readCString(6)).toBe('PELDAT');
  rt.tv.data = new DMain(reader);
  expect(reader.isCutOff).toBe(false);
  return rt.tv.data;
}

beforeEach(async () => {
  stage = await openStage();
});
afterEach(() => {
  vi.unstubAllGlobals();
  stage.close();
});

describe.each([100, 101, 102, 103, 104, 105, 106] as const)('a file of version %i', format => {
  it.each([false, true])('is read to its end; split: %s', async isSplit => {
    const main = open(lighthouse({ format, isSplit }));
    expect(rt).toMatchObject({ gGameWidth: 1000, gGameHeight: 600, tv: { DataVer: format } });
    expect(main.projectName).toBe(isSplit ? undefined : 'Lighthouse');
    expect(main.System.Cuis?.length).toBe(format >= 103 ? 1 : undefined);
    expect(main.DFloatButton.map(control => control.name)).toEqual(format >= 104 ? ['Oil'] : []);
    expect(main.chatCharacter.GetChatCharacterByID('1')?.name).toBe(format >= 105 ? 'Keeper' : undefined);
    expect(main.System.SaveData.pageNumberTextPos !== undefined).toBe(format >= 106);
    // The id is a text on purpose: both the table of places and the name of a piece must find
    // story 2 by it.
    const story = await new Promise<DStory>(done => main.getStory('2', done));
    expect(story.events[0].Argv).toContain('Bright.');
  });
});

it('a story comes with its animations, each fetched once', async () => {
  const main = open(lighthouse());
  const night = await new Promise<DStory>(done => main.getStory(1, done));
  expect([...rt.tv.oaf2Data.keys()]).toEqual(fetched);
  expect(fetched).toHaveLength(2);
  // The line breaks are stored as a backslash and an n. In a command whose backslashes aren't
  // kept, the first would have become a slash: "The /n lamp".
  expect(night.events.at(-1)?.Argv).toContain('The \\n lamp\\n is low.');
  let again: DStory | undefined;
  main.getStory(1, story => {
    again = story;
  });
  // Nothing is awaited here, so a held story must be answered within the call itself.
  expect(again).toBe(night);
  expect(fetched).toHaveLength(2);
});

describe('a file that gets lost', () => {
  /** Serves all files of a work but one. */
  const without = (path: string, files: GameFiles) => {
    // The path must be in lower case, or nothing is left out.
    const { [path]: _lost, ...others } = lowerCased(files);
    serve(others);
  };

  it('holds up nobody but those who have asked for it, and each of them hears of it', async () => {
    const { files } = lighthouse({ isSplit: true });
    const main = open(lighthouse({ isSplit: true }));
    without('game2.bin', files);
    const answers: string[] = [];
    main.getStory(2, story => answers.push(story.Name));
    main.getStory(1, story => answers.push(story.Name));
    main.getStoryList([9, 1], () => answers.push('list'));
    main.getStoryList([2, 1], () => answers.push('both'));
    await stage.wait(6000);
    // Story 9 isn't among the files and is dropped from its list, which then waits for story 1
    // alone; the list with story 2 is still held up.
    expect(answers).toEqual(['Night', 'list']);
    serve(files);
    await stage.wait(4000);
    expect(answers).toEqual(['Night', 'list', 'Dawn', 'both']);
    // Two were waiting for story 2, yet one request served both.
    expect(fetched).toEqual(['game2.bin']);
    expect([main.hasStory(9), main.hasStory('2')]).toEqual([false, true]);
  });

  it('is waited for some seconds, once, when it is an animation', async () => {
    const { files } = lighthouse();
    const main = open(lighthouse());
    without('graphics/oafs/wave.oaf2', files);
    const done = vi.fn();
    main.getStory(1, done);
    await stage.wait(4900);
    expect(done).not.toHaveBeenCalled();
    await stage.wait(200);
    main.getStory(1, done);
    // The first call was let go between 4900 and 5100 milliseconds; the second is answered at
    // once, without a new wait.
    expect(done).toHaveBeenCalledTimes(2);
    serve(files);
    await stage.wait(5000);
    // Keys stand in order of arrival: `wave` is still fetched after the story went on without it.
    expect([...rt.tv.oaf2Data.keys()]).toEqual(['graphics/oafs/lamp.oafx', 'graphics/oafs/wave.oaf2']);
  });
});

it('a broken story is told of and ends at once', async () => {
  const game = lighthouse({ isSplit: true });
  const alert = vi.fn();
  const main = open(game);
  vi.stubGlobal('SAL_alert', alert);
  serve({ 'game1.bin': '<html>not found, but answered all the same</html>' });
  const story = await new Promise<DStory>(done => main.getStory(1, done));
  expect(story.events).toEqual([]);
  expect(alert).toHaveBeenCalledWith('资源加载失败!');
});
