import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { ReplyStatus } from '../../../purchase/account';
import { fieldOf, goodsAt } from '../../../purchase/goods';
import type { OwnedGoods, Reply } from '../../../SceneInterfaceFunc';
import { BaseEvent } from '../BaseEvent';

interface QueryArguments {
  /** The key of the goods; without it all goods are meant. */
  good_id?: string | number | null;
  /** Gets the answer. */
  goods_info: string;
}

/** Stores how many of the work's goods the reader has. */
export class QueryPurchasedGoods extends BaseEvent<QueryArguments> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { good_id } = this.attribuate;
    this.lock();
    if (good_id == null || good_id === '') {
      const listAll = (all: OwnedGoods[]) => all.map(each => ({ id: each.goods_id, int1: each.using_num }));
      sceneInterfaceFunc.getUserHaveAllPropNum({}, this._store(listAll));
      return;
    }
    const goods = goodsAt(this.dataMgr, String(good_id));
    if (!goods) this.exeFinish();
    else {
      const count = ([owned]: OwnedGoods[]) => owned?.using_num ?? 0;
      sceneInterfaceFunc.getUserHavePropNum({ goods_id: fieldOf(goods, 'id') }, this._store(count));
    }
  }

  override exeFinish(): void {
    this.eventManagerT.unlock();
    super.exeFinish();
  }

  /** Without an answer the variable stays as it is. */
  private _store(answerOf: (owned: OwnedGoods[]) => unknown): (reply: Reply<OwnedGoods[]>) => void {
    return this.later(({ status, data }) => {
      if (status === ReplyStatus.SUCCESS)
        this.dataMgr.setValue(this.attribuate.goods_info, answerOf(data ?? []));
      this.exeFinish();
    });
  }
}
