import type { RequestCallback } from '../engine/sal/SYSInterface';

/** An answer of the platform: 1 success, -2 not logged in, anything else a failure. */
export interface Reply<Data = unknown> {
  status: number;
  msg?: string;
  data?: Data;
}

type OnReply<Data = unknown> = (reply: Reply<Data>) => void;

/** How many of an article the reader owns. */
export interface OwnedGoods {
  goods_id: number | string;
  using_num: number;
}

export interface OrderedGoods {
  goods_id: unknown;
  buy_num: unknown;
  /** What a gift bag holds. */
  gifts_data: unknown[];
  /** For all of them, as the reader knows it. */
  price: number;
}

/** The one way from scenes to the story engine: story values, and the platform's shop. */
export class SceneInterfaceFunc {
  private _interFunc?: RequestCallback;
  /** Scripts read again and again, and each answer is there at once: one message does for all. */
  private readonly _reading = { key: 'get', index: '' };

  initInterFunc(callback: RequestCallback): void {
    this._interFunc = callback;
  }

  /** A message without `onReply` is answered by the result. */
  notice(message: unknown, onReply?: OnReply<never>): unknown {
    return this._interFunc?.(message, onReply as OnReply);
  }

  getRootValue(key: string): unknown {
    this._reading.index = key;
    return this.notice(this._reading);
  }

  /** With `isSysUpdate` all open scenes hear of the change before this returns. */
  setRootValue(key: string, value: unknown, isSysUpdate = true): void {
    this.notice({ key: 'set', index: key, value, isSysUpdate });
  }

  /** A value that only the engine knows; it comes as a promise of its own kind. */
  getDataVar({ c_type, c_value }: { c_type: number; c_value?: unknown }): unknown {
    return this.notice({ key: 'internet', index: c_type, value: c_value });
  }

  buyGoods(data: OrderedGoods, onReply: OnReply): void {
    this.requestUrlByKey('buyGoods', data, onReply);
  }

  /** The automatic save takes along what has changed in the order book. */
  keepOrders(): void {
    this.requestUrlByKey('keepOrders', {}, () => {});
  }

  /** What the reader can spend in this work. */
  getMyAccountMoney(data: object, onReply: OnReply<{ coin_count: number }>): void {
    this.requestUrlByKey('getMyAccountMoney', data, onReply);
  }

  /** What the reader owns altogether. */
  getMyTotalConsumeMoney(data: object, onReply: OnReply<{ coin2: { coin_count: number } }>): void {
    this.requestUrlByKey('getMyTotalConsumeMoney', data, onReply);
  }

  /** Opens the page where money is bought; no answer ever comes. */
  jumpPay(data: object, onReply: OnReply): void {
    this.requestUrlByKey('jumpPay', data, onReply);
  }

  getUserHavePropNum(data: { goods_id: unknown }, onReply: OnReply<OwnedGoods[]>): void {
    this.requestUrlByKey('getUserHavePropNum', data, onReply);
  }

  getUserHaveAllPropNum(data: object, onReply: OnReply<OwnedGoods[]>): void {
    this.requestUrlByKey('getUserHaveAllPropNum', data, onReply);
  }

  requestUrlByKey(key: string, data: object, onReply: OnReply<never>): void {
    this.notice({ key, data }, onReply);
  }

  dispose(): void {
    this._interFunc = undefined;
  }
}
