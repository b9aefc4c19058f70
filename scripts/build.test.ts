import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { settings } from '../platform/settings';
import { environment } from '../src/engine/config/environment';
import { findPicture, openStageForGame } from '../tests/kit/game/GameReader';
import { smallGame } from '../tests/kit/game/smallGame';
import { openStageFor } from '../tests/kit/WorkReader';
import { Work } from '../works/writer/Work';
import { buildEngine, buildGamePlayer, buildPages } from './build';

let folder: string;
const scripts = { engine: '', game: '' };

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'players-'));
  await buildPages(folder);
  scripts.engine = readFileSync(await buildEngine(folder), 'utf8');
  scripts.game = readFileSync(await buildGamePlayer(folder), 'utf8');
});

afterAll(() => rmSync(folder, { recursive: true }));

it('older iPhones can read the scripts', () => {
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(name =>
    name.endsWith('.js'),
  );
  expect(names).toEqual(
    expect.arrayContaining(['engine.js', 'game.js', expect.stringMatching(/^assets.index/)]),
  );
  const tooNew = /\bstatic\s*\{|\(\?<[=!]|\.(?:findLast(?:Index)?|to(?:Sorted|Reversed|Spliced))\(/g;
  const found = names.map(name => [name, readFileSync(join(folder, name), 'utf8').match(tooNew)]);
  expect(found.filter(([, places]) => places)).toEqual([]);
});

it.each([[['engine', 'game']], [['game', 'engine']]] as const)(
  'one app has both players on its global object: %j',
  async order => {
    const app = createContext();
    runInContext('delete globalThis.console; delete globalThis.WebAssembly', app);
    for (const name of order) runInContext(scripts[name], app);

    const work = new Work('雪夜');
    // It takes the place of the one that is packaged with the player.
    work.id = environment.work.project_id;
    work.version = environment.work.w_ver;
    work.chapter('门').tells('谁在门外?', '门开了。');
    const { game } = smallGame();
    const read = {
      engine: async () => {
        const stage = await openStageFor(work);
        Object.assign(app, stage.host.api);
        app.startRun(1080, 1920, 'android');
        await stage.until(() => stage.sees('谁在门外?'));
        stage.close();
      },
      game: async () => {
        const stage = await openStageForGame(game);
        Object.assign(app, stage.host.api);
        const record = settings.games[game.index];
        const { index, guid, version, width, height } = record;
        app.start(String(index), '32', '', width, height, 'game', guid, String(version));
        await stage.until(() => findPicture(stage, record, 'Graphics/Button/plain-new.svg'));
        app.exitGame();
        stage.close();
      },
    };
    for (const name of order) await read[name]();
  },
);
