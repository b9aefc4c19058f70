import { GloableData } from './GloableData';
import { rt, type ServerTime } from './globals';
import { host } from './host';
import { int } from './int';
import { type Scene, scenes } from './scenes';

const NO_ALLOWANCE = '获取防沉迷时间失败！';

/** How long a reader may play, as the service answers it. */
export interface Allowance {
  /** Shown in the panel that ends the play. */
  alert_msg: string;
  /** Server time at which the allowance begins anew. */
  next_time: number | string;
  /** Seconds. */
  play_time?: number | string;
  real_name: number | string;
  real_age: number | string;
}

/**
 * Asks for the reader's allowance; `failed` runs when there is nobody to ask it for. Whoever has taken his place when the
 * answer comes has been asked for by himself.
 */
export function refreshAddictionPreventionTime(
  callback: (status: number, answer: { data?: Allowance } | null) => void,
  failed?: () => void,
): void {
  const data = GloableData.getInstance();
  const { reader } = data;
  const uid = int(data.userData.uid);
  const ask = () =>
    rt.serverAjax.getAddictionPreventionTime((status, answer) => {
      if (data.reader === reader) callback(status, answer);
    });
  if (uid > 0) ask();
  else if (uid <= 0 && data.isMobile()) rt.countServer.getUidByToken(ask, failed);
  else {
    if (Number.isNaN(uid)) host.SAL_log("can't get user data");
    failed?.();
  }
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

export function updateAddictionPreventionTime(data: Allowance): void {
  rt.addictionPreventionMsg = data.alert_msg;
  rt.addictionPreventionResetTime = numberOf(data.next_time);
  rt.addictionPreventionSurplusTime = numberOf(data.play_time);
  rt.addictionPreventionUserInfo = { userRealName: data.real_name, userRealAge: data.real_age };
  countAnew();
  if (rt.addictionPreventionSurplusTime) rt.addictionPreventionFlag = false;
}

function numberOf(given: number | string | undefined): number | undefined {
  const number = int(given);
  return Number.isNaN(number) ? undefined : number;
}

function countAnew(): void {
  rt.countServer.cumulativeEffectiveTime = 0;
  rt.isLimitReached = false;
}

/** Runs every second, for the life of the page: moves the server's clock on and heeds the allowance. */
export function maintainingTime(): void {
  if (rt.serverTime && rt.serverTime !== -1) tick(rt.serverTime);
  if (!rt.tv || rt.isLeaving) return;
  const allowance = rt.addictionPreventionSurplusTime;
  if (allowance === undefined) return;
  if (!rt.isLimitReached && allowance > 0 && rt.countServer.cumulativeEffectiveTime >= allowance) {
    rt.isLimitReached = true;
    if (rt.tv.scene.kind === 'SStart') rt.tv.scene.dispose();
    activateAddictionPrevention();
  } else if (allowance === 0 && rt.tv.scene.kind !== 'SSavefile') {
    // The panel itself offers the save screen.
    activateAddictionPrevention();
  }
}

function tick(time: ServerTime): void {
  time.timestramp++;
  const now = new Date(time.timestramp * 1000);
  time.second = now.getSeconds();
  time.minute = now.getMinutes();
  time.hour = now.getHours();
  time.day = now.getDate();
  time.week = now.getDay();
  time.month = now.getMonth() + 1;
  time.year = now.getFullYear();
  if (!rt.tv || rt.addictionPreventionResetTime !== time.timestramp) return;
  getAddictionTime();
  rt.addictionPreventionFlag = false;
  countAnew();
}

/** Opens the panel that ends the play, over the present scene. */
function activateAddictionPrevention(): void {
  const covered: Scene = rt.tv.scene;
  if (covered.kind === 'SAddictionPrevention') return;
  rt.tv.scene = limitPanel(Boolean(rt.tv.storyList?.currentStory?.event), covered);
  rt.addictionPreventionFlag = true;
}

/** A panel with what the service has said; it offers to save when there's something to save. */
export function limitPanel(canSave: boolean, covered?: Scene): Scene {
  const nameButton = Number(rt.addictionPreventionUserInfo?.userRealName) === 0 ? 1 : 2;
  return new scenes.SAddictionPrevention(rt.addictionPreventionMsg, canSave, nameButton, covered);
}
