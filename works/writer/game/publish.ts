import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { ListedFile, ListedGoods, PublishedGame } from '../../../platform/PublishedGame';
import type { Editions } from '../publish';
import { checkGame } from './checkGame';
import { digestOf } from './digest';
import type { Game, GameFiles } from './Game';
import { followGameEdition } from './GameEdition';
import { shrink } from './shrink';
import { splitMap, storyFiles } from './storyFile';
import { voiceFiles } from './voices';

/** What the platform knows of a work, and the work's files by where they lie below the platform's resources. */
export interface Publication {
  record: PublishedGame;
  files: GameFiles;
}

export function publishGame(game: Game): Publication {
  const { index, guid, version, name, width, height } = game;
  // The files of a split story have a list of their own.
  const apart = game.isSplit ? storyFiles(game) : {};
  const files: GameFiles = { [`pelora/title/${guid}_${version}.jpg`]: coverOf(game) };
  const listed: ListedFile[] = [];
  for (const [path, content] of Object.entries(game.files)) {
    const digest = digestOf(content);
    files[`shareres/${digest.slice(0, 2)}/${digest}`] = content;
    if (!(path in apart)) listed.push([path, Buffer.byteLength(content), digest]);
  }
  for (const [file, content] of Object.entries(splitMap(game)))
    files[`web/${guid}/${version}/${file}`] = content;
  for (const [path, content] of Object.entries(voiceFiles(game))) files[`voices/${path}`] = content;
  const voices = game.voices && { id: game.voices.id, version: game.voices.version };
  const goods = game.goods.map(({ id, name, contents, isOnce, settings }): ListedGoods => {
    const { text = '', price, isOffSale = false } = settings;
    return { id, name, text, price, contents, isOnSale: !isOffSale, isOnce };
  });
  return { record: { index, guid, version, name, width, height, files: listed, goods, voices }, files };
}

const COVER_WIDTH = 480;

/** What stands for a save that has no picture: the title. */
function coverOf({ width, height, look, fileAt }: Game): Uint8Array {
  const { picture } = look.title;
  const title = picture ? fileAt(`Graphics/Background/${picture}`) : '';
  return shrink(title, COVER_WIDTH, (COVER_WIDTH * height) / width);
}

/**
 * Writes a work's files below the platform's resources, in place of its last version. Where editions are kept it follows
 * the last one, so that readers find what they have bought.
 */
export function publishGameTo(resources: string, game: Game, editions?: Editions): PublishedGame {
  checkGame(game);
  editions?.goOn(game.guid, former => followGameEdition(game, former));
  const { record, files } = publishGame(game);
  rmSync(join(resources, 'web', game.guid), { recursive: true, force: true });
  for (const [name, content] of Object.entries(files)) {
    const path = join(resources, name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, content);
  }
  return record;
}
