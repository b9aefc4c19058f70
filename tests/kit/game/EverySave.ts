/**
 * Reads a work of the older player once, and notes every save that could be made on the way, frame by frame: in the
 * middle of movements, fades and half written lines, too. Each of them can then be loaded after a fresh start, and must
 * lead to what the first reader saw next.
 *
 *   const saves = await EverySave.of(game, { options: ['Fill it', 'Leave'] });
 *   for (const moment of saves.moments) expect(await saves.compare(moment)).toEqual([]);
 */
import '../../../host/node/navigator';
import { MemoryStore } from '../../../host/node/MemoryStore';
import { player } from '../../../web/game/player';
import type { Game } from '../../../works/writer/game/Game';
import { restingView } from '../restingView';
import { type GameOptions, type GameReader, openGame } from './GameReader';

const AUTO_SLOT = -100;
/** When nothing has changed for so many frames, nothing will until the reader does something. */
const STILL = 100;
/** Whoever hasn't come to the end by then doesn't know the way. */
const MOST_STOPS = 400;
/** Frames between the taps of a reader in a hurry. */
const PACES = [0, 1, 3, 0, 20, 8];
/** A reader who has just passed a stop is at one of so many. */
const NEAR = 4;
/** Stops that a reader goes on after a load. */
const AHEAD = 1;
const BUTTON_CHOICE = 204;
/** Frames in which a screen of saves takes no taps. */
const SETTLING = 21;
/** Most screens have their button there. */
const CORNER = { x: 1200, y: 50 };

/** The way through a work. */
export interface Way {
  /** These are taken where they're offered. */
  options: readonly string[];
  /** Where the work's own screens are left. */
  exit?: { x: number; y: number };
}

/** A moment at which a reader may leave. */
export interface Moment {
  name: string;
  /** What lies on the device. */
  kept: Record<string, string>;
  /** The last stop before it; -1 for none. */
  last: number;
  /** The reader was there still: a line that is over comes once more until the story has gone on. */
  isStop: boolean;
}

/** What a reader has before him when nothing moves, and all that a save knows of it. */
interface Stop {
  save: Save;
  picture: Buffer;
}

export class EverySave {
  readonly moments: Moment[] = [];
  /** What the first reader saw, and what was found instead, for people to look at. */
  pictures: Buffer[] = [];
  private readonly _stops: Stop[] = [];
  private readonly _seen = new Set<string>();

  private constructor(
    private readonly _game: Game,
    private readonly _way: Way,
    private readonly _device: GameOptions,
  ) {}

  static async of(game: Game, way: Way, device: GameOptions = {}): Promise<EverySave> {
    const saves = new EverySave(game, way, { drawsOnDemand: true, ...device });
    await saves._read();
    return saves;
  }

  private async _read(): Promise<void> {
    await this._watch(async (reader, look) => {
      while (await rest(reader, look)) {
        this._stops.push(stopOf(reader));
        if (this._stops.length > MOST_STOPS) throw new Error(`the story doesn't end, at ${placeOf(reader)}`);
        await this._readOn(reader, look);
      }
    });
    await this._watch(async (reader, look) => {
      for (let taps = 0; isReading(reader); taps++) {
        for (let frames = PACES[taps % PACES.length]; frames > 0 && isReading(reader); frames--) {
          await reader.stage.frames();
          look();
        }
        if (isReading(reader)) await this._readOn(reader, look);
      }
    });
  }

  /** Reads from the beginning to the end, and notes what has never been saved before. */
  private async _watch(read: (reader: GameReader, look: () => void) => Promise<void>): Promise<void> {
    const store = new MemoryStore();
    const reader = await openGame(this._game, { ...this._device, store });
    let last = -1;
    const look = () => {
      if (!isReading(reader)) return;
      const save = saveOf(reader);
      const near = this._stops.findIndex((stop, at) => at >= last && at < last + NEAR && isAt(stop, save));
      if (near >= 0) last = near;
      const { tv, operationFrame } = reader.rt;
      tv.system.varsEx.flushExData();
      const leave = (by: string) => {
        const kept = Object.fromEntries(store.keys().map(key => [key, store.get(key)!]));
        const [, text] = Object.entries(kept).find(([key]) => key.endsWith(String(AUTO_SLOT))) ?? [];
        const place = text?.replace(/"SaveTime":\d+/, '');
        if (!place || this._seen.has(place)) return;
        this._seen.add(place);
        this.moments.push({ name: `${by} at ${placeOf(reader)}`, kept, last, isStop: near >= 0 });
      };
      leave('the automatic save');
      operationFrame.DeParseFrameInfo(AUTO_SLOT);
      leave('a save');
    };
    try {
      await begin(reader, this._game);
      await read(reader, look);
    } finally {
      reader.close();
    }
  }

  /** Leaves at a moment, starts afresh, and goes on with the automatic save. Answers what is different then. */
  async compare({ kept, last, isStop }: Moment): Promise<string[]> {
    const reader = await openGame(this._game, { ...this._device, store: new MemoryStore(kept) });
    try {
      await reader.until(() => reader.sees('继续观看'));
      await reader.tapText('继续观看');
      const next = isStop ? last : this._behind(last);
      // Behind the last stop there is nothing but the title, and it may be there at once.
      if (next < 0) return [];
      await reader.until(() => isReading(reader));
      return await this.compareFrom(reader, next);
    } finally {
      reader.close();
    }
  }

  /** Lines that wait for a tap in their middle are two stops at one place. */
  private _behind(last: number): number {
    const here = this._stops[last];
    return this._stops.findIndex((stop, at) => at > last && !(here && isAt(stop, here.save)));
  }

  /** Saves at a stop through the menu, reads on, and loads it there again. */
  async compareByHand(stop: number): Promise<string[]> {
    const guide = `saveGuide${this._game.guid}0`;
    const reader = await openGame(this._game, { ...this._device, store: new MemoryStore({ [guide]: '1' }) });
    try {
      await begin(reader, this._game);
      for (let at = 0; at < stop; at++) {
        await rest(reader);
        await this._readOn(reader);
      }
      await rest(reader);
      await this._tapSlot(reader, 'save');
      for (const screen of ['SSavefile', 'SMenu']) {
        await reader.until(() => reader.rt.tv.scene.kind === screen && !reader.rt.tv.scene.waits);
        player.SCUIExternalGoBack();
      }
      await rest(reader);
      await this._readOn(reader);
      await rest(reader);
      await this._tapSlot(reader, 'read');
      await reader.until(() => isReading(reader));
      return await this.compareFrom(reader, stop);
    } finally {
      reader.close();
    }
  }

  private async _tapSlot(reader: GameReader, what: 'save' | 'read'): Promise<void> {
    const { rt, stage } = reader;
    const { area } = this._game.look.saves;
    rt.tv.canvas.clickMenu();
    await reader.tapPicture(`Graphics/Button/plain-${what}.svg`);
    await reader.until(() => rt.tv.scene.kind === 'SSavefile' && !rt.tv.scene.waits);
    await stage.frames(SETTLING);
    await stage.tap(area.x + 50, area.y + 50);
  }

  /** Whether somebody who has just loaded finds a stop, and what comes behind it. */
  async compareFrom(reader: GameReader, at: number): Promise<string[]> {
    for (let stop = at; stop <= at + AHEAD && this._stops[stop]; stop++) {
      if (stop > at) await this._readOn(reader);
      if (!(await rest(reader))) return ['the story has ended'];
      const found = stopOf(reader);
      const changed = differences(found, this._stops[stop]);
      this.pictures = [this._stops[stop].picture, found.picture];
      if (changed.length) return [...changed, `${stop - at} stops after the load, at ${placeOf(reader)}`];
    }
    return [];
  }

  private async _readOn(reader: GameReader, look = () => {}): Promise<void> {
    const { stage, rt } = reader;
    const { options, exit = CORNER } = this._way;
    const option = options.find(title => reader.sees(title));
    const current = rt.tv.storyList.currentStory.getCurEvent();
    const isAsked = !rt.tv.canvas.TextChoice.isFinish();
    const { width, height } = this._game;
    let point = { x: width / 2, y: height * 0.97 };
    if (rt.tv.scene.kind === 'SCUI') point = exit;
    else if (isAsked && option) point = stage.find(option)!;
    else if (current?.Code === BUTTON_CHOICE) {
      const [, x, y] = current.Argv[0].split(',').map(Number);
      point = { x: x + 20, y: y + 20 };
    }
    await stage.press(point.x, point.y);
    look();
    await stage.release(point.x, point.y);
    look();
  }
}

async function begin(reader: GameReader, { look }: Game): Promise<void> {
  const [{ style }] = look.title.buttons;
  await reader.tapPicture(`Graphics/Button/${style.normal}`);
  await reader.until(() => isReading(reader));
}

/** In the story, or in a screen of the work's own. */
const isReading = ({ rt }: GameReader) => ['SGame', 'SCUI'].includes(rt.tv.scene.kind);

/** Runs until nothing changes any more; false when the story has led back to the title. */
async function rest(reader: GameReader, look = () => {}): Promise<boolean> {
  let [before, still] = ['', 0];
  while (still < STILL) {
    await reader.stage.frames();
    if (!isReading(reader)) return false;
    look();
    const { message } = reader.rt.tv.canvas;
    const now = JSON.stringify([saveOf(reader), message.map(box => [box.isShowing(), box.isTalking()])]);
    still = now === before ? still + 1 : 0;
    before = now;
  }
  return true;
}

type Save = ReturnType<typeof saveOf>;

const isAt = ({ save }: Stop, { Logic, SystemDefine, scene }: Save) =>
  JSON.stringify([save.Logic, save.SystemDefine, save.scene]) ===
  JSON.stringify([Logic, SystemDefine, scene]);

function saveOf({ rt }: GameReader) {
  const save = rt.operationFrame.DeParseFrameInfo(1, true);
  if (!save) throw new Error('nothing can be saved');
  save.Header.SaveTime = 0;
  const kept: unknown[] = [];
  rt.tv.system.varsEx.saveData(kept as string[]);
  // Controls that have never been shown are hidden.
  if (!save.Canvas.FloatStatusNew.includes(1)) save.Canvas.FloatStatusNew = [];
  return { ...save, kept, scene: rt.tv.scene.kind };
}

function placeOf({ rt }: GameReader): string {
  const { storyName, pos, story } = rt.tv.storyList.currentStory;
  return `${storyName} ${pos}: ${story[pos]?.Code} ${story[pos]?.Argv.join()}`;
}

const stopOf = (reader: GameReader): Stop => ({ save: saveOf(reader), picture: restingView(reader) });

/** In words: "save.SystemDefine.Vars: 3, not 4". */
function differences(found: Stop, expected: Stop): string[] {
  const texts = compare(found.save, expected.save, 'save');
  const pixels = changedPixels(found.picture, expected.picture);
  return pixels ? [...texts, `${pixels} pixels`] : texts;
}

function compare(found: unknown, expected: unknown, name: string): string[] {
  if (!isRecord(found) || !isRecord(expected)) {
    return Object.is(found, expected)
      ? []
      : [`${name}: ${JSON.stringify(found)}, not ${JSON.stringify(expected)}`];
  }
  const keys = new Set([...Object.keys(found), ...Object.keys(expected)]);
  return [...keys].flatMap(key => compare(found[key], expected[key], `${name}.${key}`));
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/** Opacities that were reached by a movement may be a hair off. */
const HAIR = 2;

function changedPixels(one: Buffer, other: Buffer): number {
  if (one.equals(other)) return 0;
  let changed = 0;
  for (let at = 0; at < one.length; at += 4) {
    const isSame = [0, 1, 2].every(part => Math.abs(one[at + part] - other[at + part]) <= HAIR);
    if (!isSame) changed++;
  }
  return changed;
}
