/**
 * Reads works of the older player as a reader does, from their published files, through the player's own entry.
 *
 *   const reader = await openGame(lighthouse);          // the title is about to come
 *   await reader.tapPicture('Graphics/Button/plain-new.svg');
 *   await reader.until(() => reader.line() === 'The lamp is low.');
 *   await reader.tap();
 *   await reader.choose('Fill it');
 *   reader.stage.picture('evening.png');
 *   const later = await reader.reopen();                // the same device, the next evening
 *   await later.choose('继续观看');
 *   later.close();
 *
 * Each time a work is opened it gets a player of its own: nothing is left of the last one but what the device and the
 * platform have kept. `reader.rt` holds the player's objects, `reader.stage` the host (see Stage.ts).
 */
import '../../../host/node/navigator';
import type { Script } from 'node:vm';
import type { NetworkRequest } from '../../../host/Machine';
import type { Answer } from '../../../host/node/FileNetwork';
import { MemoryStore } from '../../../host/node/MemoryStore';
import { ButtonElement } from '../../../host/scene/ButtonElement';
import { SpriteElement } from '../../../host/scene/SpriteElement';
import type { PublishedGame } from '../../../platform/PublishedGame';
import { settings } from '../../../platform/settings';
import { play } from '../../../web/game/player';
import type { Game } from '../../../works/writer/game/Game';
import { publishGame } from '../../../works/writer/game/publish';
import { buildScript, compileScript } from '../engine';
import { openStage, type Stage, type StageOptions } from '../Stage';
import { boxOf, seenElements } from '../seenElements';
import { ask, newPlatform } from '../testPlatform';
import type * as parts from './gameParts';

export interface GameOptions extends StageOptions {
  /** What a request gets in place of the platform's answer: a status, 0 for no connection; undefined lets it through. */
  trouble?: (url: string) => Answer | undefined;
  /** The platform gets the request, and its answer never arrives. */
  losesReply?: (url: string) => boolean;
  /** Other works on the same platform, by their own numbers. */
  others?: readonly Game[];
}

const LINE = 100;
/** Milliseconds in which a reader looks at what has come before he taps it; sooner taps may be meant for something else. */
const LOOK = 350;
/** A tap there reads on: nothing that works show stands at the foot of the screen but the text box. */
const FOOT = 0.97;

/** Opens a work where the device has left it, or at its start. Close it at the end of the test. */
export async function openGame(game: Game, options: GameOptions = {}): Promise<GameReader> {
  const kept = withPlatform(game, options);
  const stage = await openStage(kept);
  const record = settings.games[game.index];
  const { rt } = await loadPlayer();
  play(record);
  return new GameReader(stage, rt, game, record, kept);
}

/** The host on which a work can be played, with a platform that has its files. The player isn't there yet. */
export const openStageForGame = (game: Game, options: GameOptions = {}): Promise<Stage> =>
  openStage(withPlatform(game, options));

/** A fresh device and a fresh platform, unless the options bring them. */
function withPlatform(
  game: Game,
  { trouble, losesReply, others = [], ...options }: GameOptions,
): StageOptions {
  const published = [game, ...others].map(publishGame);
  settings.games = Object.fromEntries(published.map(({ record }) => [record.index, record]));
  const platform = newPlatform();
  const answer = async (request: NetworkRequest): Promise<Answer | undefined> => {
    const status = trouble?.(request.url);
    if (status === 0) throw new Error('no connection');
    const reply = status ?? ask(platform, await written(request));
    if (losesReply?.(request.url)) throw new Error('no connection');
    return reply;
  };
  const { width, height } = game;
  return {
    width,
    height,
    store: new MemoryStore(),
    answer,
    ...options,
    files: Object.assign({}, ...published.map(({ files }) => files), options.files),
  };
}

/** Forms with files as they go over the wire. */
async function written(request: NetworkRequest): Promise<NetworkRequest> {
  if (!(request.body instanceof FormData)) return request;
  const wire = new Response(request.body);
  const headers = { ...request.headers, 'Content-Type': wire.headers.get('content-type')! };
  return { ...request, headers, body: new Uint8Array(await wire.arrayBuffer()) };
}

let script: Promise<Script> | undefined;

/** A fresh player behind its own entry; it shares nothing with others, nor with the modules that a test imports. */
async function loadPlayer(): Promise<typeof parts> {
  script ??= buildScript('game/gameParts.ts').then(built => compileScript('game.js', built));
  return (await script).runInThisContext();
}

/** Somebody who plays a work. */
export class GameReader {
  constructor(
    readonly stage: Stage,
    readonly rt: typeof parts.rt,
    private readonly _game: Game,
    private readonly _record: PublishedGame,
    private readonly _options: StageOptions,
  ) {}

  // What the reader sees

  /** The line in the text box, once it's written out; empty at anything else. */
  line(): string {
    const { storyList, canvas } = this.rt.tv;
    const story = storyList?.currentStory;
    const event = story?.story[story.pos];
    const box = canvas?.message[canvas.msgIndex];
    if (event?.Code !== LINE || !box?.isShowing() || box.isTalking()) return '';
    return this.rt.utils.getShowText(event.Argv[2]);
  }

  sees(text: string): boolean {
    return this.stage.sees(text);
  }

  /** Whether a picture of the work is on show, by its path. */
  seesPicture(path: string): boolean {
    return findPicture(this.stage, this._record, path) !== undefined;
  }

  // What the reader does

  /** Reads on. */
  async tap(): Promise<void> {
    await this.stage.tap(this._game.width / 2, this._game.height * FOOT);
  }

  tapText = (text: string, isLowest?: boolean): Promise<void> => tapText(this.stage, text, isLowest);

  /** Taps a picture or button by the path of its file, once it's there. */
  async tapPicture(path: string): Promise<void> {
    await this.until(() => this.seesPicture(path));
    await tapPicture(this.stage, this._record, path);
  }

  /** Takes an option once it's there. */
  async choose(title: string): Promise<void> {
    await this.until(() => this.sees(title));
    await this.tapText(title);
  }

  until = (condition: () => unknown, patience?: number): Promise<void> =>
    this.stage.until(condition, patience);

  /** Begins a work in the same page, in place of this one. */
  next(game = this._game): GameReader {
    const record = settings.games[game.index];
    play(record);
    return new GameReader(this.stage, this.rt, game, record, this._options);
  }

  /** Ends the player, and opens the work again on the same device. */
  async reopen(): Promise<GameReader> {
    this.close();
    return openGame(this._game, this._options);
  }

  close(): void {
    this.stage.close();
  }
}

export const look = (stage: Stage): Promise<void> => stage.wait(LOOK);

export async function tapText(stage: Stage, text: string, isLowest?: boolean): Promise<void> {
  await look(stage);
  await stage.tapText(text, isLowest);
}

export async function tapPicture(stage: Stage, work: PublishedGame, path: string): Promise<void> {
  await look(stage);
  const point = findPicture(stage, work, path);
  if (!point) throw new Error(`the picture "${path}" isn't on show`);
  await stage.tap(point.x, point.y);
}

/** The middle of the topmost element that shows a file. */
export function findPicture(stage: Stage, { files }: PublishedGame, path: string) {
  const file = files.find(([name]) => name.toLowerCase() === path.toLowerCase());
  if (!file) throw new Error(`the work has no file "${path}"`);
  const [, , digest] = file;
  const shown = stage.host.canvases
    .flatMap(seenElements)
    .filter(element => element instanceof SpriteElement && element.url.endsWith(digest))
    .at(-1);
  if (!shown) return undefined;
  // A button's pictures lie in it, and it takes the taps.
  const { left, right, top, bottom } = boxOf(shown.parent instanceof ButtonElement ? shown.parent : shown);
  return { x: (left + right) / 2, y: (top + bottom) / 2 };
}
