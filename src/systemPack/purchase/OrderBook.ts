import { ProjectMgr } from '../../engine/corePack/data/ProjectMgr';
import { wallTime } from '../../engine/sal/wallTime';
import type { OrderedGoods, SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { DataManager } from '../systemData/DataManager';
import { GoodsOrder, type OrderRecord } from './GoodsOrder';
import { changeBy, type Gains, gainsOfSaves } from './goods';

/**
 * The reader's orders, until their goods are among the values of his automatic save. Saves carry along what their values
 * don't have: no scene that closes, no other story and no end of the page costs him what he has paid for.
 */
export class OrderBook {
  private static _instance?: OrderBook;
  private _orders: GoodsOrder[] = [];
  /** Those whose goods the story has; the automatic save is older. */
  private readonly _given = new Set<GoodsOrder>();

  static get instance(): OrderBook {
    OrderBook._instance ??= new OrderBook();
    return OrderBook._instance;
  }

  /** Notes an order before it goes out. The reader has `owned` of the goods. */
  add(goods: OrderedGoods, owned: number, gains: Gains, requests: SceneInterfaceFunc): GoodsOrder {
    // Scripts may order twice in a frame.
    const time = Math.max(wallTime(), 1 + (this._orders.at(-1)?.record.time ?? 0));
    const order = this._add({ time, work: ProjectMgr.wIndex, goods, owned, gains }, requests);
    requests.keepOrders();
    return order;
  }

  /** An earlier order of these goods: nobody knows yet whether it was taken, or nobody has got what it brought. */
  openOf(goodsId: unknown): GoodsOrder | undefined {
    return this._open.find(({ record }) => String(record.goods.goods_id) === String(goodsId));
  }

  find(time: number): GoodsOrder | undefined {
    return this._orders.find(({ record }) => record.time === time);
  }

  /** The goods of a paid order go into the story, by whoever has ordered them, unless they are there. */
  give(order: GoodsOrder, requests: SceneInterfaceFunc, handOut: (gains: Gains) => void): void {
    if (this._given.has(order)) return;
    this._give(order, handOut);
    requests.keepOrders();
  }

  /** Gives the story what is paid and came to nobody; false when there is nothing. */
  handOut(requests: SceneInterfaceFunc): boolean {
    const paid = this._open.filter(({ isPaid }) => isPaid);
    const story = new DataManager({ sceneInterfaceFunc: requests });
    for (const order of paid) this._give(order, gains => changeBy(gains, story));
    return paid.length > 0;
  }

  /** What a new save takes along beside the values of this moment. */
  save(isAutoSave: boolean): OrderRecord[] | undefined {
    if (!isAutoSave) {
      return recordsOf(this._open)?.map(record => ({ ...record, gains: gainsOfSaves(record.gains) }));
    }
    this._orders = this._orders.filter(order => !this._given.has(order));
    this._given.clear();
    return recordsOf(this._open);
  }

  /** What the last automatic save takes along beside its older values. */
  get sinceAutoSave(): OrderRecord[] | undefined {
    return recordsOf(this._orders.filter(isOfThisWork));
  }

  /** The story goes back to the values of a save, which lack what these have brought. */
  restore(records: OrderRecord[], requests: SceneInterfaceFunc): void {
    for (const record of records) {
      const known = this.find(record.time);
      if (known) this._given.delete(known);
      else this._add(record, requests).resume();
    }
  }

  private get _open(): GoodsOrder[] {
    return this._orders.filter(
      order => isOfThisWork(order) && order.isPaid !== false && !this._given.has(order),
    );
  }

  private _give(order: GoodsOrder, handOut: (gains: Gains) => void): void {
    const { record } = order;
    this._given.add(order);
    handOut(record.gains);
    record.gains = gainsOfSaves(record.gains);
  }

  private _add(record: OrderRecord, requests: SceneInterfaceFunc): GoodsOrder {
    const order = new GoodsOrder(record, requests, () => {
      if (!order.isPaid) this._orders = this._orders.filter(each => each !== order);
      requests.keepOrders();
    });
    this._orders.push(order);
    return order;
  }
}

/** Nothing where there is none: few saves have any. */
function recordsOf(orders: GoodsOrder[]): OrderRecord[] | undefined {
  return orders.length > 0 ? orders.map(({ record }) => ({ ...record })) : undefined;
}

/** The page may have gone on to another work. */
const isOfThisWork = ({ record }: GoodsOrder): boolean => record.work === ProjectMgr.wIndex;
