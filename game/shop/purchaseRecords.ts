import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { FOR_SHOP, Patience } from '../runtime/Patience';
import { shopOf } from '../runtime/scenes';

// What readers own belongs to their account. What they have used belongs to the playthrough, and is saved with it.

/** The status of a request that nobody has answered. */
const NO_ANSWER = -1;

/** As saves have them: units owned are `count` there, units used `usecount`. */
export interface SavedPurchase {
  id: number;
  count: number;
  usecount: number;
}

/** As a device may still have them: nothing writes them there any more. */
interface KeptPurchases {
  items?: unknown[];
  userFlower?: number;
}

const books = () => GloableData.getInstance();
/** No number counts as 0. */
const numberIn = (field: unknown) => int(field) || 0;

/** Older records have texts where objects belong. */
const recordIn = <T>(entry: unknown) => (typeof entry === 'string' ? JSON.parse(entry) : entry) as T;

/** Notes how many units are owned, and adds some to those used. Goods that the shop doesn't have aren't noted. */
function addMallBuyItem(itemId: number | string, max: number, userCount = 0): void {
  const data = books();
  if (!data.getItemDataById(itemId)) return;
  const id = numberIn(itemId);
  const used = data.getItemPurchaseInfoById(id)?.count ?? 0;
  data.mallBuyItem.set(id, { id, max, count: used + userCount });
}

export function userItem(itemId: number | string, userCount = 1): void {
  const purchase = books().getItemPurchaseInfoById(itemId);
  if (purchase) purchase.count += userCount;
  else addMallBuyItem(itemId, userCount, userCount);
}

// What the account has

interface OwnedGoods {
  goods_id: number | string;
  using_num: number | string;
}

/** Calls back in any case; without an answer what the device remembers has to do. */
export function loadMallAllItems(callback?: (() => void) | null): void {
  const finish = (isCounted: boolean) => {
    books().reader.isCounted = isCounted;
    setNewMallCount();
    callback?.();
  };
  let owned: OwnedGoods[] | undefined;
  const patience = new Patience(() => {
    if (owned) {
      for (const { goods_id, using_num } of owned) addMallBuyItem(goods_id, numberIn(using_num));
      finish(true);
    } else {
      host.SALlocalStorage.getItem(keptUnder(), text => {
        takeKept(text);
        finish(false);
      });
    }
  }, FOR_SHOP);
  rt.mallProxy.askAccount<OwnedGoods[]>(rt.webConfig.GET_USER_HAVE_ALL_PROP_NUM, answer => {
    owned = answer;
    patience.end();
  });
}

const keptUnder = () => `${rt.guid}_BuyItem`;

function takeKept(text: string | null | undefined): void {
  rt.tv.userFlower = 0;
  try {
    const { items = [], userFlower = 0 }: KeptPurchases = JSON.parse(text || '');
    rt.tv.userFlower = userFlower;
    for (const entry of items) {
      const { id, max } = recordIn<{ id: number; max: number }>(entry);
      addMallBuyItem(numberIn(id), numberIn(max));
    }
  } catch {
    host.SAL_log('no buy items info!!!!');
  }
}

// What the goods are called, and cost

interface ListedGoods {
  inside_id: number;
  prop_name?: string;
  prop_describe?: string;
  prop_price?: number;
}

/** Without an answer the shop closes: nobody is to buy at a price that may be wrong. */
export function loadMallItemsPrice(callback?: (() => void) | null): void {
  const { mallProxy, webConfig } = rt;
  if (!webConfig.GET_GOODS_LIST) {
    callback?.();
    return;
  }
  let answer: { data?: ListedGoods[] } | undefined;
  let failure = NO_ANSWER;
  const patience = new Patience(() => {
    if (answer) {
      if (Array.isArray(answer.data)) for (const listed of answer.data) takeListed(listed);
      callback?.();
      return;
    }
    rt.hintMessage.setHint('网络异常!');
    shopOf(rt.tv.scene)?.dispose();
    rt.sLoading?.hideMask();
    host.SAL_log(`error:${failure}`);
  }, FOR_SHOP);
  rt.serverAjax.sendGetAjaxJSON<{ data?: ListedGoods[] }>(
    webConfig.GET_GOODS_LIST,
    listed => {
      answer = listed ?? {};
      patience.end();
    },
    status => {
      failure = status;
      patience.end();
    },
    { gindex: rt.gIndex, pmode: mallProxy.pmode },
  );
}

function takeListed({ inside_id, prop_name, prop_describe, prop_price }: ListedGoods): void {
  const { gameNewMall, gameMallBin } = rt.tv;
  for (const goods of gameNewMall?.goodList.goods ?? gameMallBin?.items ?? []) {
    if (goods.itemId !== inside_id) continue;
    goods.itemName = prop_name || '';
    goods.itemDesc = prop_describe || '';
    goods.itemPrice = Number(prop_price) || 0;
  }
}

// What saves know

/** Takes up what the last loaded save had used; what is owned isn't for saves to say. */
export function setNewMallCount(): void {
  const saved = rt.tv.newMallBuyData;
  rt.tv.newMallBuyData = [];
  for (const entry of saved) {
    const { id, usecount } = recordIn<SavedPurchase>(entry);
    const purchase = books().getItemPurchaseInfoById(id);
    if (purchase) purchase.count = numberIn(usecount);
    else addMallBuyItem(id, 0, numberIn(usecount));
  }
}

/** Of the goods that the shop has; their ids needn't follow each other. */
export function getNewMallCount(): SavedPurchase[] {
  const data = books();
  return data.mallBuyItem.values
    .filter(({ id }) => data.getItemDataById(id))
    .sort((one, other) => one.id - other.id)
    .map(({ id, max, count }) => ({ id, count: numberIn(max), usecount: numberIn(count) }));
}
