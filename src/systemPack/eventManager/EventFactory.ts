import { AuthorLog } from '../tool/error/AuthorLog';
import { sysDictionary } from '../tool/utils/sysDictionary';
import { BaseEvent } from './event/BaseEvent';

// biome-ignore lint/suspicious/noExplicitAny: each event has arguments of its own
export type AnyEvent = BaseEvent<any>;

export interface EventRow {
  code: number;
  evt: new () => AnyEvent;
}

/** More idle events of a code than this aren't needed at once. */
const ENOUGH_IDLE = 30;

/** Stands in for an event that the language doesn't know. */
class EmptyEvent extends BaseEvent {
  override exe(): void {
    AuthorLog.tell('未找到对应事件', this.code);
    this.exeFinish();
  }
}

/** Hands out events by their codes, and keeps the finished ones for the next record. */
export class EventFactory {
  private static _instance?: EventFactory;
  private readonly _rows = new sysDictionary<EventRow>();
  private readonly _idle = new Map<number, AnyEvent[]>();

  static get instance(): EventFactory {
    EventFactory._instance ??= new EventFactory();
    return EventFactory._instance;
  }

  init(eventConfigs: readonly EventRow[]): void {
    this._rows.clear();
    this._idle.clear();
    for (const row of eventConfigs) this._rows.insert(row.code, row);
  }

  getEventByCode(code: number): AnyEvent {
    const idle = this._idle.get(code)?.pop();
    if (idle) return idle;
    const row = this._rows.getValue(code);
    if (!row) return new EmptyEvent();
    const event = new row.evt();
    event.$code = code;
    return event;
  }

  /** Takes back a finished event. */
  recovery(event: AnyEvent): void {
    const idle = this._idle.get(event.$code) ?? [];
    if (event instanceof EmptyEvent || idle.length > ENOUGH_IDLE) return;
    event.reset();
    idle.push(event);
    this._idle.set(event.$code, idle);
  }

  dispose(): void {
    this._rows.clear();
    this._idle.clear();
    EventFactory._instance = undefined;
  }
}
