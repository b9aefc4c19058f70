import { LDisplayObject } from './LDisplayObject';
import { WindowStatic } from './WindowStatic';

// biome-ignore lint/suspicious/noExplicitAny: every event has arguments of its own; listeners type theirs
export type NodeListener = (...args: any[]) => unknown;

interface Entry {
  callBack: NodeListener;
  caller: unknown;
  /** Handed to the callback whenever the event brings nothing, and before what it brings otherwise. */
  args: unknown;
}

/** The listeners of one event. The list is replaced at every change, so that a dispatch can walk it safely. */
interface Listeners {
  entries: readonly Entry[];
}

/** A display node with events of its own, among them one for every frame that it spends on the stage. */
export class LEventListener extends LDisplayObject {
  static readonly CLICK = 'click';
  static readonly DOWN = 'down';
  static readonly UP = 'up';
  static readonly MOVE = 'move';
  static readonly OUT = 'out';
  static readonly ENTER_FREAM = WindowStatic.ENTER_FREAM;

  private _events: Map<string, Listeners> | null = new Map();
  /** Whether anybody ever asked for frames: most nodes on a stage have nobody to look for. */
  private _isFramed = false;

  /** The same callback can be added several times, and is then called as often. */
  addEventListener(type: string, callBack: NodeListener, caller?: unknown, args?: unknown): void {
    if (!this._events) return;
    if (type === LEventListener.ENTER_FREAM) this._isFramed = true;
    const entry: Entry = { callBack, caller, args };
    const listeners = this._events.get(type);
    if (listeners) listeners.entries = [...listeners.entries, entry];
    else this._events.set(type, { entries: [entry] });
  }

  /** Without a callback: whether the event ever had a listener since its list was last removed. */
  hasEventListener(type: string, callBack?: NodeListener): boolean {
    const listeners = this._events?.get(type);
    if (!listeners || !callBack) return listeners !== undefined;
    return listeners.entries.some(entry => entry.callBack === callBack);
  }

  /** Removes the first entry with this callback, and with this caller when one is given. */
  removeEventListener(type: string, callBack: NodeListener, caller?: unknown): void {
    const listeners = this._events?.get(type);
    if (!listeners) return;
    const at = listeners.entries.findIndex(
      entry => entry.callBack === callBack && (!caller || entry.caller === caller),
    );
    if (at >= 0) listeners.entries = listeners.entries.filter((_, i) => i !== at);
  }

  removeListenerByType(type: string): void {
    this._events?.delete(type);
  }

  /** Calls the listeners of an event in the order they were added; those added meanwhile wait for the next one. */
  dispatch(type: string, data?: unknown): void {
    const listeners = this._events?.get(type);
    if (!listeners) return;
    for (const { callBack, caller, args } of listeners.entries) {
      if (!callBack) continue;
      if (args && data) callBack.call(caller, args, data);
      else if (data != null) callBack.call(caller, data);
      else {
        callBack.call(caller, args);
        // The callback may have ended this node, or the whole event.
        if (this._events?.get(type) !== listeners) return;
      }
    }
  }

  override dispose(): void {
    this.disposeEventListener();
    super.dispose();
  }

  override __update(): void {
    super.__update();
    if (this._isFramed) this.dispatch(LEventListener.ENTER_FREAM);
  }

  disposeEventListener(): void {
    this._events = null;
  }

  removeAllListener(): void {
    if (this._events) this._events = new Map();
  }
}
