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
import { type AnyEvent, EventFactory } from './EventFactory';
import { eventsOf } from './EventLib';
import { WaitEvent } from './event/WaitEvent';
import { NextTask } from './NextTask';
import { blockOf, type Caller, type IndentEntry, isDecision, release, ScriptRun } from './ScriptRun';
import { enterBlocks, type IndentSave, type InterpreterSave, saveBlock } from './scriptSaves';

export type { InterpreterSave };

/** A list to be run, for another interpreter or for nobody. */
interface ScriptCall {
  events: ScriptRecord[];
  name: string;
  caller?: Caller;
}

type ShowSceneEvent = AnyEvent & {
  restoreCallback?(owner: ScriptOwner, values?: unknown[] | null): void;
};

const PUBLIC_CALLS: Record<number, string | undefined> = {
  [EventCode.CALL_BACK_INTERFACE]: 'call_back_interface',
  [EventCode.CALL_SHOPWIN_EVENT_LIST]: 'call_shopwin_event_list',
};

/** Frames in a row that a script may fill while the reader waits for its end. */
const ENDLESS = 600;
/** Blocks and calls within each other. */
const DEEPEST = 1000;

/**
 * Runs the scripts of a scene or a showcase, one list at a time. Blocks, functions and event lists take the place of
 * the list that they stand in, until they end. A list that somebody else asks for interrupts the one that runs.
 */
export class BaseEventManagerT {
  /** The next interpreter's. */
  static saveId = 1;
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
  private _publicFuncStack: ScriptCall[] = [];
  /** Further calls queue up. It ends with the call's first block: lists that go round for ever can still be called. */
  private _isRunPublicFun = false;
  /** They interrupt as soon as the lock is off. */
  private _heldCalls: ScriptCall[] = [];
  private _isStepping = false;
  /** For how many frames in a row the script has never waited. */
  private _framesFilled = 0;
  // From a save, until all interpreters are linked again
  private _savedCaller = 0;
  private _wasCalling = false;

  constructor() {
    this.$saveId = BaseEventManagerT.saveId++;
  }

  /** Saves tell interpreters apart by it. Whoever else has the number takes a new one. */
  get $saveId(): number {
    return this._id;
  }

  set $saveId(id: number) {
    const { dic } = BaseEventManagerT;
    const other = dic.getValue(id);
    if (other === this) return;
    if (dic.getValue(this._id) === this) dic.remove(this._id);
    this._id = id;
    dic.insert(id, this);
    BaseEventManagerT.saveId = Math.max(BaseEventManagerT.saveId, id + 1);
    if (other) other.$saveId = BaseEventManagerT.saveId;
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
    for (const run of [this._run, ...this._interrupted]) run.releaseCaller();
    for (const { caller } of [...this._publicFuncStack, ...this._heldCalls]) release(caller);
    this._publicFuncStack = [];
    this._heldCalls = [];
    this.gameMgr = null;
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
    this._life = life;
    this.finish = false;
    this._framesFilled = 0;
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
    this._framesFilled = 0;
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

  /** The script goes on behind the loop that it's in, or ends with its functions that call each other. */
  private _endLoop(): void {
    AuthorLog.within(this, () => AuthorLog.tell('the loop never ends'));
    this._framesFilled = 0;
    this.breakFun();
  }

  /** A step of the present list, and what follows its end; false when the frame is over for this script. */
  private _step(): boolean {
    while (this._heldCalls.length > 0) this._interrupt(this._heldCalls.shift()!);
    const { eventScence } = this;
    if (!eventScence || eventScence.isRunPublicFunc) return false;
    const { counter } = SystemViewStatic;
    if (counter.isLock()) {
      counter.unLock();
      this._framesFilled++;
      if (this._framesFilled > ENDLESS && this._isWaitedFor) this._endLoop();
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
    if (PUBLIC_CALLS[code]) this.eventScence!.isRunPublicFunc = true;
    const type = blockOf(record);
    let name = '';
    if (type === 'call_function') {
      const entry = SceneData.getFunctionById(argv.functionIndex!);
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
    if (loop) this.resetInitData(loop.parentScripts, loop.index);
  }

  returnEventList(): void {
    const call = this._run.leave('call_function', 'call_event_list');
    if (call) this._run.goOnBehind(call);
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
    this._call({ events, name, caller: eventScence ? { manager: caller, run, eventScence } : undefined });
  }

  /** Runs a list for nobody; it is never queued. */
  callRedrawFunc(events: ScriptRecord[]): void {
    if (events.length > 0) this._interrupt({ events, name: '' });
  }

  /** The list goes on: what it called has nothing to run. */
  setCurrentStackRunPublicState(): void {
    if (this.eventScence) this.eventScence.isRunPublicFunc = false;
  }

  private _call(call: ScriptCall): void {
    if (this._isDeciding || (this._isRunPublicFun && !this._hasCalled(call)))
      this._publicFuncStack.push(call);
    else if (call.events.length === 0) release(call.caller);
    else {
      this._isRunPublicFun = true;
      this._interrupt(call);
    }
  }

  private _interrupt(call: ScriptCall): void {
    if (this.lockStauts) {
      this._heldCalls.push(call);
      return;
    }
    if (this._run.isGoingOn) this._interrupted.push(this._run);
    this.finish = false;
    this._run = new ScriptRun(this, call.name, call.caller);
    this.resetInitData(call.events);
  }

  /** Whether a call comes from a list that this interpreter itself waits for: in the queue both would wait for ever. */
  private _hasCalled({ caller }: ScriptCall): boolean {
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

  /** Nothing when there is nothing to go on with. Of an interrupted script the newest list is saved. */
  save(): InterpreterSave | undefined {
    const { indentStack, dataManagerStack, eventName, openBlock } = this._run;
    const position = this.getCurIndentStack();
    if (!position) return undefined;
    const blocks = openBlock ? indentStack.slice(0, -1) : indentStack;
    const record: InterpreterSave = {
      saveId: this.$saveId,
      localStatus: this.lockStauts && !this._isUndone,
      indentStack: [...blocks.map(saveBlock), position],
    };
    if (eventName) record.name = eventName;
    if (dataManagerStack.length > 0) {
      record.stackData = dataManagerStack.map(({ name, dataManager }) => ({
        name,
        data: dataManager.getSaveData(),
      }));
    }
    return record;
  }

  /** Where the script stands; absent while it's about to begin the list of its owner's life. */
  getCurIndentStack(): IndentSave | undefined {
    const list = this.eventScence;
    const isLife = this.type === 'main' || this.type === 'shopwin';
    if (!list || (isLife && list.currentIndex < 0 && this.indentStack.length === 0)) return undefined;
    const { caller } = this._run;
    const stackInfo: IndentSave['stackInfo'] = { isRunPublicFunc: false };
    // A caller that was interrupted meanwhile doesn't come back, and can't wait.
    if (caller && caller.manager.eventScence === caller.eventScence) {
      stackInfo.parentMgrId = caller.manager.$saveId;
    }
    const position: IndentSave = {
      index: list.currentIndex,
      indent: this.indentStack.length - (this._run.openBlock ? 1 : 0),
      name: '',
      stackInfo,
    };
    if (this._isUndone) position.index--;
    else if (list.isWaiting || list.isRunPublicFunc) {
      const record = list.getCurScript()!;
      position.type = blockOf(record) ?? PUBLIC_CALLS[record.cmd_event.code];
      stackInfo.isRunPublicFunc = list.isRunPublicFunc;
      if (list.isWaiting && list.currentEvent instanceof WaitEvent) position.rest = list.currentEvent.rest;
    }
    return position;
  }

  /**
   * Goes on where the script stood. Events that waited are over, but for those that had nothing to act on yet, and for
   * waits: what a script does later must not meet movements that they gave time to end.
   */
  restore(record: InterpreterSave, life: string, scripts: ScriptRecord[] = []): void {
    const isClick = this.type === 'click';
    const list = isClick ? eventsOf(this.gameMgr!.getEvent(this.eventName), this.eventName) : scripts;
    if (this.restoreStatus(record, life, list)) {
      if (record.localStatus) this._awaitScene();
    } else if (isClick) this.finish = true;
    // Other scripts now: what ran once counts as over, what runs every frame begins anew.
    else this.resetInitData(life === 'update' ? scripts : []);
  }

  /** Once all interpreters are back, lists wait again for those that they had called. */
  static restoreAllEventManagerParentMgr(): void {
    const managers = BaseEventManagerT.dic.values;
    for (const manager of managers) manager.restoreParentMgr();
    for (const manager of managers) manager._wasCalling = false;
  }

  restoreParentMgr(): void {
    const caller = BaseEventManagerT.dic.getValue(this._savedCaller);
    this._savedCaller = 0;
    if (!caller?._wasCalling) return;
    const { _run: run, eventScence } = caller;
    this._run.caller = { manager: caller, run, eventScence: eventScence! };
    eventScence!.isRunPublicFunc = true;
  }

  /** Puts the script where it stood; false when the work no longer has that place. */
  protected restoreStatus(record: InterpreterSave, life: string, scripts: ScriptRecord[]): boolean {
    this.$saveId = record.saveId;
    this._life = life;
    this.finish = false;
    this.lockStauts = false;
    this._run.releaseCaller();
    this._run = new ScriptRun(this, this.eventName);
    const { indentStack = [] } = record;
    const [outermost] = indentStack;
    if (!outermost || (outermost.index >= 0 && !scripts[outermost.index]?.cmd_event)) return false;
    const isThere = enterBlocks(this._run, record, scripts, this);
    const position = indentStack.at(-1)!;
    if (isThere && isDecision(position.type)) this.eventScence!.currentIndex--;
    if (isThere && position.rest) this._waitOn(position.rest);
    this._wasCalling = isThere && !!position.stackInfo?.isRunPublicFunc;
    this._savedCaller =
      indentStack.find(({ stackInfo }) => stackInfo?.parentMgrId)?.stackInfo.parentMgrId ?? 0;
    return true;
  }

  private _waitOn(rest: number): void {
    const list = this.eventScence!;
    const record = list.getCurScript();
    // The work may have another event there by now.
    if (record?.cmd_event.code !== EventCode.WAIT) return;
    const event = EventFactory.instance.getEventByCode(EventCode.WAIT) as WaitEvent;
    event.init(record as ScriptRecord<WaitEvent['attribuate']>, this);
    list.currentEvent = event;
    event.wait(rest);
  }

  /** The present event had opened a scene, which has come back too: it waits for its end. */
  private _awaitScene(): void {
    const list = this.eventScence!;
    const record = list.getCurScript();
    // Shops aren't saved.
    if (record?.cmd_event.code !== EventCode.SHOW_SCENE || Number(record.cmd_event.argv.isSys ?? 0)) return;
    const event: ShowSceneEvent = EventFactory.instance.getEventByCode(EventCode.SHOW_SCENE);
    event.init(record, this);
    list.currentEvent = event;
    this.lock();
    const owner = this.gameMgr!;
    owner.restoreShowSceneCallback(values => event.restoreCallback?.(owner, values), this.$saveId);
  }

  /** Whether a list waits for one that hasn't begun. */
  private static _isQueued(list: BaseEventScene): boolean {
    const isOf = ({ caller }: ScriptCall) => caller?.eventScence === list;
    const { dic } = BaseEventManagerT;
    return !!dic.find(each => each._publicFuncStack.some(isOf) || each._heldCalls.some(isOf));
  }

  /** Whether the present event has nothing to act on yet, so that it has to run again after a load. */
  private get _isUndone(): boolean {
    const list = this.eventScence!;
    return (list.isWaiting && list.currentEvent!.isAsking) || BaseEventManagerT._isQueued(list);
  }
}

export function reportMissing(type: string, id: unknown): false {
  AuthorLog.tell(`未找到${type}`, id);
  const missing = { type, id: id as string | number };
  SystemErrorWatch.instance.throwError(new SystemError(CErrorType.FUNC_ERROR, missing));
  return false;
}
