import { OContainer } from '../display/OContainer';
import { CHPLockErrorMessageView } from '../overlays/CHPLockErrorMessageView';
import { refreshAccount } from '../shop/books';
import { GloableData } from './GloableData';
import { rt } from './globals';
import { shopOf } from './scenes';
import { type TextSpeed, textSpeeds } from './textSpeeds';
import { networkIsBack } from './Wanted';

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

/** What the reader owns counts again once his account has been asked. */
export function WebUserLoginOut(): void {
  if (!rt.tv) return; // the next start looks who reads
  const isAnother = rt.account.refreshUserData();
  if (!rt.tv.system) return;
  GloableData.getInstance().clearUserMax();
  if (!isAnother && shopOf(rt.tv.scene)) refreshAccount();
}

export function WebUserLoginIn(): void {
  WebUserLoginOut();
}

/** The network has gone, or come back. */
export function setWindowLine(online: boolean): void {
  rt.offline = !online;
  if (online) networkIsBack();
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
  if (!rt.tv) return;
  rt.account.refreshUserData();
  rt.account.refreshCurScene();
}

/** The page's own object for its readers, where it has one. */
declare global {
  var PelWeb: { getInstance(): { sendReWidFlower(): void; webInit(a: null, b: null): void } } | undefined;
}

/** Another reader has come, or the same one with more flowers. */
export function WebUserChangeData(): void {
  const isChanged = rt.tv && rt.account.refreshUserData();
  const web = globalThis.PelWeb?.getInstance();
  web?.sendReWidFlower();
  web?.webInit(null, null);
  if (isChanged || !rt.tv?.system) return;
  rt.tv.system.varsEx.flushExData();
  rt.account.bringThings();
}

export function WebFontSpeedControl(speed: string): void {
  const data = GloableData.getInstance();
  if (Object.hasOwn(textSpeeds, speed)) data.talkSpeedType = textSpeeds[speed as TextSpeed];
}
