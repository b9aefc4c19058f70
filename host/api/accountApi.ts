/*
 * Turns the device's optional functions into the account calls of the host API. The two record
 * calls lay the device's fields over constant defaults and return at once. Requests go through
 * `askDevice`, which makes a missing function, a throw and a rejection all come back as
 * `undefined`, so the code after each `await` still reaches the callback.
 */
import type { Host } from '../Host';
import type { HostApi, HostGameInfo, HostUser, PaymentKind } from '../HostApi';
import type { Device } from '../Machine';
import { askDevice } from './askDevice';

export type AccountApi = Pick<
  HostApi,
  | 'SAL_getUserData'
  | 'SAL_getGameInfo'
  | 'SAL_Login'
  | 'SAL_payMoney'
  | 'SAL_recharge'
  | 'SAL_updateUserInfoCoin'
  | 'SAL_openMenu'
  | 'SAL_exitOrFullScreen'
  | 'SAL_getScreenState'
  | 'SAL_exit'
>;

/**
 * The one kind whose callback carries a result; the others go to `topUp` and call back without
 * arguments.
 */
const GOODS: PaymentKind = 1;

const GUEST: HostUser = {
  uid: 0,
  isLogin: false,
  token: '',
  platform: 'h5',
  userName: '',
  totalFlower: 0,
  haveFlower: 0,
  channel_id: '',
  device: '',
};

const REVIEWED_WORK: HostGameInfo = { isPc: true, check_level: 1, gName: '', author_uname: '' };

/** The reader's account and purse, and the app's own screens. Whoever waits for one of them is always answered. */
export function accountApi({ machine }: Host): AccountApi {
  const { device } = machine;
  const ask = <T>(what: keyof Device, question: () => Promise<T> | T) => askDevice(machine, what, question);

  return {
    // New records each time: players write to theirs.
    SAL_getUserData: () => ({ ...GUEST, ...device.user?.() }),
    SAL_getGameInfo: () => ({ ...REVIEWED_WORK, ...device.gameInfo?.() }),

    SAL_Login: async callback => {
      await ask('login', () => device.login?.());
      callback?.();
    },
    SAL_payMoney: async (kind, goods, options, _name, onDone) => {
      if (kind === GOODS) {
        const paid = await ask('payGoods', () => device.payGoods?.(String(goods), options?.imgUrl ?? ''));
        // Compared with `true` because a missing or failed app gives `undefined`, which has to
        // reach the caller as `false`.
        onDone?.(paid === true);
        return;
      }
      await ask('topUp', () => device.topUp?.());
      onDone?.();
    },
    // Nobody waits here, so the promise is let go; `askDevice` has already caught what the device
    // throws. `void` keeps the promise from the caller.
    SAL_recharge: () => void ask('topUp', () => device.topUp?.()),
    SAL_updateUserInfoCoin: async callback => {
      await ask('refreshFlowers', () => device.refreshFlowers?.());
      callback?.();
    },

    SAL_openMenu: async callback => {
      await ask('openMenu', () => device.openMenu?.());
      callback?.();
    },
    SAL_exitOrFullScreen: fullScreen => void ask('setFullScreen', () => device.setFullScreen?.(fullScreen)),
    SAL_getScreenState: () => device.isFullScreen?.() ?? false,
    SAL_exit: () => void ask('exit', () => device.exit?.()),
  };
}
