import { combine } from '../interpreter/operands';
import { GloableData } from '../runtime/GloableData';
import { gloableStaticData } from '../runtime/GloableStaticData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { once } from '../runtime/once';
import { FOR_SHOP, Patience } from '../runtime/Patience';
import type { Reader } from '../runtime/Reader';
import { shopOf } from '../runtime/scenes';
import type { Fields } from '../services/ServerAjax';
import { refreshShopFlower } from './books';
import { type Goods, isOffSale, offerOf } from './goods';
import { userItem } from './purchaseRecords';

const { MALL_GIFT_TYPE, MALL_STORY_TYPE, MALL_VAR_TYPE } = gloableStaticData;

/** Coins that make a flower. */
const FLOWER = 100;

interface OrderAnswer {
  /** 1 for an order that is paid. */
  status: number;
  /** What the platform has to say to the reader otherwise. */
  msg?: string;
}

export const PAID = 1;

/** Speaks with the platform for the shops, and does with goods what they're for. */
export class MallProxy {
  /** Kind of payment, as the platform counts them. */
  pmode = 0;
  /**
   * Orders without an answer, and whether the account lacks their goods, too. They may still be paid: until then no other
   * one of their readers goes out.
   */
  private readonly _open = new Map<Reader, () => boolean>();
  /** How many orders were answered, or got lost. What was asked before the last one of them may be out of date. */
  endedOrders = 0;

  /** What every request of an account carries. */
  sendObj(itemId: number | string, buy_count = 1): Fields {
    const { userData, rebate } = GloableData.getInstance();
    return {
      flower_place: 1,
      gindex: rt.gIndex,
      goods_id: itemId,
      buy_num: buy_count,
      plat_id: 0,
      open_id: '',
      uid: userData.uid,
      channel_id: '',
      channel_type: '',
      device: userData.device,
      engine: 'H5',
      pmode: this.pmode,
      token: userData.token,
      rebate,
    };
  }

  /** Asks about the reader's account. Without a good answer there is nothing; left players get none. */
  askAccount<T>(address: string, callback: (data: T | undefined) => void): void {
    const { tv } = rt;
    const { reader } = GloableData.getInstance();
    const answered = (answer?: { status?: number; data?: T }) => {
      if (rt.tv !== tv) return;
      // Somebody else reads by now: these are the former reader's things.
      if (GloableData.getInstance().reader !== reader) this.askAccount(address, callback);
      else callback((answer?.status === 1 && answer.data) || undefined);
    };
    rt.serverAjax.sendGetAjaxJSON(address, answered, () => answered(), this.sendObj(''));
  }

  /** The flowers that are set apart for this work. */
  getMyMoney(callback?: (balance: number, used?: number) => void): void {
    this.askAccount<{ coin_count?: number }>(rt.webConfig.GET_MY_MONEY, data => {
      callback?.(Math.floor(Number(data?.coin_count) / FLOWER) || 0, 0);
    });
  }

  // Orders

  /**
   * Orders goods for whoever is logged in; a guest is asked to do so first. The busy cover lies over everything from
   * the moment when the order goes out: whoever asked for it takes the cover away.
   */
  sendCreateOrder(
    itemId: number | string,
    buy_count: number,
    callback: (answer: OrderAnswer) => void,
    failed?: () => void,
  ): void {
    const { tv } = rt;
    // What the reader has agreed to, whatever the goods cost by the time when it's ordered.
    const price = (GloableData.getInstance().getItemDataById(itemId)?.itemPrice ?? 0) * buy_count;
    const order = () => this._order({ ...this.sendObj(itemId, buy_count), price }, callback, failed);
    if (GloableData.getInstance().userData.isLogin) {
      order();
      return;
    }
    const loggedIn = once(() => {
      if (rt.tv !== tv) return; // the player has been left
      rt.account.refreshUserData();
      if (GloableData.getInstance().userData.isLogin) order();
    });
    host.SAL_Login(loggedIn);
  }

  private _order(fields: Fields, callback: (answer: OrderAnswer) => void, failed?: () => void): void {
    const { tv, sLoading } = rt;
    const { reader } = GloableData.getInstance();
    sLoading?.showMask();
    if (this._open.get(reader)?.()) {
      failed?.();
      return;
    }
    const itemId = int(fields.goods_id);
    const ownedBefore = reader.owned(itemId);
    const isOpen = () => reader.owned(itemId) <= ownedBefore;
    this._open.set(reader, isOpen);
    /** Goods that come after their reader has gone wait on his account. */
    const isHere = () => rt.tv === tv && GloableData.getInstance().reader === reader;
    let answer: OrderAnswer | undefined;
    const patience = new Patience(() => {
      if (!isHere()) sLoading?.hideMask();
      else if (answer) callback(answer);
      else failed?.();
    }, FOR_SHOP);
    const answered = once((given?: OrderAnswer) => {
      if (this._open.get(reader) === isOpen) this._open.delete(reader);
      this.endedOrders++;
      if (given) this.refreshMallData();
      answer = given;
      if (!patience.isOver) patience.end();
      // What is paid is handed out, however late that's told.
      else if (given?.status === PAID && isHere()) callback(given);
    });
    rt.serverAjax.sendGetAjaxJSON<OrderAnswer>(
      rt.webConfig.GET_MALL_BUY_ITEM_ORDER_V2,
      answered,
      () => answered(),
      fields,
    );
  }

  /** Has the app count and show the reader's coins anew. */
  refreshMallData(): void {
    host.SAL_updateUserInfoCoin();
  }

  /** Orders goods and uses them, or uses what the reader has. */
  useItem(itemId: number | string, buyCount: number, isBuy = true, callback?: () => void): void {
    const goods = GloableData.getInstance().getItemDataById(itemId);
    if (!goods || isOffSale(goods)) return;
    if (goods.itemType === MALL_VAR_TYPE && offerOf(goods) === 'owned') return;
    if (isBuy) {
      this._buyAndUse(goods, buyCount, callback);
      return;
    }
    this._use(goods, buyCount, content => this.useItem(content, 1, false));
    shopOf(rt.tv.scene)?.updateItem();
  }

  private _buyAndUse({ itemId }: Goods, buyCount: number, callback?: () => void): void {
    const refused = (message: string) => {
      rt.sLoading?.hideMask();
      rt.hintMessage.setHint(message);
    };
    this.sendCreateOrder(
      itemId,
      buyCount,
      ({ status, msg }) => {
        if (status !== PAID) {
          refused(msg ?? '');
          return;
        }
        this.useItem(itemId, buyCount, false);
        rt.tv.getFlower(balance => {
          refreshShopFlower(balance);
          callback?.();
        });
      },
      () => refused('网络异常!'),
    );
  }

  // What goods do

  /** Uses units of goods, whoever paid for them. */
  useItemOnly(itemId: number | string, buyCount: number): void {
    const goods = GloableData.getInstance().getItemDataById(itemId);
    if (goods) this._use(goods, buyCount, content => this.useItemOnly(content, 1));
  }

  /** Bundles hand out what is in them, but no other bundles. */
  private _use(goods: Goods, buyCount: number, useContent: (id: number) => void): void {
    const { itemId, itemType, itemAttribute } = goods;
    if (itemType === MALL_VAR_TYPE) this.useVarItem(itemId, buyCount);
    if (itemType === MALL_STORY_TYPE || itemType === MALL_GIFT_TYPE) userItem(itemId);
    if (itemType !== MALL_GIFT_TYPE) return;
    for (const id of itemAttribute.split(',')) {
      const content = GloableData.getInstance().getItemDataById(int(id));
      if (content && content.itemType !== MALL_GIFT_TYPE) useContent(content.itemId);
    }
  }

  useVarItem(itemId: number | string, buyCount: number): void {
    userItem(itemId, buyCount);
    const goods = GloableData.getInstance().getItemDataById(itemId);
    if (goods) this.addAttributeByItem(goods, buyCount);
  }

  /** Changes the story's values, as often as units are used. */
  addAttributeByItem(item: Goods, count = 1): void {
    if (isOffSale(item) || item.itemType !== MALL_VAR_TYPE) return;
    const { vars } = rt.tv.system;
    for (let unit = 0; unit < count; unit++) {
      for (const { arrributeId, operator, varValue } of item.itemAttributes)
        vars.setVar(arrributeId, combine(vars.getVar(arrributeId), operator, varValue));
    }
  }
}
