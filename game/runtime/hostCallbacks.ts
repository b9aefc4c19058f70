import { OContainer } from '../display/OContainer';
import { CHPLockErrorMessageView } from '../overlays/CHPLockErrorMessageView';
import { changeFileData } from '../services/changeFileData';
import { refreshAccount } from '../shop/books';
import { refreshCurScene, refreshGameInfo, refreshSaves, refreshUserData } from './account';
import { GloableData } from './GloableData';
import { gloableStaticData } from './GloableStaticData';
import { rt } from './globals';
import { shopOf } from './scenes';

const PAYMENT_LEVEL = 9000;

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

/** The page's own object for its readers, where it has one. */
declare global {
  var PelWeb: { getInstance(): { sendReWidFlower(): void; webInit(a: null, b: null): void } } | undefined;
}

/** Another reader has come, or the same one with more flowers. */
export function WebUserChangeData(): void {
  refreshUserData();
  const web = globalThis.PelWeb?.getInstance();
  web?.sendReWidFlower();
  web?.webInit(null, null);
  refreshGameInfo();
  const { tv } = rt;
  if (!tv?.system) return;
  changeFileData();
  rt.operationFrame.loadShot();
  tv.system.varsEx.loadExData(() => {
    if (rt.tv !== tv) return; // the player has been left
    // A shop shows more of the reader than his flowers.
    if (shopOf(tv.scene)) refreshAccount();
    else tv.getFlower(refreshCurScene);
  });
  refreshSaves();
}

export function WebFontSpeedControl(speed: string): void {
  const { DRAW_SPEED_TYPE_LOW, DRAW_SPEED_TYPE_CENTER, DRAW_SPEED_TYPE_FAST } = gloableStaticData;
  const speeds = new Map([
    ['low', DRAW_SPEED_TYPE_LOW],
    ['center', DRAW_SPEED_TYPE_CENTER],
    ['fast', DRAW_SPEED_TYPE_FAST],
  ]);
  const data = GloableData.getInstance();
  data.talkSpeedType = speeds.get(speed) ?? data.talkSpeedType;
}
