import type { ChatCoreMgr } from '../../src/engine/corePack/core/ChatCore/ChatCoreMgr';
import type { Work } from '../../works/writer/Work';
import { openWork, type WorkReader } from '../kit/WorkReader';
import { Chance } from '../stories/Chance';
import { changedState, placeOf, progressOf, rest, type Stop } from '../stories/Stop';
import { type Circumstances, circumstancesOf, type Size } from './circumstances';
import { Glance } from './Glance';
import { habits } from './habits';

/** Frames between two taps: most readers wait for a moment, some don't. */
const PACES = [0, 0, 1, 3, 10, 18, 40, 80];
/** Until he knows what a question is about, in milliseconds. */
const REACTION = 500;
/** Until the next line comes by itself, in milliseconds. */
const LONGEST_LINE = 30_000;
/** He does something rare once in so many steps, for each thing. */
const RARE = 50;
/** So many of his last steps are told of a failure. */
const TOLD_STEPS = 16;
/** Until a picture that was late or lost has come, in milliseconds. */
const SLOWEST = 8000;

/** Until what got lost has been sent again by itself. */
const LOST = 40_000;

/** What the player says of it. */
const OUTAGE = /no connection|无法读取|not nothing/;
const AGAIN = '重试';
const LOGIN = '立即登录';
const LOAD = '读取';
/** A question that the story waits for, and its way back. */
const ASKS_TO_LEAVE = '从头开始？';
const STAY = '取消';

interface Moment extends Stop {
  /** What he takes in of the picture, and the places in it that go on moving. */
  view: Glance;
  moving: ReadonlySet<number>;
  /** The sounds that go on, whoever has made them louder since. */
  heard: string;
  /** Whether it's there again with every pixel. */
  isAlike: boolean;
}

interface Bookmark {
  record: string;
  stop: Moment;
}

/** What went wrong, for people to read. */
export interface Trouble {
  what: string[];
  circumstances: string;
  /** What the reader did before, the latest last. */
  steps: string[];
  pictures: (Buffer | undefined)[];
  size: Size;
}

class Found extends Error {
  constructor(
    readonly what: string[],
    readonly pictures: (Buffer | undefined)[] = [],
  ) {
    super(what.join('\n'));
  }
}

/**
 * Somebody who taps wherever he likes: on texts and beside them, in the menu and on its pages, quickly and with long
 * pauses, with and without a connection. Now and then he looks whether the story is still as it should be: he starts the
 * player anew, or goes back to a bookmark, and must find what he saw.
 */
export class RestlessReader {
  private readonly _chance: Chance;
  private readonly _circumstances: Circumstances;
  private readonly _steps: string[] = [];
  private readonly _errors: string[] = [];
  private readonly _bookmarks: Bookmark[] = [];
  private _reader!: WorkReader;
  private _size: Size;
  private _isOffline = false;
  /** Whether something got lost on the way that may still be wanted. */
  private _hasLost = false;
  /** Messages and options stay where his finger has left them until the story goes on. */
  private _scrolledAt = '';
  /** Each has its chance in every step. */
  private readonly _rarely = [
    () => this._startAnew(),
    () => this._keep(),
    () => this._goBack(),
    () => this._leanBack(),
    () => this._loseConnection(),
    () => this._turn(),
  ];
  /** How many moments he has compared. */
  compared = 0;

  constructor(
    private readonly _work: Work,
    seed: number,
  ) {
    this._chance = new Chance(seed);
    this._circumstances = circumstancesOf(this._chance);
    this._size = this._circumstances.size;
  }

  /** Takes so many steps. Answers the first trouble. */
  async read(steps: number): Promise<Trouble | undefined> {
    try {
      await this._open();
      for (let step = 0; step < steps; step++) {
        await this._step();
        if (this._errors.length > 0) throw new Found(this._errors);
      }
      return undefined;
    } catch (error) {
      const { what, pictures } =
        error instanceof Found
          ? error
          : { what: [`${(error as Error).stack}`], pictures: [this._reader?.stage.pixels()] };
      const circumstances = this._circumstances.name;
      return { what, circumstances, steps: this._steps.slice(-TOLD_STEPS), pictures, size: this._size };
    } finally {
      await this._reader?.leave();
    }
  }

  private async _step(): Promise<void> {
    const { _chance: chance } = this;
    const rare = this._rarely[chance.below(RARE)];
    if (rare) {
      await rare();
      return;
    }
    const { stage } = this._reader;
    const done = await chance.oneOf(habits)(stage, chance);
    this._steps.push(done);
    if (done.startsWith('drag')) this._scrolledAt = placeOf(this._reader);
    await stage.frames(chance.oneOf(PACES));
  }

  /** He lets the story go on by itself. */
  private async _leanBack(): Promise<void> {
    const stop = await this._toStory('leans back');
    const { _reader: reader } = this;
    if (!stop || reader.isInScene || reader.isOnPage || stop.options.length > 0) return;
    reader.engine.NqCommon.setAutoPlayStory(true);
    await reader.until(() => reader.hasEnded || progressOf(reader) !== stop.progress, LONGEST_LINE);
  }

  private _loseConnection(): void {
    this._isOffline = !this._isOffline;
    this._steps.push(this._isOffline ? 'offline' : 'online');
  }

  /** The next chapter or load finds the screen in its new size. */
  private _turn(): void {
    const size = this._circumstances.turnsTo;
    if (!size) return;
    this._steps.push('turns the screen');
    windowInfo.fitAnew = () => {
      windowInfo.fitAnew = undefined;
      this._size = size;
      // The work's number, which each start shows, as `openWork` keeps it away.
      const hideNumber = () => this._reader.engine.PublicWatch.instance.observe.removeAllWatch('showWorkNum');
      queueMicrotask(() => queueMicrotask(hideNumber));
      return size;
    };
  }

  /** The automatic save has what he has before him, or read last. */
  private async _startAnew(): Promise<void> {
    const seen = [await this._toStory('starts anew')];
    if (!seen[0]) return;
    const isLine = !this._reader.isInScene && seen[0].options.length === 0;
    if (isLine) {
      await this._reader.tap();
      seen.push(await this._look());
      if (seen[1]?.progress === seen[0].progress) throw new Found(['a tap leads nowhere']);
    }
    this._scrolledAt = '';
    this._reader = await this._reader.reopen(this._work, this._size);
    this._listen();
    const found = await this._look();
    this._steps.push(`finds "${found?.state.text}"`);
    // A choice is kept when it has been made: a loop may have come back to it.
    const isSame = (stop?: Moment) =>
      isLine ? stop?.place === found?.place : stop?.progress === found?.progress;
    const same = seen.find(isSame);
    if (found && same) {
      // What was done in a scene is kept when it closes.
      if (!this._reader.isInScene) this._compare('a fresh start', found, same);
    } else if (isLine)
      throw new Found([`a fresh start shows "${found?.state.text}", not "${seen[0].state.text}"`]);
  }

  private async _keep(): Promise<void> {
    const stop = await this._toStory('keeps a bookmark');
    if (!stop) return;
    const { core, engine } = this._reader;
    this._bookmarks.push({ record: JSON.stringify(engine.recordWithScenes(core)), stop });
  }

  private async _goBack(): Promise<void> {
    if (this._bookmarks.length === 0) return;
    const { record, stop } = this._chance.oneOf(this._bookmarks);
    this._steps.push(`opens the bookmark at "${stop.state.text}"`);
    await this._leavePages();
    const { engine, stage } = this._reader;
    const { SaveLoad, CustomFunc } = engine;
    const { _intervalData: intervalSave } = SaveLoad.instance;
    await SaveLoad.instance.saveDataToServer({ UserSave: [JSON.parse(record)], intervalSave });
    CustomFunc.instance.openType('showRead');
    await stage.wait(SLOWEST);
    await this._closeAlert();
    const { core } = this._reader;
    await stage.tapText(LOAD, true);
    await this._reader.until(() => this._reader.core && this._reader.core !== core);
    const found = await this._look();
    if (!found) throw new Found(['the bookmark leads to an end']);
    this._compare('a bookmark', found, stop);
  }

  private _compare(place: string, found: Moment, expected: Moment): void {
    this.compared++;
    const what = changedState(found, expected);
    if (found.heard !== expected.heard) what.push(`heard: ${found.heard}, not ${expected.heard}`);
    const isSame = expected.isAlike && found.view.size === expected.view.size;
    const changes = isSame ? found.view.changesFrom(expected.view) : [];
    const seen = changes.filter(at => !found.moving.has(at) && !expected.moving.has(at));
    if (seen.length > 0) what.push(`picture: ${seen.length} squares`);
    if (what.length > 0) {
      throw new Found([`${place} shows something else`, ...what], [expected.picture, found.picture]);
    }
  }

  /** Closes what lies over the story, and lets everything come to rest. Nothing when it has ended. */
  private async _toStory(step: string): Promise<Moment | undefined> {
    this._steps.push(step);
    await this._leavePages();
    return this._look();
  }

  private async _leavePages(): Promise<void> {
    const { engine, stage } = this._reader;
    engine.CustomFunc.instance.openType('close_all');
    engine.NqCommon.setAutoPlayStory(false);
    await stage.frames(2);
    await this._closeAlert();
    this._isOffline = false;
    if (this._hasLost) {
      this._hasLost = false;
      await stage.wait(SLOWEST);
      if (stage.sees(AGAIN)) await stage.tapText(AGAIN);
      // Other requests that got lost are sent again by themselves.
      await stage.wait(LOST);
    }
    // What he has chosen before may still be on its way.
    await this._reader.until(() => !engine.CoreMgrFun.checkParseGame());
  }

  /** With a tap beside it, where it doesn't want an answer. */
  private async _closeAlert(): Promise<void> {
    const { engine, stage } = this._reader;
    // The notice of a lost connection may lie above the question, and takes the first tap.
    for (let taps = 0; taps < 2 && stage.sees(ASKS_TO_LEAVE); taps++) {
      // What has just come under his finger takes no tap.
      await stage.wait(REACTION);
      await stage.tapText(STAY);
    }
    if (stage.sees(LOGIN) || engine.TermModel.instance.visible) await stage.tap(1, 1);
  }

  private async _look(): Promise<Moment | undefined> {
    const { engine, stage } = this._reader;
    engine.CoreMgrFun.closeAutoReadTips();
    await stage.wait(SLOWEST);
    await this._reader.untilWaiting();
    if (this._reader.hasEnded) return undefined;
    // One that goes on by itself waits for a tap where he has hurried it.
    while (this._reader.line().endsWith('#>')) await this._reader.tap();
    await rest(this._reader, false);
    // Messages that he has scrolled away.
    const { list } = this._reader.core.cmdMgr.viewMgr as Partial<ChatCoreMgr>;
    if (list) list.scrollY = list.endY;
    // It has told of a change, and stays until the next tap.
    engine.DataProgressMgr.instance.fadeOut();
    const stop = await rest(this._reader);
    if (this._reader.hasEnded) return undefined;
    // Options that the platform has seen him choose are marked.
    const hasOptions = stop.options.length > 0 || 'bookList' in this._reader.core.cmdMgr.viewMgr;
    const isCounted = this._circumstances.options.isOnWorkPage && hasOptions;
    const isAlike = stop.place !== this._scrolledAt && !isCounted;
    const view = this._glance();
    const moving = await this._moving(view);
    const heard = stage.machine.sound.heard.map(sound => sound.split(' ')[0]).join();
    return { ...stop, view, moving, heard, isAlike };
  }

  private _glance(): Glance {
    return new Glance(this._reader.stage.pixels(), this._size.width);
  }

  /** What goes on moving while the story rests. */
  private async _moving(view: Glance): Promise<ReadonlySet<number>> {
    const moving = new Set<number>();
    for (const pause of [300, 700, 1100]) {
      await this._reader.stage.wait(pause);
      for (const at of this._glance().changesFrom(view)) moving.add(at);
    }
    return moving;
  }

  private async _open(): Promise<void> {
    const { options } = this._circumstances;
    const trouble = () => {
      this._hasLost ||= this._isOffline;
      return this._isOffline ? 0 : undefined;
    };
    this._reader = await openWork(this._work, { ...options, trouble });
    this._listen();
  }

  /** Each start of the player has a console of its own. */
  private _listen(): void {
    console.error = (...parts: unknown[]) => {
      const text = parts.map(part => (part as Error)?.stack ?? part).join(' ');
      if (!OUTAGE.test(text)) this._errors.push(text);
    };
  }
}
