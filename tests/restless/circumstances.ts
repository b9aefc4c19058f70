import type { IosMessage, PelBox } from '../../src/preview/appObjects';
import { tokenOf } from '../kit/fakeReader';
import type { WorkOptions } from '../kit/WorkReader';
import type { Chance } from '../stories/Chance';

export interface Size {
  width: number;
  height: number;
}

/** On what and where somebody reads. */
export interface Circumstances {
  name: string;
  options: WorkOptions;
  size: Size;
  /** Of a screen that is turned on the way. */
  turnsTo?: Size;
}

const PHONE = { width: 270, height: 480 };
const TALL_PHONE = { width: 270, height: 585 };
const TABLET = { width: 384, height: 512 };
const TOKEN = tokenOf('7');
/** Milliseconds until pictures come. */
const DELAYS = [0, 0, 100, 400, 3000];

/** An app that does all that it's asked for, but for guests there is no login. */
const app: PelBox = {
  openAndroidFun: (_action, reply) => windowInfo[reply]?.(0, 1),
  jumpAndroidController() {},
  openEndingShare: (_record, reply) => windowInfo[reply]?.(0),
  openEndingComment: reply => windowInfo[reply]?.(1),
  GetToken: () => '',
  GetUid: () => '',
  GetChapterId: () => '',
  GetProjectId: () => '',
  getPreviewData: () => '',
  intentToShop() {},
};

/** The same for iOS: whatever it's asked for has been done. */
const webkit = {
  messageHandlers: {
    iOSWKMethod: {
      postMessage(message: unknown) {
        const { key, callBack } = message as IosMessage;
        if (key !== 'openLogin') queueMicrotask(() => windowInfo[callBack]?.({ status: 1 }));
      },
    },
  },
};

/** What the app around the player brings along. */
const APPS = { h5: {}, android: { pel_box: app }, ios: { iOSinfo: {}, webkit } };

export function circumstancesOf(chance: Chance): Circumstances {
  const size = chance.oneOf([PHONE, PHONE, TALL_PHONE, TABLET]);
  const plat = chance.oneOf(['h5', 'h5', 'android', 'ios'] as const);
  const isOnWorkPage = chance.once(3);
  const isGuest = isOnWorkPage && chance.once(4);
  const pictureDelay = chance.oneOf(DELAYS);
  const other = chance.oneOf([PHONE, TALL_PHONE, TABLET]);
  const turnsTo = chance.once(3) && other !== size ? other : undefined;
  const place = isOnWorkPage ? ` on the work's own page${isGuest ? ', as a guest' : ''}` : '';
  const turn = turnsTo ? `, turned to ${turnsTo.width} × ${turnsTo.height}` : '';
  return {
    name: `${plat}${place}, ${size.width} × ${size.height}${turn}, pictures after ${pictureDelay} ms`,
    size,
    options: {
      ...size,
      windowInfo: { plat, ...APPS[plat] },
      isOnWorkPage,
      startData: { token: isGuest || !isOnWorkPage ? '' : TOKEN },
      pictureDelay,
      drawsOnDemand: true,
    },
    turnsTo,
  };
}
