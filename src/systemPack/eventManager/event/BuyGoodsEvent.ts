import type { ConstantRow } from '../../../engine/corePack/file/systemDocument';
import type { ScriptOwner } from '../../interface/CultivateInterface';
import { SceneData } from '../../SceneData';
import type { SceneInterfaceFunc } from '../../SceneInterfaceFunc';
import { DataManager } from '../../systemData/DataManager';
import { Tools } from '../../tool/Tools';
import { upper } from '../../upper';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../Operate';
import { BaseEvent } from './BaseEvent';
import { askGeneralBalance, askWorkBalance, type Balance, GoodsOrder, ReplyStatus } from './GoodsOrder';
import { fieldOf, goodsAt } from './goods';

interface BuyArguments {
  /** The key of the goods. */
  good_info: string;
  good_num: SceneOperand;
  /** Gets a `Result`. */
  ret: string;
}

const Result = { CANCELLED: -1, FAILED: 0, BOUGHT: 1 } as const;
type ResultCode = (typeof Result)[keyof typeof Result];

const Kind = { VALUES: 2, GIFT_BAG: 3 } as const;
const ON_SALE = 1;

/** What buying does to a variable. */
interface Effect {
  /** The variable's key. */
  str1: string;
  /** 0 adds, 1 subtracts, 2 multiplies, 3 divides, 4 sets, 6 takes the remainder. */
  int1: number;
  int2: number;
}

interface Purchase {
  goods: object;
  price: number;
  /** The work's goods. */
  table?: ConstantRow[];
  requests: SceneInterfaceFunc;
}

/** Sells goods of the work to the reader, who is asked wherever money of other works is needed. */
export class BuyGoodsEvent extends BaseEvent<BuyArguments> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { good_info, good_num } = this.attribuate;
    const goods = goodsAt(this.dataMgr, good_info);
    if (!goods) {
      this._end(Result.CANCELLED);
      return;
    }
    const count = SystemDataOperate.getDataVar(good_num, this.dataMgr, sceneInterfaceFunc);
    const buy = ([num]: unknown[]) => this._buy(goods, num, sceneInterfaceFunc);
    whenKnown(this, [count], buy, () => this._end(Result.FAILED));
  }

  override exeFinish(): void {
    upper.mainManager?.closeLoading();
    this.eventManagerT.unlock();
    super.exeFinish();
  }

  setType(result: ResultCode): void {
    this.dataMgr.setValue(this.attribuate.ret, result);
  }

  /** Those of the goods that are on sale. */
  getOnGoodsId(ids: unknown[], table = goodsTable()): unknown[] {
    return onSale(ids, table).map(([id]) => id);
  }

  /** Buying a gift bag does what its goods do. */
  findGoodsEevents(ids: unknown[], table = goodsTable(), store: DataManager = this.dataMgr): void {
    for (const [, goods] of onSale(ids, table)) {
      if (Number(fieldOf(goods, 'int1')) === Kind.VALUES) this.runSuccessEvents(effectsOf(goods), store);
    }
  }

  runSuccessEvents(effects: Effect[], store: DataManager = this.dataMgr): void {
    for (const { str1, int1, int2 } of effects) {
      try {
        store.setValue(str1, changed(Number(store.getValue(str1)), Number(int1), Number(int2)));
      } catch (error) {
        // The reader has paid for the others, too.
        console.error(`bought goods can't change "${str1}"`, error);
      }
    }
  }

  private _buy(goods: object, count: unknown, requests: SceneInterfaceFunc): void {
    const id = fieldOf(goods, 'id');
    const table = goodsTable();
    const purchase = { goods, price: Number(fieldOf(goods, 'int2')) * Number(count), table, requests };
    if (Number.isNaN(purchase.price)) {
      this._end(Result.FAILED);
      return;
    }
    this.lock();
    upper.mainManager?.showLoading();
    const gifts = isBag(goods) ? this.getOnGoodsId(listIn(goods, 'list1'), table) : [];
    const order = (before: Balance) => {
      const ordered = { goods_id: id, buy_num: count, gifts_data: gifts };
      this._order(new GoodsOrder(ordered, purchase.price, before, requests), purchase);
    };
    const earlier = GoodsOrder.unclearOf(id);
    if (!earlier) {
      this._askForMoney(purchase, order);
      return;
    }
    const onClear = this._late((isPaid?: boolean) => {
      if (isPaid) this._bought(earlier, purchase);
      else if (isPaid === false) this._askForMoney(purchase, order);
      else this._failed();
    });
    earlier.clarify(onClear, 1);
  }

  /** Goes on when the reader can pay, and agrees to it where the work's own balance doesn't suffice. */
  private _askForMoney({ price, requests }: Purchase, order: (before: Balance) => void): void {
    const onGeneral = (work: number) =>
      this._late((general: number | undefined, status: number) => {
        const dialogs = upper.mainManager?.buyTipView;
        const cancel = this._late(() => this._end(Result.CANCELLED));
        if (general === undefined) this._failed(status);
        else if (work + general >= price) {
          const agreed = this._late(() => order({ work, general }));
          dialogs?.showNeedMoreMoneyView(price - work, general, agreed, cancel);
        } else {
          const fillUp = this._late(() => {
            requests.jumpPay({}, () => {});
            this._end(Result.CANCELLED);
          });
          dialogs?.showBuyMoneyTipView(price - work, general, fillUp, cancel);
        }
      });
    const onWork = this._late((work: number | undefined, status: number) => {
      if (work === undefined) this._failed(status);
      else if (work >= price) order({ work });
      else askGeneralBalance(requests, onGeneral(work));
    });
    askWorkBalance(requests, onWork);
  }

  private _order(order: GoodsOrder, purchase: Purchase): void {
    let isHeard = false;
    const onReply = this._late((status: number) => {
      isHeard = true;
      if (status === ReplyStatus.SUCCESS) this._bought(order, purchase);
      else this._failed(status);
    });
    order.send(status => {
      onReply(status);
      // The scene has gone meanwhile; what the reader has paid for changes the story all the same.
      if (!isHeard && status === ReplyStatus.SUCCESS) {
        this._apply(order, purchase, new DataManager({ sceneInterfaceFunc: purchase.requests }));
      }
    });
  }

  private _bought(order: GoodsOrder, purchase: Purchase): void {
    this._apply(order, purchase, this.dataMgr);
    upper.mainManager?.buyTipView?.showBuySuccessTip(this._late(() => this._end(Result.BOUGHT)));
  }

  private _apply({ goods: { buy_num } }: GoodsOrder, { goods, table }: Purchase, store: DataManager): void {
    if (isBag(goods)) this.findGoodsEevents(listIn(goods, 'list1'), table, store);
    else if (Number(fieldOf(goods, 'int1')) === Kind.VALUES) {
      for (let unit = 0; unit < Number(buy_num); unit++) this.runSuccessEvents(effectsOf(goods), store);
    }
  }

  /** A reader without a login has been led to it; any other failure is told. */
  private _failed(status = 0): void {
    const end = () => this._end(Result.FAILED);
    if (status === ReplyStatus.NOT_LOGGED_IN) end();
    else upper.mainManager?.buyTipView?.showBuySuccessTip(this._late(end), '购买失败');
  }

  private _end(result: ResultCode): void {
    this.setType(result);
    this.exeFinish();
  }

  /** For a scene that has gone meanwhile an answer takes only the overlay away. */
  private _late<Answer extends unknown[]>(act: (...answer: Answer) => void): (...answer: Answer) => void {
    const { eventManagerT } = this;
    const onAnswer = this.later(act);
    return (...answer) => {
      if (!eventManagerT.hasLiveOwner) upper.mainManager?.closeLoading();
      onAnswer(...answer);
    };
  }
}

function goodsTable(): ConstantRow[] | undefined {
  const libraries = SceneData.getConstantData();
  return Array.isArray(libraries) ? libraries[0]?.data : undefined;
}

/** The goods with these ids that are on sale, in the order of the table; one that is listed twice comes twice. */
function onSale(ids: unknown[], table: ConstantRow[] = []): [id: unknown, goods: object][] {
  return table
    .filter(({ data }) => Number(fieldOf(data, 'int3')) === ON_SALE)
    .flatMap(({ ID, data }) => {
      const listed = ids.filter(id => String(id) === String(ID));
      return listed.map((id): [unknown, object] => [id, data]);
    });
}

function isBag(goods: object): boolean {
  return Number(fieldOf(goods, 'int1')) === Kind.GIFT_BAG;
}

function effectsOf(goods: object): Effect[] {
  return listIn(goods, 'list2') as Effect[];
}

/** A list that goods hold as its JSON text. */
function listIn(goods: object, field: string): unknown[] {
  const list = Tools.readJson<unknown>(fieldOf(goods, field), []);
  return Array.isArray(list) ? list : [];
}

function changed(value: number, operation: number, operand: number): number {
  switch (operation) {
    case 0:
      return value + operand;
    case 1:
      return value - operand;
    case 2:
      return value * operand;
    case 3:
      return value / operand;
    case 4:
      return operand;
    case 6:
      return value % operand;
    default:
      return value;
  }
}
