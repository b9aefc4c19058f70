// biome-ignore lint/suspicious/noExplicitAny: each event type has an argument of its own
type Listener = (argument?: any) => void;

interface Entry {
  func: Listener;
  thisObj: unknown;
}

/** Listeners by event type, called in the order in which they came. */
export class NqObserver {
  readonly dic = new Map<string, Entry[]>();

  addEventListener(type: string, func: Listener, thisObj?: unknown): void {
    const list = this.dic.get(type);
    if (list) list.push({ func, thisObj });
    else this.dic.set(type, [{ func, thisObj }]);
  }

  /** Removes one registration of this function with this receiver. */
  removeEventListener(type: string, func: Listener, thisObj?: unknown): void {
    const list = this.dic.get(type) ?? [];
    const at = list.findIndex(entry => entry.func === func && entry.thisObj === thisObj);
    if (at >= 0) list.splice(at, 1);
    if (list.length === 0) this.dic.delete(type);
  }

  removeAllListener(): void {
    for (const type of [...this.dic.keys()]) this.removeListenerByType(type);
  }

  removeListenerByType(type: string): void {
    // Emptied as well as dropped, so that a dispatch under way calls nobody who has left.
    this.dic.get(type)?.splice(0);
    this.dic.delete(type);
  }

  dispatch(type: string, argument?: unknown): void {
    const list = this.dic.get(type);
    if (!list) return;
    for (const entry of [...list]) {
      if (list.includes(entry)) entry.func.call(entry.thisObj, argument);
    }
  }

  hasEventListener(type: string): boolean {
    return this.dic.has(type);
  }
}
