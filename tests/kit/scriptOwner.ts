/*
 * Tests the interpreter alone, with small events in place of the ones that need a timer or a
 * platform. The builder functions make records, `scriptOwner` registers the event classes and
 * gives the scripts their variables and lists, and the events call back into the interpreter that
 * runs them. An event that has to wait locks the interpreter and leaves a callback in `waiting`,
 * which `answer` takes out and calls. `heard` and `waiting` are shared by all owners and emptied
 * for each new one.
 */
import { vi } from 'vitest';
import type { EventGroup, ScriptRecord } from '../../src/engine/corePack/file/systemDocument';
import type { BaseEventManagerT } from '../../src/systemPack/eventManager/BaseEventManagerT';
import { EventCode } from '../../src/systemPack/eventManager/EventCode';
import { EventFactory, type EventRow } from '../../src/systemPack/eventManager/EventFactory';
import { EventLib } from '../../src/systemPack/eventManager/EventLib';
import { BaseEvent } from '../../src/systemPack/eventManager/event/BaseEvent';
import { BreakEvent } from '../../src/systemPack/eventManager/event/BreakEvent';
import { CallEventList } from '../../src/systemPack/eventManager/event/CallEventList';
import { ContinueEvent } from '../../src/systemPack/eventManager/event/ContinueEvent';
import { EventFunction } from '../../src/systemPack/eventManager/event/EventFunction';
import { ReturnEvent } from '../../src/systemPack/eventManager/event/ReturnEvent';
import type { ScriptOwner } from '../../src/systemPack/interface/CultivateInterface';
import { DataModule } from '../../src/systemPack/systemData/DataModule';

/** What scripts have said, in order, and the events that still wait. */
export const heard: string[] = [];
/**
 * A queue: events add at the end and `answer` takes from the front, so they go on in the order in
 * which they began to wait.
 */
export const waiting: (() => void)[] = [];

/**
 * Values are filled in when the event runs, so a `say` inside a loop records the variable as it is
 * in that round.
 */
class Say extends BaseEvent<{ text: string }> {
  override exe(): void {
    heard.push(this.dataMgr.replaceI(this.attribuate.text));
    this.exeFinish();
  }
}

class Add extends BaseEvent<{ to: string; by: number }> {
  override exe(): void {
    const { to, by } = this.attribuate;
    // `Number` keeps this a sum: a stored "2" plus 1 gives 3 and not "21".
    this.dataMgr.setValue(to, Number(this.dataMgr.getValue(to)) + by);
    this.exeFinish();
  }
}

/**
 * Doesn't call `exeFinish` itself. It locks the interpreter first and is released by the stored
 * callback, so the script stands still until a test calls `answer`.
 */
class Wait extends BaseEvent {
  override exe(): void {
    this.lock();
    waiting.push(this.later(() => this.release()));
  }
}

/** Holds as long as a variable is below a limit. */
class If extends BaseEvent<{ key: string; below: number; isLate?: boolean }> {
  override exe(): void {
    const { key, below, isLate } = this.attribuate;
    // Compared before any waiting. A late condition keeps this result, even if the variable
    // changes before the answer comes.
    const isBelow = Number(this.dataMgr.getValue(key)) < below;
    if (!isLate) this.decide(isBelow);
    else {
      this.lock();
      waiting.push(
        this.later(() => {
          // The lock has to go before the decision, so that the interpreter is free when it's told
          // which way to take.
          this.eventManagerT.unlock();
          this.decide(isBelow);
        }),
      );
    }
  }

  /**
   * The one step in which a condition and a loop differ. `While` overrides it and takes over the
   * comparison and the late answer as they are.
   */
  protected decide(isBelow: boolean): void {
    this.eventManagerT.compareIf(isBelow);
  }
}

/**
 * With a limit of 3, a value of 2 goes into the body through `whileFun`, and 3 leaves through
 * `breakFun`.
 */
class While extends If {
  protected override decide(isBelow: boolean): void {
    if (isBelow) this.eventManagerT.whileFun();
    else this.eventManagerT.breakFun();
  }
}

/**
 * Looks the other interpreter up when it runs, through `of`, so two scripts can call each other
 * whichever is made first. The caller passes itself on before it finishes, and the callee can
 * therefore hold it up.
 */
class Call extends BaseEvent<{ of: () => (caller: BaseEventManagerT) => void }> {
  override exe(): void {
    this.attribuate.of()(this.eventManagerT);
    this.exeFinish();
  }
}

/**
 * Fails in the middle of its run, before it could report that it's done.
 */
class Fail extends BaseEvent {
  override exe(): void {
    throw new Error('on purpose');
  }
}

/**
 * Seven codes lead to the classes above; break, continue, return and the two kinds of call use the
 * package's own events, since how these steer the interpreter is what gets tested.
 */
const ROWS: EventRow[] = [
  { code: EventCode.PRINT, evt: Say },
  { code: EventCode.SET_VAR, evt: Add },
  { code: EventCode.WAIT, evt: Wait },
  { code: EventCode.COMPARE_IF, evt: If },
  { code: EventCode.WHILE, evt: While },
  { code: EventCode.CALL_BACK_INTERFACE, evt: Call },
  { code: EventCode.MESSAGE_BOX, evt: Fail },
  { code: EventCode.BREAK, evt: BreakEvent },
  { code: EventCode.CONTUNUE, evt: ContinueEvent },
  { code: EventCode.RETURN, evt: ReturnEvent },
  { code: EventCode.CALL_FUNCTION, evt: EventFunction },
  { code: EventCode.CALL_EVENT_LIST, evt: CallEventList },
];

/**
 * The outer arguments are copied, so records built from one object don't share their fields.
 */
const record = (code: number, argv: object = {}): ScriptRecord => ({
  cmd_event: { code, argv: { ...argv } },
});

/** The events of a test's scripts, with the fewest arguments that show what an interpreter does. */
export const say = (text: string) => record(EventCode.PRINT, { text });
export const add = (to: string, by = 1) => record(EventCode.SET_VAR, { to, by });
export const wait = () => record(EventCode.WAIT);
export const fail = () => record(EventCode.MESSAGE_BOX);
export const leave = () => record(EventCode.BREAK);
export const again = () => record(EventCode.CONTUNUE);
export const back = () => record(EventCode.RETURN);
export const list = (id: number) => record(EventCode.CALL_EVENT_LIST, { id });
/**
 * The body lies under `scripts`, while a condition keeps its ways under `data`. `While` reads just
 * `key` and `below`; the body is left to the interpreter.
 */
export const loop = (key: string, below: number, ...scripts: ScriptRecord[]) =>
  record(EventCode.WHILE, { key, below, scripts });
/**
 * The first entry is the way for a value below the limit. The second exists only if `otherwise` is
 * given, so a test can tell a missing "else" from an empty one.
 */
export const when = (key: string, below: number, then: ScriptRecord[], otherwise?: ScriptRecord[]) =>
  record(EventCode.COMPARE_IF, {
    key,
    below,
    data: [{ sequence_list: then }, ...(otherwise ? [{ sequence_list: otherwise }] : [])],
  });
/** A condition whose answer comes late. */
export const whenLate = (key: string, below: number, then: ScriptRecord[]) =>
  record(EventCode.COMPARE_IF, { key, below, isLate: true, data: [{ sequence_list: then }] });
export const call = (functionIndex: number, params: unknown[] = [], varResult: string[] = []) =>
  record(EventCode.CALL_FUNCTION, { functionIndex, params, varResult });
/** Calls another interpreter, as lists of scenes and showcases call each other. */
export const ask = (of: () => (caller: BaseEventManagerT) => void) =>
  record(EventCode.CALL_BACK_INTERFACE, { of });

/** An owner of scripts that has variables and event lists, and nothing to show. */
export interface PlainOwner extends ScriptOwner {
  isDispose: boolean;
}

export function scriptOwner(eventLists: EventGroup[] = []): PlainOwner {
  // Replaces any `windowInfo` for the test. Vitest keeps it until the globals are unstubbed.
  vi.stubGlobal('windowInfo', { plat: '' });
  EventFactory.instance.init(ROWS);
  // Setting the length to 0 empties the arrays that tests have imported; the constants themselves
  // can't be exchanged.
  heard.length = 0;
  waiting.length = 0;
  const lists = new EventLib();
  lists.init(eventLists);
  const owner = {
    isDispose: false,
    getEvent: (name: string) => lists.getValue(name),
    getEventsById: (id: string | number) => lists.getEventsById(id),
  } as PlainOwner;
  // The store is made with the unfinished owner and then added to that same object, so both refer
  // to each other. Scripts can't run before this is done.
  const store = new DataModule(owner);
  return Object.assign(owner, { _dataManager: store, dataManager: store });
}

/** Gives the oldest event that waits its answer. */
export function answer(): void {
  // Takes the callback out before calling it, so an event that starts to wait because of it joins
  // the end of the queue. Each call answers one event, and with none waiting it throws.
  waiting.shift()!();
}
