/**
 * The screens of the older player, reached through its own entry:
 *
 *   const reader = await openScreens(harbour().game);      // the title is about to come
 *   await reader.tapPicture('Graphics/Button/plain-load.svg');
 *   reader.stage.picture('saves.png');
 *   closeScreens(reader);
 *
 * It works like GameReader.ts, but with the modules that a test imports, so that the test can reach into them. Import
 * this file before the player's: it has no purse.
 */
import { vi } from 'vitest';
import '../../../game/Main';
import { GloableData } from '../../../game/runtime/GloableData';
import { rt } from '../../../game/runtime/globals';
import { exitGame } from '../../../game/runtime/start';
import { settings } from '../../../platform/settings';
import { play } from '../../../web/game/player';
import type { Game } from '../../../works/writer/game/Game';
import { type GameOptions, GameReader, openStageForGame } from './GameReader';

/** Nobody has flowers. */
vi.mock('../../../game/shop/MallProxy', () => ({
  MallProxy: class {
    getMyMoney = (done: (balance: number) => void) => done(0);
  },
}));

const fresh = { ...rt };

/** Opens a work on a device of its own, unless the options bring one. */
export async function openScreens(game: Game, options: GameOptions = {}): Promise<GameReader> {
  const stage = await openStageForGame(game, options);
  Object.assign(rt, fresh);
  GloableData.getInstance().isCloud = false;
  const record = settings.games[game.index];
  play(record);
  return new GameReader(stage, rt, game, record, {});
}

export function closeScreens(reader: GameReader): void {
  exitGame();
  reader.close();
}
