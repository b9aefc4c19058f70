// biome-ignore lint/suspicious/noExplicitAny: each event has arguments of its own
type Listener = (...values: any[]) => void;

interface Registration {
  listener: Listener;
  caller: unknown;
  /** Handed over before what the event itself brings. */
  bound: readonly unknown[];
}

/** Tells everybody of a tap that the story has taken: typed texts go on with it. */
export class EventCenter {
  /** A tap on the story area, for whoever types a text. */
  static readonly CANVAS_CLICK = 'CANVAS_CLICK';
  private static _registrations?: Map<string, Registration[]>;

  static addEventListener(
    type: string,
    listener: Listener,
    caller?: unknown,
    bound: readonly unknown[] = [],
  ): void {
    EventCenter._registrations ??= new Map();
    const others = EventCenter._registrations.get(type) ?? [];
    EventCenter._registrations.set(type, [...others, { listener, caller, bound }]);
  }

  /** Removes the earliest registration of this function by this caller. */
  static removeEventListener(type: string, listener: Listener, caller?: unknown): void {
    const list = EventCenter._registrations?.get(type) ?? [];
    const leaving = list.find(each => each.listener === listener && each.caller === caller);
    if (leaving)
      EventCenter._registrations!.set(
        type,
        list.filter(each => each !== leaving),
      );
  }

  /** Calls those who listen when the event begins, also when one of them makes another one leave. */
  static dispatchEvent(type: string, values: readonly unknown[] = []): void {
    for (const { listener, caller, bound } of EventCenter._registrations?.get(type) ?? []) {
      listener.call(caller, ...bound, ...values);
    }
  }
}
