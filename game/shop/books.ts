import { rt } from '../runtime/globals';
import { shopOf } from '../runtime/scenes';
import { loadMallAllItems, loadMallItemsPrice } from './purchaseRecords';

export function refreshShopFlower(balance?: number): void {
  if (balance) rt.tv.flowerMallHua = balance;
  shopOf(rt.tv.scene)?.resetFlowerNumberText();
}

/** What the reader owns, and his flowers. Calls back in any case. */
export function refreshItemStatus(callback?: () => void): void {
  loadMallAllItems(() =>
    rt.tv?.getFlower(balance => {
      refreshShopFlower(balance);
      callback?.();
    }),
  );
}

function refreshItemPrice(callback: () => void): void {
  loadMallItemsPrice(callback);
}

/** All that a shop shows. It asks before it has become the scene, and the reader may leave it before all has come. */
export function refreshShopInfo(shop = shopOf(rt.tv.scene)): void {
  rt.sLoading?.showMask();
  refreshItemPrice(() => refreshAccount(shop));
}

/** What the reader's account has, as far as a shop shows it. */
export function refreshAccount(shop = shopOf(rt.tv.scene)): void {
  rt.sLoading?.showMask();
  refreshItemStatus(() => {
    if (shop && rt.tv.scene === shop) shop.updateItem();
    rt.sLoading?.hideMask();
  });
}
