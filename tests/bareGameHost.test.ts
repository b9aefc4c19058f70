/*
 * Builds the game player once and runs its script in a bare host, as an app would, with a reader
 * who finds texts and pictures on the screen and taps them. One test reads a work through two
 * sessions that share a store: the first saves and leaves, the second loads and reads on. The
 * other checks that a work goes on after a film. Reading on is itself a check, as it fails when
 * the wanted thing doesn't come.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { HostTouch } from '../host/HostApi';
import { buildGamePlayer } from '../scripts/build';
import { lateBowl } from '../works/lateBowl';
import { goTo } from '../works/writer/game/flow';
import { Game } from '../works/writer/game/Game';
import { pictureOf, showFloating } from '../works/writer/game/screens';
import { film } from '../works/writer/game/stage';
import { BareHost } from './kit/bare/BareHost';
import { gameFunctions } from './kit/bare/gameFunctions';
import { platformOfGame } from './kit/bare/platformOf';
import { rectangle } from './kit/svg';

/** Milliseconds that a reader looks at what has come. */
const LOOK = 1000;
/**
 * Milliseconds after a tap until the reader looks again; with 500 taps a vain search ends after
 * some 75 seconds of the host's time.
 */
const HURRY = 150;
/** The work has fewer lines. */
const MOST_TAPS = 500;
/** What phones offer beside a picture that the reader has just met. */
const CLOSE = '取消';

const button = (name: string) => `Graphics/Button/${name}.webp`;
const plain = (name: string) => `Graphics/Button/plain-${name}.svg`;
const card = (number: number) => `Graphics/Other/card-${number}.webp`;
const serve = button('serve');
const egg = 'Graphics/Other/on-egg.webp';
/** Of the save screen, in the name of its pictures. */
const EXPLANATION = '_pc_';

let folder: string;
let player: string;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'player-'));
  // Kept as text, because each reader runs the script anew in a host of its own.
  player = readFileSync(await buildGamePlayer(folder), 'utf8');
}, 60_000);

afterAll(() => rmSync(folder, { recursive: true }));

/** Somebody who reads the work in an app, which has the host's functions and the player's script. */
class Reader {
  readonly host: BareHost;

  constructor(
    private readonly _work: ReturnType<typeof platformOfGame>,
    answersAtOnce: boolean,
    store?: Map<string, string>,
  ) {
    const { answer, record } = _work;
    this.host = new BareHost({ answer, answersAtOnce, store });
    const account = { uid: 7, platform: 'android', token: 'secret', flowers: 20 };
    // Has to come before the script runs, so that the player finds the functions from its start.
    this.host.offer(gameFunctions(this.host, account));
    this.host.run(player);
    const { index, guid, version, width, height } = record;
    this.host.scope.start(String(index), '32', '', width, height, 'game', guid, String(version));
  }

  /** The middle of a text, or of a picture by its path. */
  private _find(wanted: string): HostTouch | undefined {
    // The beginning of the path tells pictures from texts, so a text that starts like this can't
    // be looked for.
    if (!wanted.startsWith('Graphics/')) return this.host.find(wanted);
    const file = this._work.record.files.find(([path]) => path === wanted);
    // A misspelt path fails here at once, instead of after hundreds of taps that look like a story
    // that got stuck.
    if (!file) throw new Error(`the work has no file "${wanted}"`);
    return this.host.findPicture(file[2]);
  }

  sees = (wanted: string) => this._find(wanted) !== undefined;

  async readTo(wanted: string): Promise<void> {
    const { width, height } = this._work.record;
    for (let taps = 0; !this.sees(wanted); taps++) {
      if (taps === MOST_TAPS) throw new Error(`"${wanted}" never comes; on show: ${this.host.texts()}`);
      const close = this.host.find(CLOSE);
      // A sign to close counts only above the lower edge of the game's screen. Otherwise the tap
      // goes to the middle near the bottom, which reads on.
      if (close && close.y < height) await this.host.tap(close.x, close.y);
      else await this.host.tap(width / 2, height * 0.97);
      await this.host.wait(HURRY);
    }
  }

  /** Takes one after the other, as soon as it's there. */
  async take(...choices: string[]): Promise<void> {
    for (const choice of choices) {
      await this.readTo(choice);
      await this.host.wait(LOOK);
      // Looked up again after the pause, since it may have moved meanwhile. It must still be on
      // show, or this fails.
      const { x, y } = this._find(choice)!;
      await this.host.tap(x, y);
      await this.host.wait(HURRY);
    }
  }

  /** The player explains the page of saves first, to those who haven't seen it. */
  async tapFirstSlot(): Promise<void> {
    await this.host.until(() => this.sees(button('slot')));
    for (let isExplained = true; isExplained; ) {
      await this.host.wait(LOOK);
      // Noted before the tap: while the explanation is there, the tap is for it and another round
      // follows. The first tap without it goes to the slot and is the last.
      isExplained = this.host.findPicture(EXPLANATION) !== undefined;
      await this.host.tap(320, 190);
    }
  }
}

it.each([
  ['before it returns', true],
  ['later', false],
])(
  'apps that answer a call %s can have works in one file read, kept and paid',
  async (_when, answersAtOnce) => {
    const work = platformOfGame(lateBowl);
    const evening = new Reader(work, answersAtOnce);
    await evening.take(button('new'), button('dish-egg'), button('menu'), button('save'));
    await evening.tapFirstSlot();
    await evening.host.wait(LOOK);
    evening.host.scope.exitGame();

    const next = new Reader(work, answersAtOnce, evening.host.store);
    const { host } = next;
    await next.take('继续观看', button('menu'), button('read'));
    // Makes the wait below mean something: the egg isn't on show before loading, so it must come
    // from the save.
    expect(next.sees(egg)).toBe(false);
    await next.tapFirstSlot();
    await host.until(() => next.sees(egg));
    await next.take(serve, '“再来一碗？”', serve, '（给她加汤）', serve, '“八块。”', serve, button('to-me'));
    await next.readTo(card(3));

    await next.take('翻翻阿婆的本子', plain('buy'), plain('close'), '读《垫凳子》');
    await next.readTo('今天才矮的。');
    // An error in the second session's log fails the test even though the story was read to this
    // point.
    expect(host.log.filter(line => line.includes('Error'))).toEqual([]);
  },
);

it('films leave once, at their end or with their scene', async () => {
  const game = new Game('Harbour', {
    files: { 'Graphics/Video/boats.mp4': 'film', 'Graphics/Other/bell.svg': rectangle('#e8b04a', 100) },
  });
  // map calls the function without its object, so the game has to be bound to it.
  const [evening, night] = ['Evening', 'Night'].map(game.story.bind(game));
  const boats = film('Video/boats.mp4', { x: 0, y: 0, width: 640, height: 360 });
  // The same film is used twice: within the floating bell, and on its own in the scene that shows
  // the bell.
  const bell = game.floats('Bell', { x: 20, y: 20 }, [pictureOf('bell.svg', { x: 0, y: 0 })], boats);
  evening.tells(showFloating(bell), boats, 'They are gone.', goTo(night, { fade: 0.5 }));
  night.tells('It is dark.');

  const reader = new Reader(platformOfGame(game), false);
  const { host } = reader;
  let isOver = false;
  // The player gets the present value at each call, so changing the variable is enough to end the
  // films.
  host.offer({ SAL_VideoFinish: (_video: unknown) => isOver });
  await reader.take(plain('new'), 'Graphics/Other/bell.svg');
  isOver = true;
  await reader.readTo('They are gone.');
  // There is no expect here: readTo throws if the line hasn't come after the most taps allowed.
  await reader.readTo('It is dark.');
});
