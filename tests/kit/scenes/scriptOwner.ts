/*
 * Runs scripts through the package's own interpreter and lets a test decide when time passes and
 * when the platform answers. A test builds records with the small functions here, makes an owner
 * with `scriptOwner`, runs them through `interpreter`, and compares `heard` with what it expects.
 * `answer` and `fallSilent` settle open questions, and `answer` also moves the clock. What was
 * heard, the open questions, the clock, the event table and the timer are shared by all owners, so
 * a new owner clears the first two and belongs to one test at a time.
 */
import { EventCode } from '../../../codec/EventCode';
import type { EventGroup, ScriptRecord } from '../../../src/engine/corePack/file/systemDocument';
import { NPromise } from '../../../src/engine/utils/NPromise';
import { BaseEventManagerT } from '../../../src/systemPack/eventManager/BaseEventManagerT';
import { Counter } from '../../../src/systemPack/eventManager/Counter';
import { EventFactory, type EventRow } from '../../../src/systemPack/eventManager/EventFactory';
import { EventLib } from '../../../src/systemPack/eventManager/EventLib';
import { BaseEvent } from '../../../src/systemPack/eventManager/event/BaseEvent';
import { BreakEvent } from '../../../src/systemPack/eventManager/event/flow/BreakEvent';
import { CallEventList } from '../../../src/systemPack/eventManager/event/flow/CallEventList';
import { CompareIf } from '../../../src/systemPack/eventManager/event/flow/CompareIf';
import { ContinueEvent } from '../../../src/systemPack/eventManager/event/flow/ContinueEvent';
import { EventFunction } from '../../../src/systemPack/eventManager/event/flow/EventFunction';
import { ReturnEvent } from '../../../src/systemPack/eventManager/event/flow/ReturnEvent';
import { WaitEvent } from '../../../src/systemPack/eventManager/event/flow/WaitEvent';
import { WhileEvent } from '../../../src/systemPack/eventManager/event/flow/WhileEvent';
import { SetVar } from '../../../src/systemPack/eventManager/event/values/SetVar';
import type { ScriptOwner } from '../../../src/systemPack/interface/CultivateInterface';
import { DataModule } from '../../../src/systemPack/systemData/DataModule';
import { SystemTimer } from '../../../src/systemPack/tool/SystemTimer';

/** Two numbers that each owner and each function has for itself. */
export const N = 'this.int-0';
export const M = 'this.int-1';

/** What scripts have said, in order. */
export const heard: string[] = [];

/** Questions to the platform that are open. */
const questions: { answer(value: unknown): void; refuse(): void }[] = [];
/**
 * The time in ms that the shared timer was last given. It isn't set back for a new owner, so the
 * timer never sees time run backwards from one test to the next.
 */
let now = 0;

/**
 * Fills in the text when the event runs, so it records the values of that moment and not those at
 * the time the script was written.
 */
class Say extends BaseEvent<{ text: string }> {
  override exe(): void {
    heard.push(this.dataMgr.replaceI(this.attribuate.text));
    this.exeFinish();
  }
}

/**
 * `of` is asked for its function when the event runs. A script can therefore name an interpreter
 * that is created after the script itself.
 */
class Call extends BaseEvent<{ of: () => (caller: BaseEventManagerT) => void }> {
  override exe(): void {
    this.attribuate.of()(this.eventManagerT);
    this.exeFinish();
  }
}

/**
 * Throws before any `exeFinish`, so the event never reports itself done and a test can see how the
 * interpreter deals with that.
 */
class Fail extends BaseEvent {
  override exe(): void {
    throw new Error('on purpose');
  }
}

/**
 * `Say`, `Call` and `Fail` borrow codes whose own events a test has no use for. The other rows are
 * the package's events, so conditions, loops and waits behave here as they do in a scene.
 */
const ROWS: EventRow[] = [
  { code: EventCode.PRINT, evt: Say },
  { code: EventCode.SET_VAR, evt: SetVar },
  { code: EventCode.WAIT, evt: WaitEvent },
  { code: EventCode.COMPARE_IF, evt: CompareIf },
  { code: EventCode.WHILE, evt: WhileEvent },
  { code: EventCode.CALL_BACK_INTERFACE, evt: Call },
  { code: EventCode.MESSAGE_BOX, evt: Fail },
  { code: EventCode.BREAK, evt: BreakEvent },
  { code: EventCode.CONTUNUE, evt: ContinueEvent },
  { code: EventCode.RETURN, evt: ReturnEvent },
  { code: EventCode.CALL_FUNCTION, evt: EventFunction },
  { code: EventCode.CALL_EVENT_LIST, evt: CallEventList },
];

/**
 * Copies the outer arguments for each record, so a field set on one record's `argv` doesn't reach
 * the object that was passed in. Lists inside it are still shared.
 */
export const record = (code: number, argv: object = {}): ScriptRecord => ({
  cmd_event: { code, argv: { ...argv } },
});

const variable = (key: string) => ({ c_type: 16, key });
/**
 * Takes any value, since `wait` and the conditions hand on what the test gives them.
 */
const constant = (c_value: unknown) => ({ c_type: 5, c_value });
/** What only the platform knows. */
const asked = { c_type: 7 };
const ADD = 0;
/**
 * Stands in the same `key` field as `ADD`, but there it chooses a comparison. Which of the two is
 * meant depends on the event that carries it.
 */
const BELOW = 7;

/** The events of a test's scripts. */
export const say = (text: string) => record(EventCode.PRINT, { text });
export const fail = () => record(EventCode.MESSAGE_BOX);
export const leave = () => record(EventCode.BREAK);
export const again = () => record(EventCode.CONTUNUE);
export const back = () => record(EventCode.RETURN);
export const list = (id: number) => record(EventCode.CALL_EVENT_LIST, { id });
/**
 * The default equals the 100 ms that one `answer()` adds to the clock. A longer wait such as 250
 * needs three calls before that much time has passed.
 */
export const wait = (m: unknown = 100) => record(EventCode.WAIT, { m });
export const add = (key: string, by = 1) =>
  record(EventCode.SET_VAR, { var_operate: variable(key), key: ADD, var_operated: constant(by) });
/** Adds what the platform answers. */
export const addLate = (key: string) =>
  record(EventCode.SET_VAR, { var_operate: variable(key), key: ADD, var_operated: asked });
/**
 * The condition is a whole record inside the arguments. `ROWS` has no class for its code, so it
 * serves as data for the loop and isn't an event of its own. `loop(key, 3, say('a'))` asks for a
 * round as long as the variable is below 3.
 */
export const loop = (key: string, below: number, ...scripts: ScriptRecord[]) => {
  const argv = { var_operate: variable(key), key: BELOW, var_operated: constant(below) };
  return record(EventCode.WHILE, { exe_condition: record(EventCode.COMPARE_VAR, argv), scripts });
};
export const when = (key: string, below: number, then: ScriptRecord[], otherwise?: ScriptRecord[]) => {
  const conditions = [{ var_operate: variable(key), key: BELOW, var_operated: constant(below) }];
  // Each entry is a way through the condition, and the one without `conditions` is the "else". If
  // `otherwise` is left out there is no such entry at all, while an empty list still adds one.
  const data = [{ conditions, sequence_list: then }, ...(otherwise ? [{ sequence_list: otherwise }] : [])];
  return record(EventCode.COMPARE_IF, { data });
};
/** Whether the platform's answer is below a limit. */
export const whenLate = (below: number, then: ScriptRecord[], otherwise: ScriptRecord[] = []) => {
  // The platform's answer is the left side: with a limit of 3, an answer of 2 takes `then` and 3
  // takes `otherwise`. The second way is present even when the caller gives none.
  const conditions = [{ var_operate: asked, key: BELOW, var_operated: constant(below) }];
  return record(EventCode.COMPARE_IF, {
    data: [{ conditions, sequence_list: then }, { sequence_list: otherwise }],
  });
};
export const call = (functionIndex: number, params: unknown[] = [], varResult: string[] = []) =>
  record(EventCode.CALL_FUNCTION, { functionIndex, params, varResult });
/** Calls another interpreter, as lists of scenes and showcases call each other. */
export const ask = (of: () => (caller: BaseEventManagerT) => void) =>
  record(EventCode.CALL_BACK_INTERFACE, { of });

/** An owner of scripts that has variables and event lists, and nothing to show. */
export interface PlainOwner extends ScriptOwner {
  /**
   * Starts as false and nothing here changes it; a test sets it to act as a scene that has been
   * closed.
   */
  isDispose: boolean;
}

/** `rows` adds events to those above. */
export function scriptOwner(eventLists: EventGroup[] = [], rows: EventRow[] = []): PlainOwner {
  // Sets the screen only where none is known yet, so a running host keeps its own size.
  globalThis.windowInfo ??= { width: 1100, height: 2400, plat: '' };
  EventFactory.instance.init([...ROWS, ...rows]);
  // Both lists are emptied in place. Tests hold `heard` by import, and a new array would leave
  // them looking at the old one.
  heard.length = 0;
  questions.length = 0;
  SystemTimer.instance.start();
  // Gives the timer the present time before any script starts, so that waits count from here and
  // not from an older reading.
  SystemTimer.instance.update(now);
  const lists = new EventLib();
  lists.init(eventLists);
  const owner = {
    isDispose: false,
    title: 'scene 1',
    getEvent: (name: string) => lists.getValue(name),
    getEventsById: (id: string | number) => lists.getEventsById(id),
    sceneInterfaceFunc: {
      // Keeps the promise open and stores both its ends, so the script stays where it is until
      // `answer` or `fallSilent` settles it.
      getDataVar: () => new NPromise((answer, refuse) => questions.push({ answer, refuse })),
    },
  } as unknown as PlainOwner;
  // The store needs its owner and the owner needs its store, so the owner is made first.
  // `Object.assign` then completes that same object, and the store and the test hold one owner. It
  // is also its own `sceneManager`.
  const store = new DataModule(owner);
  return Object.assign(owner, { _dataManager: store, dataManager: store, sceneManager: owner });
}

/** Runs the owner's scripts. */
export function interpreter(owner: ScriptOwner, type = 'main'): BaseEventManagerT {
  const manager = new BaseEventManagerT();
  // Set before `init`, so the type is already in place when the interpreter is tied to its owner.
  manager.type = type;
  manager.init(owner);
  return manager;
}

/** No script of an earlier test goes on, or takes time from the next one. */
export function forgetScripts(): void {
  // The interpreters' register and the counter belong to the whole package, and `scriptOwner`
  // doesn't reset them. Call this between tests that may leave a script unfinished.
  BaseEventManagerT.dic.clear();
  Counter.instance.unLock();
}

/** Lets 100 ms pass, in which the platform answers every question. */
export function answer(value: unknown = 1): void {
  // `splice(0)` takes the questions out before the first is answered. One that is asked in reply
  // to an answer therefore stays open until the next call.
  for (const question of questions.splice(0)) question.answer(value);
  // Time moves after the answers have been given: the first call brings the clock from 0 to 100,
  // the second to 200.
  now += 100;
  SystemTimer.instance.update(now);
}

/** The platform can't be reached. */
export function fallSilent(): void {
  // The clock stands still here, so scripts that wait for time don't move on.
  for (const question of questions.splice(0)) question.refuse();
}
