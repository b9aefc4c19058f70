/**
 * Reads whole works as a reader does, from their published files, through the player's own entry.
 *
 *   const reader = await openWork(snowyNight);
 *   await reader.until(() => reader.sees('Who is at the door?'));
 *   await reader.tapText('Open it');
 *   expect(reader.line()).toBe('A fox, of all things.');
 *   const later = await reader.reopen();    // the same device, the next evening
 *   later.close();
 *
 * Each time a work is opened it gets an engine of its own: nothing is left of the last one but what the device and the
 * platform have kept. `reader.engine` holds the engine's objects, `reader.stage` the host (see Stage.ts).
 */
import { basename } from 'node:path';
import type { NetworkRequest } from '../../host/Machine';
import type { Answer } from '../../host/node/FileNetwork';
import { MemoryStore } from '../../host/node/MemoryStore';
import { settings } from '../../platform/settings';
import type { ArticleView } from '../../src/engine/corePack/core/ArticleCore/ArticleView';
import type { BaseEvent } from '../../src/engine/corePack/core/cmdEvent/BaseEvent';
import type { ConditionHolder } from '../../src/engine/corePack/core/cmdEvent/operations';
import type { ExButton } from '../../src/engine/corePack/core/ExButton/ExButton';
import type { BookOptionsItem } from '../../src/engine/corePack/core/PictureBookView/BookItem/BookOptionsItem';
import type { BranchCommand } from '../../src/engine/corePack/createScript/CmdSquecence';
import type { OptionEntry } from '../../src/engine/corePack/createScript/chapterScript';
import type { LList } from '../../src/engine/root/LList';
import { SceneStatusEnum } from '../../src/systemPack/interface/CultivateInterface';
import { detailOf, folderOf, publish } from '../../works/writer/publish';
import type { Place } from '../../works/writer/values';
import type { Work } from '../../works/writer/Work';
import { type Engine, loadEngine } from './engine';
import { openStage, type Stage, type StageOptions } from './Stage';
import { ask, newPlatform } from './testPlatform';
import type { PlainView } from './views/PlainView';

export interface WorkOptions extends StageOptions {
  /** By the names under which the player asks for them, or those that the work has for its own. */
  files?: StageOptions['files'];
  /** Reads the packed files in place of the plain ones. */
  isPacked?: boolean;
  /** Reads all modes as plain lines and choices: much faster, where a test is about the story alone. */
  withoutViews?: boolean;
  /** What the reader taps in scenes, in turn: texts where he sees them, and points in fractions of the screen. */
  taps?: readonly (string | readonly [x: number, y: number])[];
  /** What the page hands over at the start beside the work. */
  startData?: Record<string, string>;
  /** The status with which a request fails, 0 when there is no connection; undefined lets it through. */
  trouble?: (url: string) => number | undefined;
  /** On the work's own page of the platform, with its shop and its accounts; else in a package, where all is free. */
  isOnWorkPage?: boolean;
  /** How long the reader waits for anything, in milliseconds; `Stage` has a usual time. */
  patience?: number;
  /** The platform gets the request, and its answer never arrives. */
  losesReply?: (url: string) => boolean;
}

/** What the player says when the story can't go on without a file. */
const ASKS_TO_RETRY = '请检查网络后重试';

const CHOICE = 105;
const JUMP_LIST = 118;
const CHAT_HINT = 1002;
const GESTURE = 702;
const ROLE_CARD = 504;
/** What the reader reads at leisure: lines, illustrations, middle lines, narrations and choices. */
const READ: ReadonlySet<number> = new Set([100, 110, 111, 112, CHOICE, CHAT_HINT]);
/** Performances and cards; some wait for a tap in their middle. */
const PLAYED: ReadonlySet<number> = new Set([203, ROLE_CARD, 666]);
/** The button of a large card. */
const CLOSES_CARD = '关闭卡片';
/** A performance that takes more of them, a frame or two apart, never ends. */
const MOST_TAPS = 3000;
/** No list of options is longer. */
const MOST_DRAGS = 5;
/** How long a reader looks at a scene after each tap, in milliseconds. */
const THOUGHT = 300;
/** What hasn't moved for so many frames has come to rest. */
const STILL = 3;
/** Where a tap leaves an article, in canvas pixels. */
export const PAGE_EXIT = { x: 10, y: 10 };

/** Opens a work where the device has left it, or at its start. Close it at the end of the test. */
export async function openWork(work: Work, options: WorkOptions = {}): Promise<WorkReader> {
  return open(work, withPlatform(work, options));
}

/** The host on which a work can be read, with a platform that has its files. The player isn't there yet. */
export function openStageFor(work: Work, options: WorkOptions = {}): Promise<Stage> {
  return openStage(stageOptions(work, withPlatform(work, options)));
}

/** A fresh device, unless the options bring one. */
function withPlatform(work: Work, options: WorkOptions): WorkOptions {
  const platform = platformFor(work);
  const answer = (request: NetworkRequest) => {
    const status = options.trouble?.(request.url);
    if (status === 0) throw new Error('no connection');
    const reply = status ?? platform(request);
    if (options.losesReply?.(request.url)) throw new Error('no connection');
    return reply;
  };
  // An app that takes every message and has nothing to say.
  const device = { message: () => undefined };
  return { store: new MemoryStore(), answer, device, ...options };
}

/** The platform's services, on which a work was just published. */
export function platformFor(work: Work): (request: NetworkRequest) => Answer | undefined {
  settings.works[work.id] = detailOf(work);
  settings.readFile = path =>
    basename(path) === 'cultivate.bin' ? JSON.stringify(work.systemPackage) : undefined;
  const platform = newPlatform();
  return request => ask(platform, request);
}

const stageOptions = (
  work: Work,
  {
    isPacked,
    withoutViews,
    startData,
    files,
    trouble,
    isOnWorkPage,
    patience,
    losesReply,
    ...rest
  }: WorkOptions,
): StageOptions => ({
  dragsByWheel: true,
  ...rest,
  files: { ...publishedFiles(work), ...files, ...ownFiles(work, files) },
});

const ownFiles = ({ materials }: Work, files: StageOptions['files'] = {}) =>
  Object.fromEntries(
    materials.flatMap(material =>
      material.files
        .filter(name => name in files)
        .map(name => [material.publishedName(name), files[name]] as const),
    ),
  );

async function open(work: Work, options: WorkOptions): Promise<WorkReader> {
  const stage = await openStage(stageOptions(work, options));
  // The player's entry puts an empty record in its place.
  const screen = windowInfo;
  const engine = await loadEngine();
  try {
    return await start(stage, engine, work, options, screen);
  } catch (error) {
    await stage.leave();
    throw error;
  }
}

async function start(
  stage: Stage,
  engine: Engine,
  work: Work,
  options: WorkOptions,
  { width, height, plat } = windowInfo,
): Promise<WorkReader> {
  const { isPacked, withoutViews, isOnWorkPage } = options;
  engine.environment.work = detailOf(work, isPacked);
  engine.packageSettings.startData = {
    token: '',
    ...options.startData,
    w_index: work.id,
    w_ver: work.version,
  };
  if (isOnWorkPage) engine.ProjectMgr.isAlone = false;
  // An app that shows the player puts its objects there.
  Object.assign(windowInfo, options.windowInfo);
  startRun(width, height, plat);
  await Promise.resolve();
  // The number of the work would stand among the texts of every scene.
  engine.PublicWatch.instance.observe.removeAllWatch('showWorkNum');
  // What no mode of the player shows yet is read without a view.
  for (let mode = 1; mode <= 6; mode++) {
    if (withoutViews || !engine.coreRegistry.has(mode)) engine.coreRegistry.set(mode, engine.PatientCore);
  }
  const reader = new WorkReader(stage, engine, work, options);
  await reader.untilWaiting();
  return reader;
}

/** What the platform has of a work, by address. */
export function publishedFiles(work: Work): Record<string, Answer> {
  const folder = `resource/${folderOf(work)}`;
  return Object.fromEntries(Object.entries(publish(work)).map(([name, content]) => [folder + name, content]));
}

/** Somebody who reads a work. Every step runs until the story waits for the reader again. */
export class WorkReader {
  constructor(
    readonly stage: Stage,
    readonly engine: Engine,
    private readonly _work: Work,
    private readonly _options: WorkOptions,
  ) {}

  private _taps = 0;

  // What the reader sees

  /** The line that waits to be read on; empty at a choice. */
  line(): string {
    // After a save was loaded a line comes from the script, and views fill in the values themselves.
    return this.engine.replaceVTX(this._shown?.text ?? '');
  }

  /** The titles of a choice, or a number for each gesture that the story waits for. */
  options(): string[] {
    const waiting = this._shown as (BaseEvent & { data: OptionEntry[] }) | null;
    if (waiting?.code !== CHOICE && waiting?.code !== GESTURE) return [];
    return waiting.data.map(({ title }, at) => title ?? String(at));
  }

  /** Whether the story goes on with a gesture of the reader. */
  get isAwaitingGesture(): boolean {
    return this._shown?.code === GESTURE;
  }

  /** The places of the options whose conditions hold. */
  openOptions(): number[] {
    const { data = [] } = (this._shown ?? {}) as { data?: ConditionHolder[] };
    const isOpen = (option: ConditionHolder) => {
      const test = new this.engine.VarCompare(option, this.core);
      test.init();
      test.update();
      return test.result === 'true';
    };
    return data.flatMap((option, at) => (isOpen(option) ? [at] : []));
  }

  sees(text: string): boolean {
    return this.line().includes(text) || this.options().includes(text) || this.stage.sees(text);
  }

  /** Whether the story waits for the reader, or has nothing more to tell. */
  get isWaiting(): boolean {
    if (this._options.trouble && this.stage.sees(ASKS_TO_RETRY)) return true;
    return (
      (this._shown !== null || this.isOnPage || this.isInScene || this.hasEnded) &&
      !this.engine.CoreMgrFun.checkParseGame()
    );
  }

  /** Whether a performance or a card is on, which may wait for a tap. */
  get isPlaying(): boolean {
    return !this._view && PLAYED.has(this.core?.current_cmd?.code ?? 0);
  }

  /** Whether an article is there as a whole, to be left by its header. */
  get isOnPage(): boolean {
    return this._article?.isRead ?? false;
  }

  /** Whether a scene of the work is open that has come to what its reader does in it. */
  get isInScene(): boolean {
    const scene = this.engine.SysMainManager.instance.updateModel.at(-1);
    return scene?.status === SceneStatusEnum.UPDATE && !scene.isRebuilding;
  }

  /** Whether an ending, or a chapter that leads nowhere, has been read to its last line. */
  get hasEnded(): boolean {
    return this.core?._finish === true;
  }

  /** What the story knows under a name of the work. */
  value({ path }: Place): unknown {
    return this.engine.DataStore.instance.getVal(path);
  }

  /** What tells beside the menu button that pictures are slow, or that the connection was lost. */
  get networkSign() {
    const { CoreMgr, ErrorNetworkView } = this.engine;
    const children = CoreMgr.instance.customUIView!.childList;
    return children.find(child => child instanceof ErrorNetworkView)!;
  }

  get core() {
    return this.engine.CoreMgr.instance.core!;
  }

  // What the reader does

  /** Reads on, taking these options in their turn, to the next choice or to the end. Answers the lines. */
  async read(...choices: (number | string)[]): Promise<string[]> {
    const lines: string[] = [];
    while (!this.hasEnded) {
      if (this.options().length === 0) {
        lines.push(this.line());
        await this.tap();
      } else if (choices.length > 0) await this.choose(choices.shift()!);
      else break;
    }
    return lines;
  }

  /** Reads on from a line, or leaves an article that has been read. */
  async tap(): Promise<void> {
    if (this._view) this._view.tap();
    else if (this.isOnPage) await this.stage.tap(PAGE_EXIT.x, PAGE_EXIT.y);
    else await this._tapScene();
    await this._goOn();
  }

  /** Reads on from a line, takes an option, or does the next thing in a scene. */
  next(option?: number | string): Promise<void> {
    if (this.isInScene) return this._play();
    return option === undefined ? this.tap() : this.choose(option);
  }

  async choose(option: number | string): Promise<void> {
    const at = typeof option === 'number' ? option : this.options().indexOf(option);
    const title = this.options()[at];
    if (!title) throw new Error(`no option "${option}" among ${JSON.stringify(this.options())}`);
    const choice = this._shown as BranchCommand;
    const path = this._path;
    if (!this._view && choice.code === CHOICE) {
      await this._untilStill(title);
      await this.scrollTo(title);
      // On the page of a picture book earlier choices stand above.
      await this.stage.tapText(title, true);
      // A loop may ask the same again at once.
      await this.until(() => this._shown !== choice || this._path !== path);
    } else this.makeGesture(at);
    if (this._view) this._view.waiting = null;
    await this._goOn();
  }

  /** Makes a choice anew that stands further up on the page of a picture book. */
  async chooseAnew({ optionView }: BookOptionsItem, option: number): Promise<void> {
    const { _list } = optionView as unknown as { _list: LList };
    optionView.clickItem(_list.items![option] as ExButton);
    await this.stage.frames();
    await this._goOn();
  }

  /** Scrolls the options with a finger until this one is in view, where there are more than fit. */
  async scrollTo(title: string): Promise<void> {
    const { stage, _optionList: list } = this;
    if (!list) return;
    const { width, height } = windowInfo;
    const at = (part: number): [x: number, y: number] => [
      width / 2,
      list.getScreenY() * height + list.containerHeight * part,
    ];
    const isBelow = () => (stage.find(title, true)?.y ?? height) > at(1)[1];
    for (let drags = 0; drags < MOST_DRAGS && isBelow(); drags++) {
      await stage.press(...at(0.9));
      for (const part of [0.7, 0.5, 0.3, 0.1]) await stage.move(...at(part));
      // A finger that rests before it lifts leaves the list where it is.
      await stage.wait(THOUGHT);
      await stage.release(...at(0.1));
    }
  }

  /** Makes a gesture that the story waits for, and doesn't wait for what follows. */
  makeGesture(at: number): void {
    const choice = this._shown as BranchCommand;
    choice.selectIndex = at;
    choice.finish = true;
  }

  async tapText(text: string): Promise<void> {
    if (this.stage.sees(text)) await this.stage.tapText(text);
    else if (this.options().includes(text)) await this.choose(text);
    else if (this.line().includes(text)) await this.tap();
    else throw new Error(`no text "${text}" to tap; the story shows "${this.line()}${this.options()}"`);
  }

  /** Runs frames until something holds. */
  async until(condition: () => unknown, patience = this._options.patience): Promise<void> {
    await this.stage.until(condition, patience);
  }

  // Saves

  /** Puts a bookmark into a slot, also behind those that the reader's own pages have. */
  async bookmark(slot: number): Promise<void> {
    const { SaveLoad, recordWithScenes } = this.engine;
    const { allData, _intervalData: intervalSave } = SaveLoad.instance;
    const UserSave = [...allData];
    UserSave[slot] = recordWithScenes(this.core);
    await SaveLoad.instance.saveDataToServer({ UserSave, intervalSave });
  }

  /** Goes on from a bookmark. */
  async openBookmark(slot: number): Promise<void> {
    let isOpen = false;
    const opened = this.engine.SaveLoad.instance.restore(slot).finally(() => {
      isOpen = true;
    });
    await this.until(() => isOpen);
    await this.untilWaiting();
    await opened;
  }

  picture(name: string): string {
    return this.stage.picture(name);
  }

  // Another evening

  close(): void {
    this.stage.close();
  }

  /** The same for a reader who may have failed; see `Stage`. */
  leave(): Promise<void> {
    return this.stage.leave();
  }

  /** Ends the player and starts it again on the same device; work and circumstances may have changed meanwhile. */
  async reopen(work = this._work, changes: WorkOptions = {}): Promise<WorkReader> {
    this.close();
    return open(work, { ...this._options, ...changes });
  }

  /** Leaves for another work in the same page; the options must have brought its files along. */
  goOnWith(work: Work): Promise<WorkReader> {
    this.engine.CoreMgr.instance.destroy();
    return start(this.stage, this.engine, work, this._options);
  }

  private async _play(): Promise<void> {
    const { taps = [] } = this._options;
    const next = taps[this._taps++ % taps.length];
    // A text that isn't there may come yet.
    if (typeof next !== 'string')
      await this.stage.tap(next[0] * windowInfo.width, next[1] * windowInfo.height);
    else if (this.stage.sees(next)) await this.stage.tapText(next);
    await this.stage.wait(THOUGHT);
    await this._goOn();
  }

  /** Pages scroll to their options, and take no taps meanwhile. */
  private async _untilStill(title: string): Promise<void> {
    let [height, frames] = [Number.NaN, 0];
    await this.until(() => {
      // One far down a list isn't there before that is scrolled.
      const shown = this.stage.find(title, true) ?? this.stage.find(this.options()[0], true);
      const y = shown?.y ?? Number.NaN;
      frames = y === height ? frames + 1 : 0;
      height = y;
      return frames === STILL;
    });
  }

  /** Whether the next tap is for the value bar, which it takes away. */
  get isBarInTheWay(): boolean {
    const { isInit, visible, isHeld } = this.engine.DataProgressMgr.instance;
    return isInit && visible && !isHeld;
  }

  get isShowingCard(): boolean {
    return this.core.current_cmd?.code === ROLE_CARD;
  }

  get hasLargeCard(): boolean {
    return this.stage.sees(CLOSES_CARD);
  }

  /** Taps what plays before the story goes on. A card goes by itself where the tap would be for the value bar. */
  async passBy(): Promise<void> {
    if (this.hasLargeCard) await this.stage.tapText(CLOSES_CARD);
    else if (this.isShowingCard && this.isBarInTheWay) await this.stage.frames();
    else await this._tapScene();
  }

  /** Near the edge: in the middle of a picture book there may be options of earlier choices. */
  private _tapScene(): Promise<void> {
    return this.stage.tap(windowInfo.width / 100, windowInfo.height / 2);
  }

  private async _goOn(): Promise<void> {
    await this.stage.frames();
    await this.untilWaiting();
  }

  /** Lets the story come to what is to be read next, and taps through the performances on the way. */
  async untilWaiting(): Promise<void> {
    for (let taps = 0; !this.isWaiting && taps < MOST_TAPS; taps++) {
      await this.until(() => this.isWaiting || this.isPlaying);
      if (this.isPlaying) await this.passBy();
    }
    if (!this.isWaiting) throw new Error(`a performance doesn't end at node ${this.core.currentSid}`);
  }

  private get _view(): PlainView | null {
    const view = this.core?.cmdMgr?.viewMgr as PlainView | undefined;
    return view && 'waiting' in view ? view : null;
  }

  private get _path(): string | undefined {
    return this.core?.decodeCoreData?.getWay();
  }

  private get _article(): ArticleView | null {
    const view = this.core?.cmdMgr?.viewMgr as ArticleView | undefined;
    return view?.isRead === undefined ? null : view;
  }

  private get _shown(): (BaseEvent & { text?: string }) | null {
    const current = this.core?.current_cmd;
    if (current?.code === GESTURE && !current.finish) return current;
    // A save may stand on an empty line, which is over at once.
    if (this._view) return this._view.waiting?.finish ? null : this._view.waiting;
    // A choice between chapters isn't a command of the node itself.
    const isOffered = current?.code === JUMP_LIST || this._article?.end.isLeaving;
    const read = isOffered ? this._offered : current;
    const isShown = read && READ.has(read.code) && read.showComplete && !read.finish;
    return isShown ? read : null;
  }

  /** None on the page of a picture book, which scrolls as a whole. */
  private get _optionList(): LList | undefined {
    const view = this.core.cmdMgr.viewMgr as { diffButtonMgr?: { _list?: LList } };
    const list = view.diffButtonMgr?._list;
    return list?.isDrag ? list : undefined;
  }

  private get _offered(): BaseEvent | null {
    const view = this.core.cmdMgr.viewMgr as { diffButtonMgr?: { eventData?: BaseEvent } };
    return view.diffButtonMgr?.eventData ?? null;
  }
}
