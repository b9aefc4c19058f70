import { OContainer } from '../display/OContainer';
import { CHPLockErrorMessageView } from '../overlays/CHPLockErrorMessageView';
import { type Goods, unitsLeft } from '../shop/goods';
import { loadMallAllItems, loadMallItemsPrice } from '../shop/purchaseRecords';
import { GloableData } from './GloableData';
import { rt } from './globals';
import { host } from './host';
import { type Allowance, refreshAddictionPreventionTime, updateAddictionPreventionTime } from './playTime';
import { paths } from './ResPaths';
import { sceneOf, shopOf } from './scenes';

const PAYMENT_LEVEL = 9000;
const NO_ALLOWANCE = '获取防沉迷时间失败！';

// What the page calls

export function setUserInfo(openId: string): void {
  rt.userId = openId;
}

/** Runs when the reader has left through the player's own button. */
export function setExitGameCallback(callback: () => void): void {
  rt.exitGameCallback = callback;
}

export function WebAudioControl(muted: boolean): void {
  rt.silence = muted;
  rt.oaudio?.silenceAudio(muted);
}

/** Nothing that one reader keeps may get to the next. */
export function WebUserLoginOut(): void {
  refreshUserData();
  refreshGameInfo();
  if (!rt.tv?.system) return;
  GloableData.getInstance().clearUserMax();
  if (shopOf(rt.tv.scene)) refreshAccount();
}

export function WebUserLoginIn(): void {
  WebUserLoginOut();
}

/** The network has gone, or come back. */
export function setWindowLine(online: boolean): void {
  rt.offline = !online;
  rt.errorMessageView?.dispose();
  rt.errorMessageView = online || !rt.tv ? null : new CHPLockErrorMessageView();
}

export function refreshFlower(): void {
  rt.mallProxy.getMyMoney(() => {});
}

let payments: OContainer | null = null;

/** The place for a payment panel, which pages fill. */
export function showPaySendUI(type: number): void {
  payments?.dispose();
  payments = new OContainer(rt.gGameWidth, rt.gGameHeight);
  payments.tag = type;
  payments.parent = rt.g;
  payments.setIndex(PAYMENT_LEVEL);
}

/** The reader has bought flowers. */
export function clientRefreshFlower(): void {
  refreshUserData();
  refreshCurScene();
}

// What the player's own parts share

/** Whoever was here before keeps what he has changed, then the record is the new reader's, and all that is kept for him. */
export function refreshUserData(): void {
  const data = GloableData.getInstance();
  const { uid } = data.userData;
  const values = rt.tv?.system?.varsEx;
  values?.flushExData();
  data.userData = host.SAL_getUserData();
  if (!values || uid === data.userData.uid) return;
  refreshGameInfo();
  values.clearData();
  values.loadExData();
  refreshSaves();
}

/** A screen of saves shows those of the present reader. */
export function refreshSaves(): void {
  const data = GloableData.getInstance();
  const saves = sceneOf(rt.tv.scene, 'SSavefile');
  if (!saves) return;
  rt.operationFrame.loadShot();
  saves.cloudData = {};
  if (rt.firstSave) data.isCloud = data.userData.isLogin;
  if (data.isCloud && data.userData.isLogin) saves.clickCloud();
  else saves.clickLocal();
}

export function refreshGameInfo(): void {
  const data = GloableData.getInstance();
  data.gameInfo = host.SAL_getGameInfo();
  data.savekey = `save${rt.guid}${data.userData.uid || 0}`;
}

export function refreshCurScene(): void {
  if (shopOf(rt.tv?.scene)) refreshShopFlower();
  const screen = sceneOf(rt.tv?.scene, 'SCUI');
  if (!screen || screen.isLeaving) return;
  const { CUIFromIndex } = rt.tv;
  screen.dispose();
  screen.Build(CUIFromIndex);
}

export function refreshAfterLogin(): void {
  const { uid } = GloableData.getInstance().userData;
  refreshUserData();
  if (uid !== GloableData.getInstance().userData.uid) getAddictionTime();
}

/** How long the reader may play. */
export function getAddictionTime(): void {
  refreshAddictionPreventionTime(updateAddictionTimeCallBack, () => rt.hintMessage?.setHint(NO_ALLOWANCE));
}

function updateAddictionTimeCallBack(
  status: number | string,
  answer: { data?: Allowance } | null,
  callback?: () => void,
): void {
  if (Number(status) === 200 && answer?.data) updateAddictionPreventionTime(answer.data);
  else rt.hintMessage?.setHint(NO_ALLOWANCE);
  callback?.();
}

export function setGameCoverURL(): void {
  rt.gameCover = `${paths.M_IMG_SERVER_URL_TITLE}/${rt.guid}_${rt.ver}.jpg`;
}

// The shop's books

export function refreshShopFlower(balance?: number): void {
  if (balance) rt.tv.flowerMallHua = balance;
  shopOf(rt.tv.scene)?.resetFlowerNumberText();
}

/** What the reader owns, and his flowers. */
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

/** Nothing while the reader owns a unit that he hasn't used. */
export function itemCost(goods: Goods): number {
  return unitsLeft(goods) > 0 ? 0 : goods.itemPrice;
}
