import '../../host/node/navigator';
import { MemoryStore } from '../../host/node/MemoryStore';
import { SpriteElement } from '../../host/scene/SpriteElement';
import { isShownIn } from '../../src/engine/corePack/core/DataProgressView/BarPresence';
import type { BookOptionsItem } from '../../src/engine/corePack/core/PictureBookView/BookItem/BookOptionsItem';
import type { PictureBookView } from '../../src/engine/corePack/core/PictureBookView/PictureBookView';
import { boxOf, seenElements } from '../kit/seenElements';
import { openWork, PAGE_EXIT, type WorkReader } from '../kit/WorkReader';
import { Author } from './Author';
import { picturesOf } from './pictures';
import {
  asTakenAway,
  changedState,
  differences,
  optionsOf,
  placeOf,
  progressOf,
  rest,
  type Stop,
  withoutBar,
} from './Stop';
import { type Story, workOf } from './Story';

/** Small, since only what differs counts. */
const SCREEN = { width: 270, height: 480 };
const WIDE_SCREEN = { width: 480, height: 270 };
export const screenOf = ({ isWide }: Story) => (isWide ? WIDE_SCREEN : SCREEN);
/** A reader who hasn't come to the end by then has seen enough. */
const MOST_STOPS = 30;
/** Frames between two taps of a reader in a hurry; now and then he waits for a line to be written. */
const PACES = [0, 0, 1, 3, 8, 20, 60];
/** One who taps three times a second, whatever comes. */
const STEADY = [18];
/** When pictures come that never do, in milliseconds. */
const NEVER = 1e9;
/** How many stops may pass within one tap, or since the last save: lines that come back whole, the value bar, scenes. */
const SKIPPED = 4;
/** Where a tap meets no option and no text, in fractions of the screen. */
const FREE_SPOT = { x: 1 / 27, y: 1 / 4 };
/** When nothing has changed for so many frames, nothing will. */
const PATIENCE = 1800;
/** Until the page with the last choice stands, in milliseconds. */
const SLOW = 3000;
/** The same where one picture after another never comes. */
const LOSSY = 15_000;
/** The picture on the button that opens the work's own screen. */
const BELL = 'bell';
/** So many options are in view in every mode. */
const SEEN_OPTIONS = 4;
/** How many steps the second reader goes on. */
const AHEAD = 5;

/** A point at which the reader left, and what the device had kept by then. */
interface Moment {
  name: string;
  kept: Record<string, string>;
  isBookmark: boolean;
  /** The stop at which he was, or which he had left. */
  at: number;
  /** The value bar lay over the story when it was saved. Who reads on may have to tap it away over a performance. */
  hasBar: boolean;
}

/** What went wrong in a story, for people to read. */
export interface Failure {
  moment: string;
  /** "values.coins: 3, not 4" */
  differences: string[];
  /** What the first reader saw, and what the second one found. */
  pictures?: (Buffer | undefined)[];
}

/**
 * Reads a story twice, with patience and in a hurry, leaves at many moments on the way, and opens a second reader from
 * each save: he must find what the patient one had before him at rest, and read on alike. So must whoever starts over and
 * skips what was read.
 */
export class StoryCheck {
  private readonly _work;
  private readonly _files;
  private readonly _chance: Author;
  /** What the patient reader saw. */
  private readonly _stops: Stop[] = [];
  /** What he chose at each of them. */
  private readonly _options: (number | undefined)[] = [];
  /** Whether he has come to the end of the story. */
  private _hasEnded = false;
  private readonly _moments: Moment[] = [];
  private _reader?: WorkReader;

  constructor(private readonly _story: Story) {
    this._work = workOf(_story);
    this._files = picturesOf(this._work);
    this._chance = new Author(_story.seed);
  }

  /** Tries so many moments. Answers the first failure. */
  async run(moments: number, withHurry = true): Promise<Failure | undefined> {
    const found =
      (await this._watch('with patience', () => this._readPatiently())) ??
      (withHurry ? await this._watch('in a hurry', () => this._readInHurry()) : undefined);
    if (found) return found;
    const { _moments: left } = this;
    let moment: Moment | undefined;
    for (let count = Math.min(moments, left.length); count > 0; count--) {
      const [next] = left.splice(this._chance.below(left.length), 1);
      const failure =
        (await this._watch(next.name, () => this._goOn(next))) ??
        (await this._watch(`back to the last choice after ${next.name}`, () => this._goBack(next))) ??
        (await this._watch(`further up on the page after ${next.name}`, () => this._chooseAgain(next))) ??
        (await this._watch(`the work's own screen after ${next.name}`, () => this._lookAround(next)));
      if (failure) return failure;
      moment = next;
    }
    if (!moment) return undefined;
    const last = moment;
    return this._watch(`skipping what was read before ${last.name}`, () => this._skipThere(last));
  }

  /** A reader who gets stuck is a failure like any other. */
  private async _watch(
    moment: string,
    read: () => Promise<Omit<Failure, 'moment'> | undefined>,
  ): Promise<Failure | undefined> {
    try {
      const failure = await read();
      return failure && { moment, ...failure };
    } catch (error) {
      const { message, stack } = error as Error;
      const [, onShow] = /^still not so.*\n(.*)/.exec(message) ?? [];
      return { moment, differences: onShow ? [`the story stands still, ${onShow}`] : [message, `${stack}`] };
    } finally {
      await this._reader?.leave();
    }
  }

  private async _readPatiently(): Promise<undefined> {
    const reader = await this._open();
    while (this._stops.length < MOST_STOPS) {
      const stop = await rest(reader);
      if (reader.hasEnded) break;
      await this._leave(reader, this._stops.push(stop) - 1, `at "${stop.state.text}"`);
      const option = this._decide(reader);
      this._options.push(option);
      await readOn(reader, option);
    }
    this._hasEnded = reader.hasEnded;
  }

  private async _readInHurry(): Promise<Omit<Failure, 'moment'> | undefined> {
    const reader = await this._open();
    const { stage } = reader;
    // A save may lead further than he has come, but not further than the patient reader.
    const last = this._stops.length - 1 - (this._hasEnded ? 0 : SKIPPED);
    const paces = this._chance.once(3) ? STEADY : PACES;
    let [at, progress, still] = [-1, '', 0];
    const look = () => {
      still++;
      const now = progressOf(reader);
      if (now === progress) return;
      [progress, still] = [now, 0];
      const ahead = this._stops.slice(at + 1, at + 1 + SKIPPED);
      // The bar stays before him where scenes take his taps, and the patient reader had tapped it away.
      const stop =
        ahead.find(each => each.progress === now) ??
        ahead.find(each => withoutBar(each.progress) === withoutBar(now));
      if (stop) at = this._stops.indexOf(stop);
    };
    const text = () => this._stops[at]?.state.text ?? '';
    while (at < last) {
      const pace = this._chance.oneOf(paces);
      const end = this._chance.below(pace + 1);
      for (let passed = 0; passed <= pace; passed++) {
        if (passed === end) await this._leave(reader, at, `in a hurry, ${still} frames after "${text()}"`);
        await stage.frames();
        look();
      }
      // A line that came back whole is over within one tap, and so are scenes over the last one.
      const isAtLastNode = this._stops[last].state.node === reader.core?.currentSid;
      if (reader.hasEnded && (at === last - 1 || isAtLastNode)) break;
      if (still > PATIENCE) return { differences: [`the story stands still after "${text()}"`] };
      const choice = this._decide(reader);
      const option = optionsOf(reader)[choice ?? -1];
      if (reader.isAwaitingGesture && option) reader.makeGesture(choice!);
      else if (option) {
        await reader.scrollTo(option);
        if (stage.sees(option)) await stage.tapText(option, true);
      } else if (reader.hasLargeCard) await reader.passBy();
      else {
        const { width, height } = screenOf(this._story);
        const { x, y } = reader.isOnPage ? PAGE_EXIT : { x: FREE_SPOT.x * width, y: FREE_SPOT.y * height };
        // A line may be there for no longer than that.
        await stage.press(x, y);
        look();
        await stage.release(x, y);
        look();
      }
    }
    return undefined;
  }

  private async _load({ kept, isBookmark }: Moment): Promise<WorkReader> {
    const reader = await this._open(kept);
    // The offer to start over lies over the story.
    reader.engine.CoreMgrFun.closeAutoReadTips();
    if (isBookmark) await reader.openBookmark(0);
    return reader;
  }

  /** Opens a second reader where the first one left. */
  private async _goOn(moment: Moment): Promise<Omit<Failure, 'moment'> | undefined> {
    const reader = await this._load(moment);
    let found = await rest(reader);
    let at = this._stopLike(found, moment);
    // A load is past the performance, and has the bar over what follows.
    if (moment.hasBar && reader.isBarInTheWay && !this._stops[at].state.isBarInTheWay) {
      await reader.tap();
      found = await rest(reader);
      at = this._stopLike(found, moment);
    }
    // The tap that closed a scene has ended the story with it.
    const { scenes, node } = this._stops[at].state;
    const isOver = reader.hasEnded && scenes !== '' && node === this._stops.at(-1)!.state.node;
    return isOver ? undefined : this._readAlike(reader, found, at);
  }

  /**
   * He looks at his last choice and leaves it as it was; then he makes it once more, in the same way: the story must go on
   * as it has before.
   */
  private async _goBack(moment: Moment): Promise<Omit<Failure, 'moment'> | undefined> {
    const reader = await this._load(moment);
    const before = await rest(reader);
    const { stage, engine } = reader;
    const sid = await lookBack(reader, this._story);
    engine.CustomFunc.instance.observe.notice('close_all');
    const after = await rest(reader);
    const changed = differences(after, before);
    if (changed.length > 0) return { differences: changed, pictures: [before.picture, after.picture] };
    const made = this._stops.filter(({ state, options }) => state.node === sid && options.length > 0);
    const at = this._stops.indexOf(made[0]);
    const option = this._options[at];
    // In chapters that are read twice nobody knows which time it was.
    if (made.length !== 1 || option === undefined || option >= SEEN_OPTIONS) return undefined;
    const title = made[0].options[option];
    // The story behind the page may offer the same, also below the value bar: "A" is found in "A0", too.
    if (reader.options().some(offered => offered.includes(title))) return undefined;
    await lookBack(reader, this._story);
    const { core } = reader;
    await stage.tapText(title, true);
    await reader.until(() => reader.core !== core && !reader.options().includes(title));
    return this._readAlike(reader, await rest(reader), at + 1);
  }

  /** He opens the work's own screen where there is a button for it, and leaves it again. */
  private async _lookAround(moment: Moment): Promise<Omit<Failure, 'moment'> | undefined> {
    const reader = await this._load(moment);
    const before = await rest(reader);
    const { stage } = reader;
    const button = stage.host.canvases
      .flatMap(seenElements)
      .find(element => element instanceof SpriteElement && element.url.includes(BELL));
    // A card or the value bar would take the tap.
    if (!button || reader.isInScene || reader.isBarInTheWay) return undefined;
    const { left, right, top, bottom } = boxOf(button);
    await stage.tap((left + right) / 2, (top + bottom) / 2);
    await reader.until(() => reader.isInScene);
    await reader.tap();
    const after = await rest(reader);
    const changed = differences(after, before);
    return changed.length > 0
      ? { differences: changed, pictures: [before.picture, after.picture] }
      : undefined;
  }

  /** On the page of a picture book he makes one of the choices further up once more, in the same way. */
  private async _chooseAgain(moment: Moment): Promise<Omit<Failure, 'moment'> | undefined> {
    const reader = await this._load(moment);
    const found = await rest(reader);
    const { bookList } = reader.core.cmdMgr.viewMgr as Partial<PictureBookView>;
    const isMade = ({ cmd }: BookOptionsItem) => !cmd.isSwitchChapter && cmd !== reader.core.current_cmd;
    const made = bookList?.choices.filter(isMade) ?? [];
    if (made.length === 0 || reader.isInScene) return undefined;
    const again = made[this._chance.below(made.length)];
    const alike = made.filter(({ s_id }) => s_id === again.s_id);
    const before = this._stops.slice(0, this._stopLike(found, moment));
    const isMadeAt = ({ state, options }: Stop) => state.node === again.s_id && options.length > 0;
    const times = before.flatMap((stop, at) => (isMadeAt(stop) ? [at] : []));
    // Detours on a screen of their own may have asked the same.
    if (times.length !== alike.length) return undefined;
    const at = times[alike.indexOf(again)];
    await reader.chooseAnew(again, this._options[at]!);
    return this._readAlike(reader, await rest(reader), at + 1);
  }

  /** He starts over and skips what he has read, from choice to choice: each time he must see what he saw there before. */
  private async _skipThere(moment: Moment): Promise<Omit<Failure, 'moment'> | undefined> {
    const reader = await this._load(moment);
    const { CoreMgrFun, DataProgressMgr, NqCommon, SkipReadData } = reader.engine;
    const { core } = reader;
    const endsByItself = this._story.chapters.some(({ comesByItself }) => comesByItself);
    CoreMgrFun.rebackTitle();
    await reader.until(() => reader.core && reader.core !== core);
    let found = await rest(reader, false);
    for (let at = 0; at < this._stops.length - 1; ) {
      // Nobody skips a choice, also where the value bar takes the first tap.
      if (reader.options().length > 0 || reader.isInScene || reader.isOnPage) {
        await readOn(reader, this._options[at++]);
      } else if (SkipReadData.instance.checkJump(reader.core.currentSid)) {
        // As the menu's button does it.
        DataProgressMgr.instance.fadeOut();
        NqCommon.isSkipRead = true;
        await reader.until(() => !NqCommon.isSkipRead);
      } else break;
      found = await rest(reader);
      if (reader.hasEnded) break;
      const ahead = this._stops.slice(at);
      const isKnown = () => ahead.some(({ progress }) => progress === found.progress);
      // An article shows its changes to who skips, too. Who read it had to tap the bar away over a performance.
      if (reader.isOnPage && reader.isBarInTheWay && !isKnown()) {
        await reader.tap();
        found = await rest(reader);
      }
      const { place, progress } = found;
      const stop = ahead.find(each => each.progress === progress) ?? ahead.find(each => each.place === place);
      at = stop ? this._stops.indexOf(stop) : -1;
      // What is told more than once leads further than he has come.
      if (at < 0 && this._stops.length >= MOST_STOPS) break;
      if (at < 0) return { differences: [`nobody has read on to "${found.state.text}"`] };
      const expected = this._stops[at];
      const changed = differences(endsByItself ? asTakenAway(found, expected) : found, expected);
      if (changed.length > 0) {
        return { differences: changed, pictures: [this._stops[at].picture, found.picture] };
      }
    }
    return undefined;
  }

  /** The stop at which a reader is who has left at a moment. */
  private _stopLike(found: Stop, { at: left }: Moment): number {
    // The automatic save stands at the last line: scenes that are open since, and the value bar before them, are stops of their
    // own. Between two rounds the next one may seem to have come.
    const near = this._stops.slice(Math.max(left - SKIPPED, 0), left + 1 + SKIPPED);
    // Rounds that are told alike differ in their number alone.
    const count = (stop: Stop) => changedState(found, stop).length + (stop.place === found.place ? 0 : 0.5);
    return this._stops.indexOf([...near].sort((one, other) => count(one) - count(other))[0]);
  }

  /** Goes on from a stop for some steps, and compares. */
  private async _readAlike(
    reader: WorkReader,
    first: Stop,
    start: number,
  ): Promise<Omit<Failure, 'moment'> | undefined> {
    let found = first;
    const end = Math.min(start + AHEAD, this._stops.length - 1);
    for (let at = start; ; at++) {
      const expected = this._stops[at];
      const texts = differences(found, expected);
      if (texts.length > 0) {
        if (at > start) texts.push(`(${at - start} taps after the load)`);
        return { differences: texts, pictures: [expected.picture, found.picture] };
      }
      if (at === end) return undefined;
      await readOn(reader, this._options[at]);
      found = await rest(reader, at + 1 === end);
    }
  }

  /** The same option at the same place, whoever reads. */
  private _decide(reader: WorkReader): number | undefined {
    const { length } = optionsOf(reader);
    return length > 0 ? new Author(this._story.seed + sumOf(placeOf(reader))).below(length) : undefined;
  }

  /** Notes what the device would have kept if the reader left now. */
  private async _leave(reader: WorkReader, at: number, name: string): Promise<void> {
    const store = reader.stage.machine.store as MemoryStore;
    // While chapters change there are no bookmarks.
    const isBookmark = this._chance.once(2) && !reader.engine.CoreMgrFun.checkParseGame();
    if (isBookmark) await reader.bookmark(0);
    const { lastAutoSave } = reader.engine.SaveLoad.instance;
    const kept = Object.fromEntries(store.keys().map(key => [key, store.get(key)!]));
    this._moments.push({
      name: `${isBookmark ? 'bookmark' : 'automatic save'} ${name}`,
      kept,
      isBookmark,
      at,
      hasBar: isBookmark ? reader.isBarInTheWay : isShownIn(lastAutoSave?.progressView?.status),
    });
  }

  private async _open(kept: Record<string, string> = {}): Promise<WorkReader> {
    const store = new MemoryStore(kept);
    this._reader = undefined;
    const { isWide, pictureDelay, losesPictures } = this._story;
    this._reader = await openWork(this._work, {
      ...screenOf(this._story),
      store,
      files: this._files,
      drawsOnDemand: true,
      pictureDelay,
      // One lost picture after another.
      patience: losesPictures ? 30_000 : undefined,
      answerDelay: url => (losesPictures && isLost(url) ? NEVER : 0),
      startData: isWide ? { isWideScreen: '1' } : {},
    });
    return this._reader;
  }
}

/** A scene ends with a tap anywhere, and so does the stay of the value bar. */
const readOn = (reader: WorkReader, option?: number) =>
  reader.isInScene || reader.isBarInTheWay ? reader.tap() : reader.next(option);

/** The same half of the pictures for all readers. */
const isLost = (url: string) => url.includes('.svg') && sumOf(url.split('/').at(-1)!) % 2 === 0;

const sumOf = (text: string) =>
  [...text].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 65521, 1);

/** Opens the page with the last choice. Answers its node; nothing when there is none to go back to. */
async function lookBack(
  { engine, stage, core }: WorkReader,
  { losesPictures }: Story,
): Promise<string | undefined> {
  const { CustomFunc, GloablData, choicePoints } = engine;
  const way = JSON.parse(core.decodeCoreData?.getWay() ?? '[]');
  const sid = choicePoints(way, GloablData.instance._allDataStore)[0]?.curSid;
  CustomFunc.instance.observe.notice('store_back_view', 1);
  await stage.wait(losesPictures ? LOSSY : SLOW);
  return sid;
}
