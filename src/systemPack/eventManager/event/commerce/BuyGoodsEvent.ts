import type { ScriptOwner } from '../../../interface/CultivateInterface';
import {
  changeBy,
  contentsOf,
  type Effect,
  fieldOf,
  type Gains,
  gainsOf,
  goodsAt,
  onSale,
} from '../../../purchase/goods';
import { type Buyer, Purchase, Result, type ResultCode } from '../../../purchase/Purchase';
import { upper } from '../../../upper';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../../Operate';
import { BaseEvent, type EventSave } from '../BaseEvent';

interface BuyArguments {
  /** The key of the goods. */
  good_info: string;
  good_num: SceneOperand;
  /** Gets a `Result`. */
  ret: string;
}

/** Sells goods of the work to the reader; the script waits for the end of the purchase. */
export class BuyGoodsEvent extends BaseEvent<BuyArguments> implements Buyer {
  private _purchase?: Purchase;
  private _result?: ResultCode;

  override exe(owner: ScriptOwner): void {
    const { good_info, good_num } = this.attribuate;
    const goods = goodsAt(this.dataMgr, good_info);
    if (!goods) {
      this.end(Result.CANCELLED);
      return;
    }
    const count = SystemDataOperate.getDataVar(good_num, this.dataMgr, owner.sceneInterfaceFunc);
    const buy = ([num]: unknown[]) => this._buy(goods, num, owner);
    whenKnown(this, [count], buy, () => this.end(Result.FAILED));
  }

  override exeFinish(): void {
    this._purchase?.close();
    upper.mainManager?.closeLoading();
    this.eventManagerT.unlock();
    super.exeFinish();
  }

  override reset(): void {
    this._purchase?.close();
    this._purchase = undefined;
    this._result = undefined;
    super.reset();
  }

  /** Until there is an order, the reader is asked again after a load. */
  override save(): EventSave | undefined {
    const { _result: result } = this;
    if (result !== undefined) return { result };
    const order = this._purchase?.orderTime;
    return order === undefined ? undefined : { order };
  }

  override resume({ order, result = Result.BOUGHT }: EventSave, owner: ScriptOwner): void {
    this.lock();
    // An order that nobody knows any more has brought its goods before the save was made.
    if (order !== undefined) this._purchase = Purchase.resume(this, order, owner.sceneInterfaceFunc);
    if (!this._purchase) this.end(result);
  }

  decide(result: ResultCode): void {
    this._result = result;
  }

  end(result: ResultCode): void {
    this.dataMgr.setValue(this.attribuate.ret, result);
    this.exeFinish();
  }

  take(gains: Gains): void {
    changeBy(gains, this.dataMgr);
  }

  /** Those of the goods that are on sale. */
  getOnGoodsId(ids: unknown[]): unknown[] {
    return onSale(ids, this.dataMgr).map(([id]) => id);
  }

  private _buy(goods: object, count: unknown, owner: ScriptOwner): void {
    const price = Number(fieldOf(goods, 'int2')) * Number(count);
    if (Number.isNaN(price)) {
      this.end(Result.FAILED);
      return;
    }
    this.lock();
    const gifts_data = this.getOnGoodsId(contentsOf(goods));
    const ordered = { goods_id: fieldOf(goods, 'id'), buy_num: count, gifts_data, price };
    const { effects, times } = gainsOf(goods, Number(count), this.dataMgr);
    const gains = { effects: effects.map(effect => this._inStory(effect, owner)), times };
    this._purchase = new Purchase(this, ordered, gains, owner.sceneInterfaceFunc);
    this._purchase.begin();
  }

  /** The goods may come when the scene has gone: what it shares with the story is known by the story's name. */
  private _inStory(effect: Effect, owner: ScriptOwner): Effect {
    const { dataMgr } = this;
    const key = dataMgr.cheakBineText(effect.str1);
    const isScenes = dataMgr === owner._dataManager;
    return { ...effect, str1: (isScenes && owner.cheackRootKey?.(key)) || key };
  }
}
