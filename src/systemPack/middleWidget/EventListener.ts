import type { Callback } from '../../engine/utils/Handler';
import { Handler } from '../component/Handler';

/** Lists of callbacks by the events that they wait for. */
export class EventListener {
  static readonly RESIZE: string = 'resize';

  /** Each change puts a new list in place, so that a dispatch under way keeps its own. Gone after `dispose`. */
  private _handlers: Map<string, readonly Handler[]> | null = new Map();

  addEventListener(type: string, callback: Callback, caller?: unknown, args?: unknown): void {
    this._add(type, new Handler(caller, callback, args));
  }

  /** The callback runs for the next event only. */
  once(type: string, callback: Callback, caller?: unknown, args?: unknown): void {
    this._add(type, new Handler(caller, callback, args, true));
  }

  /** Without a callback it tells whether anybody has ever listened. */
  hasEventListener(type: string, callback?: Callback): boolean {
    const handlers = this._handlers?.get(type);
    if (!handlers) return false;
    return !callback || handlers.some(each => each.callBack === callback);
  }

  /** Takes the callback's first registration away, whoever its caller is. */
  removeEventListener(type: string, callback: Callback, _caller?: unknown): void {
    const handler = this._handlers?.get(type)?.find(each => each.callBack === callback);
    if (handler) this._remove(type, handler);
  }

  removeListenerByType(type: string): void {
    const handlers = this._handlers?.get(type);
    if (!handlers) return;
    for (const handler of handlers) handler.clear();
    this._handlers?.set(type, []);
  }

  /** Who was removed before its turn doesn't run any more; who comes meanwhile runs the next time. */
  dispatch(type: string, data?: unknown): void {
    const handlers = this._handlers?.get(type);
    if (!handlers) return;
    for (const handler of handlers) {
      handler.run(data);
      if (!this._handlers) return;
      if (handler.once) this._remove(type, handler);
    }
  }

  dispose(): void {
    this.disposeEventListener();
  }

  disposeEventListener(): void {
    this._handlers = null;
  }

  removeAllListener(): void {
    if (!this._handlers) return;
    for (const type of this._handlers.keys()) this.removeListenerByType(type);
  }

  private _add(type: string, handler: Handler): void {
    const handlers = this._handlers?.get(type);
    this._handlers?.set(type, handlers ? [...handlers, handler] : [handler]);
  }

  private _remove(type: string, handler: Handler): void {
    const handlers = this._handlers?.get(type);
    if (!handlers?.includes(handler)) return;
    handler.clear();
    this._handlers?.set(
      type,
      handlers.filter(each => each !== handler),
    );
  }
}
