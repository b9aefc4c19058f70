import { refreshShopFlower } from '../shop/books';
import { GloableData } from './GloableData';
import { rt } from './globals';
import { host } from './host';
import { getAddictionTime } from './playTime';
import { sceneOf, shopOf } from './scenes';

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
