import type { OrderedGoods, SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { type Root, upper } from '../upper';
import { askGeneralBalance, askOwned, askWorkBalance, ReplyStatus } from './account';
import { firstAnswer } from './firstAnswer';
import type { GoodsOrder } from './GoodsOrder';
import type { Gains } from './goods';
import { OrderBook } from './OrderBook';

export const Result = { CANCELLED: -1, FAILED: 0, BOUGHT: 1 } as const;
export type ResultCode = (typeof Result)[keyof typeof Result];

/** The script that buys. */
export interface Buyer {
  readonly eventManagerT: { readonly hasLiveOwner: boolean };
  /** What an answer does, as long as the script waits for it. */
  later<Answer extends unknown[]>(act: (...answer: Answer) => void): (...answer: Answer) => void;
  take(gains: Gains): void;
  /** The result is known; the reader only hears of it before the script goes on. */
  decide(result: ResultCode): void;
  end(result: ResultCode): void;
}

/**
 * A purchase, from the tap to the goods that the reader keeps, however he pays. Until he has agreed it belongs to its
 * scene, and ends with it. Once there is an order, that one sees to the goods; see `OrderBook`.
 */
export class Purchase {
  private static readonly _open = new Set<Purchase>();
  /** Once there is one. */
  private _sent?: GoodsOrder;
  private readonly _scripts: Buyer['eventManagerT'];

  /** Whether a scene waits for the end of one. */
  static get isUnderWay(): boolean {
    for (const purchase of Purchase._open) if (!purchase._scripts.hasLiveOwner) purchase.close();
    return Purchase._open.size > 0;
  }

  constructor(
    private readonly _buyer: Buyer,
    private readonly _goods: OrderedGoods,
    private readonly _gains: Gains,
    private readonly _requests: SceneInterfaceFunc,
  ) {
    this._scripts = _buyer.eventManagerT;
  }

  begin(): void {
    Purchase._open.add(this);
    upper.mainManager?.showLoading();
    const earlier = this._earlier;
    const goOn = () => this._goOnFrom(this._earlier);
    if (earlier) this._await(answered => earlier.clarify(answered, 1), goOn);
    else this._askForMoney();
  }

  /** Goes on after a load, if there still is an order to wait for. */
  static resume(buyer: Buyer, orderTime: number, requests: SceneInterfaceFunc): Purchase | undefined {
    const order = OrderBook.instance.find(orderTime);
    if (!order) return undefined;
    const { goods, gains } = order.record;
    const purchase = new Purchase(buyer, goods, gains, requests);
    Purchase._open.add(purchase);
    purchase._sent = order;
    upper.mainManager?.showLoading();
    purchase._await(
      answered => order.clarify(answered),
      () => purchase._goOnFrom(order),
    );
    return purchase;
  }

  /** When the order was made, by which a save finds it again. */
  get orderTime(): number | undefined {
    return this._sent?.record.time;
  }

  /** Nobody waits for it any more. */
  close(): void {
    Purchase._open.delete(this);
  }

  /** An order of the same goods that came to nobody. */
  private get _earlier(): GoodsOrder | undefined {
    return OrderBook.instance.openOf(this._goods.goods_id);
  }

  /** The reader gets what he has paid for already. As long as nobody knows whether he has, he pays no more. */
  private _goOnFrom(earlier?: GoodsOrder): void {
    if (earlier?.isPaid) this._bought(earlier);
    else if (earlier) this._failed();
    else this._askForMoney();
  }

  /** Goes on when the reader can pay, and agrees to it where the work's own balance doesn't suffice. */
  private _askForMoney(): void {
    const { price } = this._goods;
    const onWork = (work: number | undefined, status: number) => {
      if (work === undefined) this._failed(status);
      else if (work >= price) this._order();
      else {
        const onGeneral = (general: number | undefined, status: number) => {
          if (general === undefined) this._failed(status);
          else this._askReader(price - work, general);
        };
        this._await(answered => askGeneralBalance(this._requests, answered), onGeneral);
      }
    };
    this._await(answered => askWorkBalance(this._requests, answered), onWork);
  }

  /** The reader agrees to pay what is missing out of his other money, or goes to buy some. */
  private _askReader(missing: number, general: number): void {
    const dialogs = this._dialogs;
    const cancel = this._buyer.later(() => this._buyer.end(Result.CANCELLED));
    if (general >= missing) {
      const agreed = this._buyer.later(() => {
        upper.mainManager?.showLoading();
        this._order();
      });
      dialogs?.showNeedMoreMoneyView(missing, general, agreed, cancel);
      return;
    }
    const fillUp = this._buyer.later(() => {
      this._requests.jumpPay({}, () => {});
      this._buyer.end(Result.CANCELLED);
    });
    dialogs?.showBuyMoneyTipView(missing, general, fillUp, cancel);
  }

  private _order(): void {
    const { _goods: goods, _requests: requests } = this;
    const onOwned = (owned: number | undefined, status: number) => {
      if (owned === undefined) this._failed(status);
      else this._send(OrderBook.instance.add(goods, owned, this._gains, requests));
    };
    this._await(answered => askOwned(requests, goods.goods_id, answered), onOwned);
  }

  private _send(order: GoodsOrder): void {
    this._sent = order;
    const onStatus = (status: number) => {
      if (status === ReplyStatus.SUCCESS) this._bought(order);
      else this._failed(status);
    };
    this._await(answered => order.send(answered), onStatus);
  }

  private _bought(order: GoodsOrder): void {
    OrderBook.instance.give(order, this._requests, gains => this._buyer.take(gains));
    this._buyer.decide(Result.BOUGHT);
    const end = this._buyer.later(() => this._buyer.end(Result.BOUGHT));
    this._dialogs?.showBuySuccessTip(end);
  }

  /** A reader without a login has been led to it; any other failure is told. */
  private _failed(status: number = ReplyStatus.FAILED): void {
    const end = this._buyer.later(() => this._buyer.end(Result.FAILED));
    this._buyer.decide(Result.FAILED);
    if (status === ReplyStatus.NOT_LOGGED_IN) end();
    else this._dialogs?.showBuySuccessTip(end, '购买失败');
  }

  /** It's the reader's turn: nothing is loading while he reads. */
  private get _dialogs(): Root['buyTipView'] {
    upper.mainManager?.closeLoading();
    return upper.mainManager?.buyTipView;
  }

  /** Hears one answer. Without any the reader is told after a while that it has failed, and goes on. */
  private _await<Answer extends unknown[]>(
    ask: (answered: (...answer: Answer) => void) => void,
    act: (...answer: Answer) => void,
  ): void {
    const [onAnswer, giveUp] = [this._buyer.later(act), this._buyer.later(() => this._failed())];
    const hear = (...answer: Answer) => {
      if (!this._scripts.hasLiveOwner) upper.mainManager?.closeLoading();
      onAnswer(...answer);
    };
    firstAnswer(ask, hear, giveUp);
  }
}
