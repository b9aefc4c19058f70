import { fileListFato } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { once } from '../runtime/once';
import { shopOf } from '../runtime/scenes';
import { refreshAccount, refreshItemStatus, refreshShopInfo } from './books';
import { type Goods, itemCost, offerOf, unitsLeft } from './goods';
import { PAID } from './MallProxy';

/** What the app is asked to have paid: goods, not flowers. */
const GOODS = 1;

const UNREACHABLE = '网络异常!';

const readerNow = () => GloableData.getInstance().reader;

/** A tap on the button of goods. Guests log in first, and tap again when they see what they own. */
export function buyAction(itemData: Goods): void {
  const data = GloableData.getInstance();
  if (!data.userData.isLogin) logIn();
  else if (data.isMobile() && itemCost(itemData) > 0) payOnPhone(itemData);
  else shopOf(rt.tv.scene)?.showItemDetail(itemData, true);
}

function logIn(): void {
  const { tv } = rt;
  host.SAL_Login(() => {
    if (rt.tv !== tv) return; // the player has been left
    rt.account.refreshUserData();
    if (GloableData.getInstance().userData.isLogin) refreshAccount();
  });
}

/** While an account is out of reach its shop shows prices also at what the reader owns: no app is to have that paid again. */
function payOnPhone(goods: Goods): void {
  if (readerNow().isCounted) {
    mobileProceedCreatOrder(goods, 1);
    return;
  }
  askAccount(() => {
    shopOf(rt.tv.scene)?.updateItem();
    if (!readerNow().isCounted) refused(UNREACHABLE);
    else if (offerOf(goods) === 'buy') mobileProceedCreatOrder(goods, 1);
  });
}

/**
 * Has goods paid: by the app on phones, elsewhere with flowers. Nothing is paid by whoever has used more of them than
 * `usedBefore`, when he saw the price: a slow order has brought them.
 */
export function proceedCreateOrder(itemID: number | string, count: number, usedBefore?: number): void {
  const data = GloableData.getInstance();
  const goods = data.getItemDataById(itemID);
  if (!goods) return;
  if (data.isMobile()) mobileProceedCreatOrder(goods, count);
  else if (data.userData.isLogin) orderWhatIsMissing(goods, count, usedBefore);
  else logIn();
}

/**
 * Asks what the account has. Goods stay there when their reader goes meanwhile; nothing is ordered for an account that
 * can't be asked.
 */
function askAccount(answered: () => void): void {
  const reader = readerNow();
  rt.sLoading?.showMask();
  refreshItemStatus(() => {
    if (readerNow() === reader) answered();
    else rt.sLoading?.hideMask();
  });
}

function refused(message = ''): void {
  rt.sLoading?.hideMask();
  rt.hintMessage.setHint(message);
}

/**
 * The reader may have bought the same in another tab, or in an order whose answer got lost. One that was only slow may end
 * while his account is asked: then he has got what he wants by now, or the account has to be asked again.
 */
function orderWhatIsMissing(goods: Goods, count: number, usedBefore = readerNow().used(goods.itemId)): void {
  const { endedOrders } = rt.mallProxy;
  askAccount(() => {
    const offer = offerOf(goods);
    if (readerNow().used(goods.itemId) !== usedBefore) rt.sLoading?.hideMask();
    else if (!readerNow().isCounted) refused(UNREACHABLE);
    else if (offer === 'use' && count <= unitsLeft(goods)) handOut(goods, count);
    else if (offer !== 'use' && offer !== 'buy') refreshShopInfo();
    else if (rt.mallProxy.endedOrders !== endedOrders) orderWhatIsMissing(goods, count, usedBefore);
    else order(goods, count);
  });
}

function order(goods: Goods, count: number): void {
  const reader = readerNow();
  const ids = [goods.itemId, ...goods.itemAttribute.split(',').map(int)];
  const used = () => ids.reduce((sum, id) => sum + reader.used(id), 0);
  const [ownedBefore, usedBefore] = [reader.owned(goods.itemId), used()];
  /** A late answer may tell of what the reader has found on his account meanwhile, and used: the rest is there, too. */
  const bought = () => {
    if (used() === usedBefore) handOut(goods, count);
    else rt.sLoading?.hideMask();
  };
  rt.mallProxy.sendCreateOrder(
    goods.itemId,
    count,
    ({ status, msg }) => (status === PAID ? askAccount(bought) : refused(msg)),
    // An order whose answer got lost may be paid: the account knows.
    () => askAccount(() => (reader.owned(goods.itemId) > ownedBefore ? bought() : refused(UNREACHABLE))),
  );
}

/** Whoever has left the shop gets what he has paid for all the same, and hears of it if he has come back. */
function handOut({ itemId }: Goods, count: number): void {
  const shop = shopOf(rt.tv.scene);
  if (shop) shop.successPurchase(itemId, count);
  else rt.mallProxy.useItemOnly(itemId, count);
  rt.sLoading?.hideMask();
}

/** Milliseconds until the app's own screen lies over the shop and takes the taps. */
const APP_OPENS = 1000;
/** When the app was last asked; 0 once it has answered. */
let askedAppAt = 0;

/** The app has goods paid, and tells whether they are. Each order hears one answer, however often the app repeats it. */
function mobileProceedCreatOrder(itemData: Goods, count: number): void {
  const askedAt = host.SAL_wallTime();
  if (Math.abs(askedAt - askedAppAt) < APP_OPENS) return;
  askedAppAt = askedAt;
  const { tv } = rt;
  const reader = readerNow();
  const { itemId: actionID, itemName: name, itemPrice: price, itemPic } = itemData;
  const gaveFlowers = GloableData.getInstance().getFlower();
  const description = JSON.stringify({ actionID, name, price, actionNum: count, gaveFlowers });
  const imgUrl = fileListFato(`Graphics/UI/${itemPic}`);
  const onAnswer = once((isPaid?: boolean) => {
    if (askedAppAt === askedAt) askedAppAt = 0;
    if (!isPaid || rt.tv !== tv) return;
    rt.account.refreshUserData();
    // Somebody else may read by now.
    if (readerNow() === reader) rt.mallProxy.useItemOnly(actionID, 1);
    if (shopOf(tv.scene)) refreshShopInfo();
  });
  host.SAL_payMoney(GOODS, description, { imgUrl }, null, onAnswer);
}
