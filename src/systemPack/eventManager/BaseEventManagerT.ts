import type { EventArguments, ScriptRecord, VariableNames } from '../../engine/corePack/file/systemDocument';
import { CErrorType, type ScriptOwner } from '../interface/CultivateInterface';
import { SceneData } from '../SceneData';
import { DataModule } from '../systemData/DataModule';
import { ValueNotice } from '../systemData/ValueNotice';
import { CultivatePool } from '../tool/CultivatePool';
import { AuthorLog } from '../tool/error/AuthorLog';
import { SystemError } from '../tool/error/SystemError';
import { SystemErrorWatch } from '../tool/error/SystemErrorWatch';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { sysDictionary } from '../tool/utils/sysDictionary';
import { type BaseEventScene, EventRuningStatus } from './BaseEventScene';
import { EventCode } from './EventCode';
import type { AnyEvent } from './EventFactory';
import { canEnd } from './loopEnds';
import { NextTask } from './NextTask';
import { type RunSave, ScriptPlace } from './ScriptPlace';
import { blockOf, type IndentEntry, isDecision, ScriptRun } from './ScriptRun';

/** What a running script is doing when it's saved. */
export interface InterpreterSave extends RunSave {
  saveId: number;
  /** An event waits, and waits on after a load. */
  localStatus: boolean;
  /** Absent for the life that goes with the owner's phase. */
  life?: string;
  /** Lists that others have interrupted, the oldest first. */
  interrupted?: RunSave[];
  /** Lists that were asked for: those that interrupt as soon as they can, and those that wait for their turn. */
  held?: RunSave[];
  queue?: RunSave[];
}

const PUBLIC_CALLS: number[] = [EventCode.CALL_BACK_INTERFACE, EventCode.CALL_SHOPWIN_EVENT_LIST];

/** The life in which update scripts run a last time. */
const LAST_UPDATE = 'update_once';

/** Frames in a row that a script may fill while the reader waits for its end. */
const ENDLESS = 600;
/** Blocks and calls within each other. */
const DEEPEST = 1000;

/**
 * Runs the scripts of a scene or a showcase, one list at a time. Blocks, functions and event lists take the place of
 * the list that they stand in, until they end. A list that somebody else asks for interrupts the one that runs.
 */
export class BaseEventManagerT {
  /** The next interpreter's. Each page counts from elsewhere, so that it gives out none that its saves have. */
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
  private _run = new ScriptRun(this);
  private _interrupted: ScriptRun[] = [];
  private _publicFuncStack: ScriptRun[] = [];
  /** Further calls queue up. It ends with the call's first block: lists that go round for ever can still be called. */
  private _isRunPublicFun = false;
  /** They interrupt as soon as the lock is off. */
  private _heldCalls: ScriptRun[] = [];
  private _isStepping = false;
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
    for (const run of this._allRuns) run.releaseCaller();
    this._publicFuncStack = [];
    this._heldCalls = [];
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

  get currentScripts(): ScriptRecord[] | undefined {
    return this.eventScence?.currentScripts;
  }

  get currentIndex(): number | undefined {
    return this.eventScence?.currentIndex;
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
    if (this._isDeciding) {
      this.eventScence!.currentEvent!.reset();
      this.unlock();
    }
    if (this.indentStack.length > 0) {
      this.eventScence!.returnFun();
      this._interrupted.push(this._run);
      this._run = new ScriptRun(this);
    }
    this._life = life;
    this.finish = false;
    this._run.framesFilled = 0;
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
    this._run.framesFilled = 0;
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
  private get _isWaitedFor(): boolean {
    return this._life === 'awake' || this.type === 'click' || this.type === 'public';
  }

  /** The script goes on behind a loop that nothing can end, or ends with its functions that call each other. */
  private _endLoop(): void {
    const run = this._run;
    const { loop } = run;
    run.framesFilled = 0;
    if (loop && canEnd(loop, this)) return;
    AuthorLog.within(this, () => AuthorLog.tell('the loop never ends'));
    // Between two rounds the script isn't in it.
    if (loop && !this.indentStack.includes(loop)) run.goOnBehind(loop);
    else this.breakFun();
  }

  /** A step of the present list, and what follows its end; false when the frame is over for this script. */
  private _step(): boolean {
    while (this._heldCalls.length > 0) this._interrupt(this._heldCalls.shift()!);
    const { eventScence } = this;
    if (!eventScence || eventScence.isRunPublicFunc) return false;
    const { counter } = SystemViewStatic;
    if (counter.isLock()) {
      counter.unLock();
      this._run.framesFilled++;
      if (this._run.framesFilled > ENDLESS && this._isWaitedFor) this._endLoop();
      return false;
    }
    counter.add();
    eventScence.onUpdate();
    switch (this.eventScence?.status) {
      case EventRuningStatus.UPDATE:
        return false;
      case EventRuningStatus.FINISH:
        return this._listEnded();
      default:
        return true;
    }
  }

  private _listEnded(): boolean {
    const run = this._run;
    this._isRunPublicFun = false;
    const nextCall = this._publicFuncStack.shift();
    if (nextCall) {
      if (!run.isGoingOn) run.releaseCaller();
      this._call(nextCall);
    } else if (run.isGoingOn) this._run.popStack();
    else if (this._interrupted.length > 0) {
      run.releaseCaller();
      this._run = this._interrupted.pop()!;
    } else return this.onFinish();
    return true;
  }

  private onFinish(): boolean {
    const run = this._run;
    run.releaseCaller();
    if (this.loop) {
      run.eventScence!.reLoop(this.loopScripts);
      return false;
    }
    this.finish = true;
    run.eventScence = null;
    this._finishCallBack?.(this._life);
    return true;
  }

  // Blocks

  /** Notes what an event is about to enter; false when there is no such function or list. */
  openBlock(record: ScriptRecord): boolean {
    const { code, argv } = record.cmd_event;
    if (PUBLIC_CALLS.includes(code)) this.eventScence!.isRunPublicFunc = true;
    const type = blockOf(record);
    let name = '';
    if (type === 'call_function') {
      const entry = SceneData.getFunctionById(argv.functionIndex!, this.gameMgr!.isSys);
      if (!entry) return reportMissing('函数', argv.functionIndex);
      name = entry.alias ?? '';
      const dataManager = CultivatePool.instance.get(DataModule, this.gameMgr!);
      this._run.dataManagerStack.push({ name, dataManager });
    } else if (type === 'call_event_list' && this._isScene) {
      const entry = this.gameMgr!.getEventsById(argv.id!);
      if (!entry) return reportMissing('事件', argv.id);
      name = entry.eventsName ?? '';
    }
    if (type) this._run.enter(type, name);
    if (this.indentStack.length > DEEPEST) throw new Error('functions or lists call each other without end');
    return true;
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
    const loop = this._run.leave('while');
    if (loop) this._run.goOnBehind(loop);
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
    const newest = this._run;
    for (const run of [newest, ...this._interrupted.toReversed()]) {
      this._run = run;
      while (run.indentStack.length > 0) run.indentStack.pop()!.nextTask?.run();
    }
    this._run = newest;
  }

  /** A showcase's own scripts may call lists that it hasn't. */
  private get _isScene(): boolean {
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
    this._call(new ScriptRun(this, name, link).replaceList(events));
  }

  /** Runs a list for nobody; it is never queued. */
  callRedrawFunc(events: ScriptRecord[]): void {
    if (events.length > 0) this._interrupt(new ScriptRun(this).replaceList(events));
  }

  /** The list goes on: what it called has nothing to run. */
  setCurrentStackRunPublicState(): void {
    if (this.eventScence) this.eventScence.isRunPublicFunc = false;
  }

  private _call(run: ScriptRun): void {
    if (this._isDeciding || (this._isRunPublicFun && !this._hasCalled(run))) this._publicFuncStack.push(run);
    else if (run.eventScence!.currentScripts.length === 0) run.releaseCaller();
    else {
      this._isRunPublicFun = true;
      this._interrupt(run);
    }
  }

  private _interrupt(run: ScriptRun): void {
    if (this.lockStauts) {
      this._heldCalls.push(run);
      return;
    }
    if (this._run.isGoingOn) this._interrupted.push(this._run);
    this.finish = false;
    this._run = run;
  }

  /** Whether a call comes from a list that this interpreter itself waits for: in the queue both would wait for ever. */
  private _hasCalled({ caller }: ScriptRun): boolean {
    for (let each = caller; each; each = each.run.caller) if (each.manager === this) return true;
    return false;
  }

  /** Whether a condition or an advert is still open. */
  private get _isDeciding(): boolean {
    const list = this.eventScence;
    const record = this.lockStauts && list?.isWaiting && list.getCurScript();
    return !!record && isDecision(blockOf(record));
  }

  // Saving

  /** The lists that have begun, the newest first. */
  get runs(): ScriptRun[] {
    return [this._run, ...this._interrupted.toReversed()];
  }

  private get _allRuns(): ScriptRun[] {
    return [...this.runs, ...this._heldCalls, ...this._publicFuncStack];
  }

  /** Nothing when there is nothing to go on with: the owner's life begins its list anew. */
  save(): InterpreterSave | undefined {
    const { eventScence, _life: life } = this;
    const isLast = life === LAST_UPDATE;
    if (!isLast && (!eventScence || this._isBeginning)) return undefined;
    const record: InterpreterSave = {
      saveId: this.$saveId,
      localStatus: this.lockStauts,
      ...(eventScence && this._place.write(this._run)),
    };
    if (isLast) record.life = life;
    const others = { interrupted: this._interrupted, held: this._heldCalls, queue: this._publicFuncStack };
    for (const [name, runs] of Object.entries(others)) {
      if (runs.length > 0) Object.assign(record, { [name]: runs.map(run => this._place.write(run)) });
    }
    return record;
  }

  /** Goes on where the script stood; `scripts` are those that the owner runs by itself in this life. */
  restore(record: InterpreterSave, life: string, scripts: ScriptRecord[] = []): void {
    const read = (saves: RunSave[] = []) => saves.flatMap(save => this._place.read(save, scripts) ?? []);
    const run = this._place.read(record, scripts);
    const [interrupted, held, queue] = [record.interrupted, record.held, record.queue].map(read);
    if (record.saveId) this.$saveId = record.saveId;
    this._life = record.life ?? life;
    this.finish = false;
    this.lockStauts = false;
    this.setLoopScripts(this._life === 'update' ? scripts : []);
    this._heldCalls = held;
    this._publicFuncStack = queue;
    this._run = run ?? interrupted.pop() ?? new ScriptRun(this);
    this._interrupted = interrupted;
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
    for (const run of this._allRuns) run.linkToCaller(id => BaseEventManagerT.dic.getValue(id));
  }

  private get _isLife(): boolean {
    return this.type === 'main' || this.type === 'shopwin';
  }

  /** Whether the list of the owner's life is about to begin. */
  private get _isBeginning(): boolean {
    const isFirst = this.eventScence!.currentIndex < 0 && this.indentStack.length === 0;
    return this._isLife && isFirst && this._interrupted.length === 0;
  }
}

export function reportMissing(type: string, id: unknown): false {
  AuthorLog.tell(`未找到${type}`, id);
  const missing = { type, id: id as string | number };
  SystemErrorWatch.instance.throwError(new SystemError(CErrorType.FUNC_ERROR, missing));
  return false;
}
