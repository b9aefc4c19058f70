import type { HostTouch, TouchCallback } from '../HostApi';

export type TouchKind = 'click' | 'down' | 'up' | 'move' | 'cancel' | 'enter' | 'hover';

interface Listener {
  kind: TouchKind;
  callback: TouchCallback;
  caller: unknown;
  parameter: unknown;
}

/** The touch listeners of one element, called in the order they were added. */
export class TouchListeners {
  private _list: Listener[] = [];

  get size(): number {
    return this._list.length;
  }

  hears(kind: TouchKind): boolean {
    return this._list.some(each => each.kind === kind);
  }

  add(kind: TouchKind, callback: TouchCallback, caller: unknown, parameter: unknown): void {
    this._list = [...this._list, { kind, callback, caller, parameter }];
  }

  /** Removes the first listener of that kind, callback and caller; without a caller, whoever that was. */
  remove(kind: TouchKind, callback: TouchCallback, caller: unknown): void {
    const at = this._list.findIndex(
      each => each.kind === kind && each.callback === callback && (caller == null || each.caller === caller),
    );
    if (at >= 0) this._list = this._list.filter((_, place) => place !== at);
  }

  clear(): void {
    this._list = [];
  }

  /** The list as it stands now is called through, whatever the callbacks add or remove. */
  call(kind: TouchKind, touch: HostTouch): void {
    for (const { kind: each, callback, caller, parameter } of this._list) {
      if (each !== kind) continue;
      if (parameter == null) callback.call(caller, touch);
      else callback.call(caller, parameter, touch);
    }
  }
}
