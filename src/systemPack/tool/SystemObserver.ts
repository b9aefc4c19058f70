type Notice = (argument: never) => void;

interface Watcher {
  callback: Notice;
  receiver: unknown;
}

/** Lists of callbacks by the notices that they wait for. */
export class SystemObserver {
  private _watchers = new Map<string, Watcher[]>();

  watch(type: string, callback: Notice, receiver?: unknown): void {
    const watchers = this._watchers.get(type);
    if (watchers) watchers.push({ callback, receiver });
    else this._watchers.set(type, [{ callback, receiver }]);
  }

  removeWatch(type: string, callback: Notice, receiver?: unknown): void {
    const watchers = this._watchers.get(type);
    const at = watchers?.findIndex(each => each.callback === callback && each.receiver === receiver) ?? -1;
    if (!watchers || at < 0) return;
    watchers.splice(at, 1);
    if (watchers.length === 0) this._watchers.delete(type);
  }

  /** Without a type, all of them. */
  removeAllWatch(type?: string): void {
    if (type === undefined) this._watchers.clear();
    else this._watchers.delete(type);
  }

  hasEventListener(type: string): boolean {
    return this._watchers.has(type);
  }

  /** Walks the list by position while it may change: who comes meanwhile hears it too. */
  notice(type: string, argument?: unknown): void {
    const watchers = this._watchers.get(type);
    if (!watchers) return;
    for (let at = 0; at < watchers.length; at++) {
      const { callback, receiver } = watchers[at];
      callback.call(receiver, argument as never);
    }
  }
}
