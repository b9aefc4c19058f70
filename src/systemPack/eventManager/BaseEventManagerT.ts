import type { EventArguments, ScriptRecord, VariableNames } from '../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../interface/CultivateInterface';
import type { DataModule } from '../systemData/DataModule';
import { ValueNotice } from '../systemData/ValueNotice';
import { AuthorLog } from '../tool/error/AuthorLog';
import { sysDictionary } from '../tool/utils/sysDictionary';
import { type BaseEventScene, EventRuningStatus } from './BaseEventScene';
import { Counter } from './Counter';
import type { AnyEvent } from './EventFactory';
import { NextTask } from './NextTask';
import { type RunSave, ScriptPlace } from './ScriptPlace';
import { type IndentEntry, ScriptRun } from './ScriptRun';
import { ScriptTurns, type WaitingSave } from './ScriptTurns';

/** What a running script is doing when it's saved. */
export interface InterpreterSave extends RunSave, WaitingSave {
  saveId: number;
  /** An event waits, and waits on after a load. */
  localStatus: boolean;
  /** Absent for the life that goes with the owner's phase. */
  life?: string;
}

/** The life in which update scripts run a last time. */
const LAST_UPDATE = 'update_once';

/**
 * Runs the scripts of a scene or a showcase, one list at a time. Blocks, functions and event lists take the place of
 * the list that they stand in, until they end. A list that somebody else asks for interrupts the one that runs.
 */
export class BaseEventManagerT {
  /** The next interpreter's. Each page counts from elsewhere, and on from what comes back: it gives out none that saves have. */
  static saveId = Math.floor(Math.random() * 2 ** 31);
  static readonly dic = new sysDictionary<BaseEventManagerT>();

  /** Nothing is left to run. */
  finish = false;
  loop = false;
  loopScripts: ScriptRecord[] = [];
  /** "main" or "click" for scenes, "shopwin" or "public" for showcases. */
  type = 'main';
  /** An event waits for its answer. */
  lockStauts = false;
  gameMgr: ScriptOwner | null = null;
  protected _life = '';
  private _id = 0;
  private _finishCallBack: ((life: string) => void) | null = null;
  private _isStepping = false;
  private readonly _turns = new ScriptTurns(this);
  private readonly _place = new ScriptPlace(this);

  constructor() {
    this.$saveId = BaseEventManagerT.saveId++;
  }

  /** Saves tell interpreters apart by it. */
  get $saveId(): number {
    return this._id;
  }

  set $saveId(id: number) {
    const { dic } = BaseEventManagerT;
    if (dic.getValue(this._id) === this) dic.remove(this._id);
    this._id = id;
    if (id >= BaseEventManagerT.saveId) BaseEventManagerT.saveId = id + 1;
    dic.insert(id, this);
  }

  init(owner: ScriptOwner): void {
    this.gameMgr = owner;
  }

  /** Hears of the end of each run that doesn't begin again. */
  onFinishCallBack(callback: (life: string) => void): void {
    this._finishCallBack = callback;
  }

  dispose(): void {
    const { dic } = BaseEventManagerT;
    if (dic.getValue(this._id) === this) dic.remove(this._id);
    this._turns.dispose();
    this.gameMgr = null;
  }

  /** All other interpreters. */
  get others(): BaseEventManagerT[] {
    return BaseEventManagerT.dic.values.filter(manager => manager !== this);
  }

  get hasLiveOwner(): boolean {
    return !!this.gameMgr && !this.gameMgr.isDispose;
  }

  /** Whether a step would do nothing. */
  get isIdle(): boolean {
    return this.finish || !this.eventScence;
  }

  /** The list that runs, with its blocks and calls. */
  private get _run(): ScriptRun {
    return this._turns.present;
  }

  /** The name of the event list that runs. */
  get eventName(): string {
    return this._run.eventName;
  }

  set eventName(name: string) {
    this._run.eventName = name;
  }

  /** Where the script stands, for its author: events within blocks are counted like "2.1". */
  get place(): string {
    const { indentStack, openBlock, eventName, eventScence } = this._run;
    const blocks = openBlock ? indentStack.slice(0, -1) : indentStack;
    const own = Math.max(eventScence?.currentIndex ?? 0, 0);
    const positions = [...blocks, { index: own }].map(({ index }) => index + 1);
    return `${this.gameMgr?.title}, ${eventName || this._life}, event ${positions.join('.')}`;
  }

  get eventScence(): BaseEventScene | null {
    return this._run.eventScence;
  }

  get indentStack(): IndentEntry[] {
    return this._run.indentStack;
  }

  get lastIndentStack(): IndentEntry | undefined {
    return this.indentStack.at(-1);
  }

  /** The variables of the function that is running, or the owner's. */
  get dataManager(): DataModule {
    return this._run.dataManagerStack.at(-1)?.dataManager ?? this.gameMgr!._dataManager;
  }

  /** Those of whoever called the function that is running. */
  get parentDataManager(): DataModule {
    return this._run.dataManagerStack.at(-2)?.dataManager ?? this.gameMgr!._dataManager;
  }

  // Running

  /** Runs a list at once. The blocks that the one before it was in go on afterwards. */
  onInitData(scripts: ScriptRecord[] = [], index = 0, life = ''): void {
    if (this._run.isDeciding) {
      this.eventScence!.currentEvent!.reset();
      this.unlock();
    }
    this._turns.makeRoom();
    this._life = life;
    this.finish = false;
    this._run.restFrames();
    this.setLoopScripts(life === 'update' ? scripts : []);
    this.resetInitData(scripts, index);
    this.onUpdate();
  }

  /** The list begins again whenever it ends, with the next frame. */
  setLoopScripts(scripts: ScriptRecord[]): void {
    this.loop = scripts.length > 0;
    this.loopScripts = scripts;
  }

  /** Runs what can be run in this frame. */
  onUpdate(): void {
    // Who starts a list from inside a step has it run by that step.
    if (this._isStepping) return;
    this._isStepping = true;
    ValueNotice.instance.scriptRuns();
    try {
      while (!this.finish && !this.lockStauts && this.hasLiveOwner && this._step());
    } finally {
      this._isStepping = false;
      ValueNotice.instance.scriptPauses();
    }
  }

  lock(): void {
    this.lockStauts = true;
    this._run.restFrames();
    if (this.eventScence) this.eventScence.status = EventRuningStatus.UPDATE;
  }

  unlock(): void {
    this.lockStauts = false;
    if (this.eventScence) this.eventScence.status = EventRuningStatus.RUNING;
  }

  /** Puts another list in the place of the present one. */
  resetInitData(scripts: ScriptRecord[], index = 0): void {
    this._run.replaceList(scripts, index);
  }

  /** An event failed: the script goes on behind it, without the block that it had opened. */
  eventFailed(event: AnyEvent, error: unknown): void {
    AuthorLog.within(this, () => AuthorLog.tell(`event ${event.$code} failed:`, error));
    const list = this.eventScence;
    if (list?.currentEvent === event) {
      const block = this._run.openBlock;
      if (block) this.indentStack.pop();
      if (block?.type === 'call_function') this._run.endFunction([]);
      list.isRunPublicFunc = false;
      this.unlock();
    }
    event.exeFinish();
  }

  /** Whether the reader can do nothing until the script has ended: there is no layout yet, or a tap is at work. */
  get isWaitedFor(): boolean {
    return this._life === 'awake' || this.type === 'click' || this.type === 'public';
  }

  /** Whether nothing follows the present event. */
  get isAtItsEnd(): boolean {
    return !this.loop && this._run.isAtItsEnd;
  }

  /** A step of the present list, and what follows its end; false when the frame is over for this script. */
  private _step(): boolean {
    this._turns.beginHeld();
    const { eventScence } = this;
    if (!eventScence || eventScence.isRunPublicFunc) return false;
    const counter = Counter.instance;
    if (counter.isLock()) {
      counter.unLock();
      this._run.fillFrame();
      return false;
    }
    counter.add();
    eventScence.onUpdate();
    switch (this.eventScence?.status) {
      case EventRuningStatus.UPDATE:
        return false;
      case EventRuningStatus.FINISH:
        return this._turns.goOn() || this.onFinish();
      default:
        return true;
    }
  }

  private onFinish(): boolean {
    if (this.loop) {
      this.eventScence!.reLoop(this.loopScripts);
      return false;
    }
    this.finish = true;
    this._run.eventScence = null;
    this._finishCallBack?.(this._life);
    return true;
  }

  // Blocks

  /** An event is about to begin; false when it names a function or a list that there isn't. */
  openBlock(record: ScriptRecord): boolean {
    return this._run.open(record);
  }

  whileFun(): void {
    this.resetInitData(this._argv.scripts ?? []);
  }

  compareIf(result: unknown): void {
    if (result) this.lastIndentStack!.compareTrue = 1;
    this._runBranch(result);
  }

  watchAd(result: unknown): void {
    this.lastIndentStack!.compareTrue = result ? 1 : 0;
    this._runBranch(result);
  }

  callFunction(
    events: ScriptRecord[] | undefined,
    inData: unknown[],
    bineInKey: string[],
    bineOutKey: string[],
    paraData: VariableNames | undefined,
    outParamCallBack: (values: unknown[]) => void,
  ): void {
    const { _run: run } = this;
    this.dataManager.registRootData(inData, bineInKey, paraData);
    this.lastIndentStack!.nextTask = new NextTask(run.endFunction, run, bineOutKey, outParamCallBack);
    this.resetInitData(events ?? []);
  }

  /** Stores what a function hands back in the variables of its caller. */
  outCallFunParam(varResult: string[], values: unknown[]): void {
    const { dataManager } = this;
    varResult.forEach((key, at) => {
      try {
        dataManager.setValue(key, values[at]);
      } catch (error) {
        AuthorLog.tell(`a function's value can't be stored as "${key}":`, error);
      }
    });
  }

  callEventList(events: ScriptRecord[]): void {
    this.resetInitData(events);
  }

  breakFun(): void {
    this._run.leaveLoop();
  }

  continueEvent(): void {
    const loop = this._run.leave('while');
    if (loop) this._run.repeat(loop);
  }

  returnEventList(): void {
    const call = this._run.leave('call_function', 'call_event_list');
    if (call) this._run.goOnBehind(call);
    // The script ends with the next frame.
    else this.eventScence!.status = EventRuningStatus.UPDATE;
  }

  /** Ends all blocks and calls, so that functions hand back their values. */
  clearStack(): void {
    this._turns.endBlocks();
  }

  /** A showcase's own scripts may call lists that it hasn't. */
  get isScene(): boolean {
    return this.type === 'main' || this.type === 'click';
  }

  private get _argv(): EventArguments {
    return this.eventScence!.getCurScript()!.cmd_event.argv;
  }

  private _runBranch(isFirst: unknown): void {
    const events = this._argv.data![isFirst ? 0 : 1]?.sequence_list;
    if (events?.length) this.resetInitData(events);
    else this._run.popStack();
  }

  // Calls from other scripts

  /** Runs a list for another interpreter, whose own list waits for its end. */
  callPublickFunc(caller: BaseEventManagerT, events: ScriptRecord[], name = ''): void {
    const { _run: run, eventScence } = caller;
    const link = eventScence ? { manager: caller, run, eventScence } : undefined;
    this._turns.call(new ScriptRun(this, name, link).replaceList(events));
  }

  /** Runs a list for nobody; it is never queued. */
  callRedrawFunc(events: ScriptRecord[] = []): void {
    if (events.length > 0) this._turns.interrupt(new ScriptRun(this).replaceList(events));
  }

  /** The list goes on: what it called has nothing to run. */
  setCurrentStackRunPublicState(): void {
    if (this.eventScence) this.eventScence.isRunPublicFunc = false;
  }

  // Saving

  /** The lists that have begun, the newest first. */
  get runs(): ScriptRun[] {
    return this._turns.begun;
  }

  /** Nothing when there is nothing to go on with: the owner's life begins its list anew. */
  save(): InterpreterSave | undefined {
    const { eventScence, _life: life } = this;
    const isLast = life === LAST_UPDATE;
    if (!isLast && (!eventScence || this._isBeginning)) return undefined;
    const write = (run: ScriptRun) => this._place.write(run);
    return {
      saveId: this.$saveId,
      localStatus: this.lockStauts,
      ...(eventScence && write(this._run)),
      ...(isLast && { life }),
      ...this._turns.save(write),
    };
  }

  /** Goes on where the script stood; `scripts` are those that the owner runs by itself in this life. */
  restore(record: InterpreterSave, life: string, scripts: ScriptRecord[] = []): void {
    const read = (save: RunSave) => this._place.read(save, scripts);
    const run = read(record);
    this._turns.restore(run, record, read);
    if (record.saveId) this.$saveId = record.saveId;
    this._life = record.life ?? life;
    this.finish = false;
    this.lockStauts = false;
    this.setLoopScripts(this._life === 'update' ? scripts : []);
    if (run) this._place.wait(run, record.localStatus);
    else if (this._run.eventScence) return;
    // Other scripts now: what ran once counts as over, what runs every frame begins anew.
    else if (this._isLife) this.resetInitData(scripts, this.loop ? 0 : scripts.length);
    else this.finish = true;
  }

  /** Once all interpreters are back, lists wait again for those that they had called. */
  static restoreAllEventManagerParentMgr(): void {
    const managers = BaseEventManagerT.dic.values;
    for (const manager of managers) manager.restoreParentMgr();
    for (const { runs } of managers) {
      for (const { savedPlace } of runs) if (savedPlace) savedPlace.stackInfo.isRunPublicFunc = false;
    }
  }

  restoreParentMgr(): void {
    for (const run of this._turns.all) run.linkToCaller(id => BaseEventManagerT.dic.getValue(id));
  }

  private get _isLife(): boolean {
    return this.type === 'main' || this.type === 'shopwin';
  }

  /** Whether the list of the owner's life is about to begin. */
  private get _isBeginning(): boolean {
    const isFirst = this.eventScence!.currentIndex < 0 && this.indentStack.length === 0;
    return this._isLife && isFirst && this._turns.isAlone;
  }
}
