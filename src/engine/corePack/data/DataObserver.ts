// biome-ignore lint/suspicious/noExplicitAny: every notice has arguments of its own; watchers type theirs
type Watcher = (...args: any[]) => unknown;

interface Entry {
  callback: Watcher;
  receiver: unknown;
}

/** The engine's notice bus: callbacks by notice name, called in the order of registration. */
export class DataObserver {
  private readonly _watchers = new Map<string, Entry[]>();
  /** One position for each notice that is under way, moved along when an earlier entry leaves its list. */
  private readonly _walks: { list: Entry[]; next: number }[] = [];

  watch(name: string, callback: Watcher, receiver?: unknown): void {
    const list = this._watchers.get(name);
    if (list) list.push({ callback, receiver });
    else this._watchers.set(name, [{ callback, receiver }]);
  }

  isWatched(name: string): boolean {
    return Boolean(this._watchers.get(name)?.length);
  }

  /** Removes every entry of that name with this callback, whatever its receiver. */
  removeWatch(name: string, callback: Watcher): void {
    const list = this._watchers.get(name);
    if (!list) return;
    for (let at = list.length - 1; at >= 0; at--) {
      if (list[at].callback !== callback) continue;
      list.splice(at, 1);
      for (const walk of this._walks) if (walk.list === list && at < walk.next) walk.next--;
    }
  }

  /** Drops the entries of one name, or of all names when none is given. */
  removeAllWatch(name?: string): void {
    if (name) this._drop(name);
    else for (const each of [...this._watchers.keys()]) this._drop(each);
  }

  /**
   * Calls the watchers of a name. One registered meanwhile is still called in this notice, one removed
   * before its turn isn't, and nobody who stays registered is passed over.
   */
  notice(name: string, ...args: unknown[]): void {
    const list = this._watchers.get(name);
    if (!list?.length) return;
    const walk = { list, next: 0 };
    this._walks.push(walk);
    try {
      while (walk.next < list.length) {
        const { callback, receiver } = list[walk.next++];
        callback.apply(receiver, args);
      }
    } finally {
      this._walks.splice(this._walks.indexOf(walk), 1);
    }
  }

  private _drop(name: string): void {
    const list = this._watchers.get(name);
    // Emptied as well as dropped, so that a notice under way ends at once.
    if (list) list.length = 0;
    this._watchers.delete(name);
  }
}
