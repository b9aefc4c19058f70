/*
 * Asks the platform what the reader owns and writes the answer into the variable that the script
 * names. A key of goods gives a count, no key gives a list of ids with their counts. Both ways
 * share one asking step, which locks the script until a reply, or the lack of one, releases it.
 */
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { ReplyStatus } from '../../../purchase/account';
import { firstAnswer } from '../../../purchase/firstAnswer';
import { fieldOf, goodsAt } from '../../../purchase/goods';
import type { OwnedGoods, Reply } from '../../../SceneInterfaceFunc';
import { BaseEvent } from '../BaseEvent';

interface QueryArguments {
  /** The key of the goods; without it all goods are meant. */
  good_id?: string | number | null;
  /** Gets the answer. */
  goods_info: string;
}

type OnReply = (reply: Reply<OwnedGoods[]>) => void;

/** Stores how many of the work's goods the reader has. */
export class QueryPurchasedGoods extends BaseEvent<QueryArguments> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    const { good_id } = this.attribuate;
    if (good_id == null || good_id === '') {
      const listAll = (all: OwnedGoods[]) => all.map(each => ({ id: each.goods_id, int1: each.using_num }));
      this._ask(answered => sceneInterfaceFunc.getUserHaveAllPropNum({}, answered), listAll);
      return;
    }
    const goods = goodsAt(this.dataMgr, String(good_id));
    // A key that leads to no goods ends the event without a request or a lock, and the variable
    // keeps its value.
    if (!goods) {
      this.exeFinish();
      return;
    }
    const goods_id = fieldOf(goods, 'id');
    // An empty list is an answer too: the reader has none, so the variable becomes 0.
    const count = ([owned]: OwnedGoods[]) => owned?.using_num ?? 0;
    this._ask(answered => sceneInterfaceFunc.getUserHavePropNum({ goods_id }, answered), count);
  }

  /** Without an answer the variable stays as it is. */
  private _ask(send: (answered: OnReply) => void, resultOf: (owned: OwnedGoods[]) => unknown): void {
    this.lock();
    const act = this.later(({ status, data }: Reply<OwnedGoods[]>) => {
      if (status === ReplyStatus.SUCCESS)
        this.dataMgr.setValue(this.attribuate.goods_info, resultOf(data ?? []));
      this.release();
    });
    firstAnswer(
      send,
      act,
      this.later(() => this.release()),
    );
  }
}
