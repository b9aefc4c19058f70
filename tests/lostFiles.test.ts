import { expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import { player } from '../web/game/player';
import { Chat } from '../works/writer/game/chat';
import { digestOf } from '../works/writer/game/digest';
import { visit } from '../works/writer/game/flow';
import { Game } from '../works/writer/game/Game';
import { publishGame } from '../works/writer/game/publish';
import { saveTo } from '../works/writer/game/screens';
import { type GameReader, openGame } from './kit/game/GameReader';
import { smallGame } from './kit/game/smallGame';
import { restingView } from './kit/restingView';
import { rectangle } from './kit/svg';

const OPTIONS = ['Fill the lamp', 'Hold on', 'Leave'];
const BUTTON_CHOICE = 204;

/** Milliseconds in which all that belongs to a line has come to rest. */
const PACE = 1500;
/** In which a file comes that gets lost twice. */
const LATE = 5000;
const OUTAGE = 10_000;

/** The small work, with a picture in a chat. */
function lighthouse(isSplit: boolean): Game {
  const boat = rectangle('#884422', 90, 140);
  const { game, ships } = smallGame({ isSplit, files: { 'Graphics/chat/boat.svg': boat } });
  const guest = game.contact('Guest', { face: 'keeper.svg', bubble: 'plain-box.svg' });
  const chat = new Chat(8);
  const area = { x: 340, y: 60, width: 600, height: 500 };
  ships.tells(chat.open(area), chat.shows(guest, 'boat.svg'), chat.says(guest, 'Look!'), chat.close());
  return game;
}

/** Somebody who reads the work to its end, whatever gets lost on the way. */
class Reading {
  /** What he had before him, by the place in the story. */
  readonly views = new Map<string, { view: Buffer; at: number }>();
  /** How often each file was asked for. */
  readonly asked = new Map<string, number>();
  readonly told: string[] = [];
  private _lastLoss = Number.NEGATIVE_INFINITY;
  private _reader!: GameReader;

  /** Files are told by the end of their addresses. */
  constructor(private readonly _isLost: (file: string, times: number, now: number) => boolean) {}

  get now(): number {
    return this._reader?.stage.machine.clock.now() ?? 0;
  }

  async read(game: Game, rest: (reading: Reading) => Promise<void>): Promise<this> {
    const trouble = (url: string) => this._answer(url.split('?')[0].split('/').at(-1)!);
    const device = { alert: (text: string) => this.told.push(text) };
    this._reader = await openGame(game, { drawsOnDemand: true, trouble, device });
    const { rt, stage } = this._reader;
    await this._reader.until(() => rt.tv.scene.kind === 'STitle' && !rt.tv.scene.waits, 3 * LATE);
    await rest(this);
    const [{ x, y }] = game.look.title.buttons;
    await stage.tap(x + 9, y + 9);
    await this._reader.until(() => rt.tv.scene.kind === 'SGame', 3 * LATE);
    for (let taps = 0; rt.tv.scene.kind === 'SGame'; taps++) {
      if (taps > 60) throw new Error(`the story stands still at ${this._place}`);
      await rest(this);
      if (rt.tv.scene.kind !== 'SGame') break;
      this.views.set(this._place, { view: restingView(this._reader), at: this.now });
      await this._readOn();
    }
    this._reader.close();
    return this;
  }

  private _answer(file: string): 0 | undefined {
    const times = (this.asked.get(file) ?? 0) + 1;
    this.asked.set(file, times);
    if (!this._isLost(file, times, this.now)) return undefined;
    this._lastLoss = this.now;
    return 0;
  }

  private get _place(): string {
    const { storyId, pos } = this._reader.rt.tv.storyList.currentStory;
    return `${storyId}, ${pos}: ${this._reader.line()}`;
  }

  private async _readOn(): Promise<void> {
    const { stage, rt } = this._reader;
    const event = rt.tv.storyList.currentStory.getCurEvent();
    const option = OPTIONS.find(title => stage.sees(title));
    if (option && !rt.tv.canvas.TextChoice.isFinish()) await stage.tapText(option);
    else if (event?.Code === BUTTON_CHOICE) {
      const [, x, y] = event.Argv[0].split(',').map(Number);
      await stage.tap(x + 9, y + 9);
    } else await this._reader.tap();
  }

  wait = (milliseconds: number) => this._reader.stage.wait(milliseconds);
  tap = (text: string) => this._reader.choose(text);

  /** Until nothing more is on its way. */
  async waitForLost(): Promise<void> {
    await this.wait(PACE);
    while (this.now < this._lastLoss + LATE) await this.wait(PACE);
  }

  /** Where he has seen something else than another reader, from a moment on. */
  differences(other: Reading, from = 0): string[] {
    const places = [...other.views].filter(([place, { view }]) => {
      const mine = this.views.get(place);
      return !mine || (mine.at >= from && !mine.view.equals(view));
    });
    return places.map(([place]) => place);
  }
}

const undisturbed = (game: Game) => new Reading(() => false).read(game, reading => reading.wait(PACE));

it('whatever file of a work gets lost comes later, and everything looks as it would have', async () => {
  const game = lighthouse(true);
  const whole = await undisturbed(game);
  const { files } = publishGame(game);
  const own = Object.keys(files).map(path => path.split('/').at(-1)!);
  const read = own.filter(file => whole.asked.has(file));
  expect(read.length).toBeGreaterThan(40);
  // Some at a time: one by one it would take a minute.
  const GROUPS = 12;
  for (let group = 0; group < GROUPS; group++) {
    const lost = read.filter((_, at) => at % GROUPS === group);
    const isLost = (file: string, times: number) => times <= 2 && lost.includes(file);
    const reading = await new Reading(isLost).read(game, each => each.waitForLost());
    expect([lost, reading.differences(whole)]).toEqual([lost, []]);
  }
});

it('a work can be read without a single one of its pictures, fonts and animations', async () => {
  const game = lighthouse(false);
  const { record } = publishGame(game);
  const needless = record.files.filter(([path]) => !path.endsWith('game.bin')).map(([, , digest]) => digest);
  const reading = await new Reading(file => needless.includes(file)).read(game, each => each.wait(PACE));
  const whole = await undisturbed(game);
  expect([...reading.views.keys()]).toEqual(expect.arrayContaining([...whole.views.keys()]));
});

it.each([1000, 4000, 9000, 16_000, 22_000, 31_000])(
  'ten seconds without a network, %i ms after the start, are over when they are over',
  async from => {
    const game = lighthouse(true);
    const whole = await undisturbed(game);
    const isDown = (now: number) => now >= from && now < from + OUTAGE;
    const tell = async (reading: Reading) => {
      const wasDown = isDown(reading.now);
      await reading.wait(PACE);
      if (isDown(reading.now) === wasDown) return;
      player.setWindowLine(wasDown);
      if (!wasDown) await reading.tap('重试');
    };
    const reading = await new Reading((_, __, now) => isDown(now)).read(game, tell);
    expect(reading.differences(whole, from + OUTAGE + 2 * PACE)).toEqual([]);
    expect(reading.told.length).toBeLessThanOrEqual(5);
  },
);

it('a story that never comes can be left for a save', async () => {
  const game = new Game('Two', { isSplit: true });
  const [one, two] = [game.story('One'), game.story('Two')];
  one.tells(saveTo(1), 'Dusk.', visit(two));
  two.tells('Night.');
  const night = digestOf(game.files['game2.bin']);
  const store = new MemoryStore({ [`saveGuide${game.guid}0`]: '1' });
  const trouble = (url: string) => (url.endsWith(night) ? 0 : undefined);
  const reader = await openGame(game, { store, trouble });
  const { rt, stage } = reader;
  const reads = () => reader.until(() => reader.line() === 'Dusk.');
  await reader.tapPicture('Graphics/Button/plain-new.svg');
  await reads();
  await reader.tap();
  await stage.wait(OUTAGE);
  rt.tv.canvas.clickMenu();
  await reader.tapPicture('Graphics/Button/plain-read.svg');
  await reader.until(() => rt.tv.scene.kind === 'SSavefile' && !rt.tv.scene.waits);
  await stage.wait(PACE);
  const { x, y } = game.look.saves.area;
  await stage.tap(x + 50, y + 50);
  await reads();
  reader.close();
});
