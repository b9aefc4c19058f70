import type { OrderedGoods, SceneInterfaceFunc } from '../../SceneInterfaceFunc';
import { SALInterface } from '../../sal/SALInterface';

/** What the platform says of a request; anything else is a failure. */
export const ReplyStatus = { SUCCESS: 1, NOT_LOGGED_IN: -2 } as const;

/** Amounts are absent when the platform gives none; the status says why. */
type OnAmount = (amount: number | undefined, status: number) => void;

/** What a reader can spend. */
export interface Balance {
  /** Set apart for this work. */
  work: number;
  /** For all works; known where the first one doesn't suffice. */
  general?: number;
}

const ATTEMPTS = 4;
/** Milliseconds between two of them. */
const PAUSE = 2000;

/**
 * An order, which goes out once. When its reply gets lost, the reader's money tells whether it was taken: nobody pays
 * twice, and nobody pays for nothing.
 */
export class GoodsOrder {
  /** Orders of which nobody knows yet, by their goods. */
  private static readonly _unclear = new Map<string, GoodsOrder>();

  constructor(
    readonly goods: OrderedGoods,
    private readonly _price: number,
    private readonly _before: Balance,
    private readonly _requests: SceneInterfaceFunc,
  ) {}

  /** An earlier order of these goods, which may have been taken after all. */
  static unclearOf(goodsId: unknown): GoodsOrder | undefined {
    return GoodsOrder._unclear.get(String(goodsId));
  }

  send(done: (status: number) => void): void {
    this._requests.buyGoods(this.goods, ({ status }) => {
      if (status === ReplyStatus.SUCCESS || status === ReplyStatus.NOT_LOGGED_IN) done(status);
      else this.clarify(isPaid => done(isPaid ? ReplyStatus.SUCCESS : status));
    });
  }

  /** Says whether the reader has paid, or nothing as long as the platform can't be asked. */
  clarify(done: (isPaid?: boolean) => void, attempts = ATTEMPTS): void {
    const key = String(this.goods.goods_id);
    GoodsOrder._unclear.set(key, this);
    this._askTotal(total => {
      if (total !== undefined) {
        GoodsOrder._unclear.delete(key);
        const { work, general = 0 } = this._before;
        done(this._price > 0 && Math.round(work + general - total) >= this._price);
      } else if (attempts > 1) {
        SALInterface.SAL_setTimeout(() => this.clarify(done, attempts - 1), PAUSE);
      } else done();
    });
  }

  /** Only what was asked before the order can be compared. */
  private _askTotal(done: (total?: number) => void): void {
    askWorkBalance(this._requests, work => {
      if (work === undefined || this._before.general === undefined) done(work);
      else
        askGeneralBalance(this._requests, general =>
          done(general === undefined ? undefined : work + general),
        );
    });
  }
}

export function askWorkBalance(requests: SceneInterfaceFunc, done: OnAmount): void {
  requests.getMyAccountMoney({}, ({ status, data }) => {
    done(status === ReplyStatus.SUCCESS ? Number(data!.coin_count) : undefined, status);
  });
}

export function askGeneralBalance(requests: SceneInterfaceFunc, done: OnAmount): void {
  requests.getMyTotalConsumeMoney({}, ({ status, data }) => {
    done(status === ReplyStatus.SUCCESS ? Number(data!.coin2.coin_count) : undefined, status);
  });
}
