import type { BareElement } from './BareElement';
import type { BareHost } from './BareHost';
import { encoded, exchange } from './bareFunctions';

type Callback = (() => void) | null | undefined;
type Progress = (part: number, item?: object) => void;
type Element = BareElement | null | undefined;

/** Who reads, as his app knows him. */
export interface BareAccount {
  /** 0 for a guest. */
  uid: number;
  /** "android" or "ios" on phones. */
  platform: string;
  token: string;
  flowers: number;
  /** Whether he pays for goods; he does unless told otherwise. */
  pays?: boolean;
}

/**
 * What apps offer to the player of works in one file beside the functions that all players share:
 *
 *   host.offer(gameFunctions(host, { uid: 7, platform: 'android', token: 'secret', flowers: 20 }));
 */
export const gameFunctions = (host: BareHost, account: BareAccount) => ({
  SAL_getHTTPProtocol: () => 'http:',
  SAL_getUserData: () => ({
    uid: account.uid,
    isLogin: account.uid > 0,
    token: account.token,
    platform: account.platform,
    device: 'phone',
    channel_id: '',
    haveFlower: account.flowers,
  }),
  SAL_getGameInfo: () => ({ isPc: false, check_level: 1, gName: '', author_uname: '' }),
  SAL_Login(callback: Callback) {
    host.reply(callback);
  },
  SAL_getCurrency(callback: (flowers: number) => void) {
    host.reply(() => callback(account.flowers));
  },
  SAL_updateUserInfoCoin(callback: Callback) {
    host.reply(callback);
  },
  SAL_payMoney(
    kind: number,
    _goods: string | number,
    _options: unknown,
    _name: unknown,
    onDone: ((isPaid?: boolean) => void) | null | undefined,
  ) {
    host.reply(() => (kind === 1 ? onDone?.(account.pays ?? true) : onDone?.()));
  },
  SAL_recharge() {},
  SAL_openMenu(callback: Callback) {
    host.reply(callback);
  },
  SAL_getScreenState: () => false,
  SAL_exitOrFullScreen(_isFull: boolean) {},
  SAL_exit() {},

  /** Adds what isn't there yet. */
  SAL_setElementIndex(parent: Element, element: Element, index: number) {
    if (element?.kind) parent?.add(element, index);
  },

  /** Answers before it returns. */
  SAL_getStorage(key: string, callback: (text?: string) => void) {
    callback(host.store.get(key) ?? '');
  },
  SALlocalStorage: {
    setItem: (key: string, text: string) => void host.store.set(key, text),
    getItem: (key: string, callback: (text: string) => void) => callback(host.store.get(key) ?? ''),
  },

  /** The form of a GET joins its address. */
  SAL_request(
    url: string,
    method: string,
    type: string,
    callback: (status: number, data?: unknown) => void,
    form: unknown,
  ) {
    const { headers, body } = encoded(form, {});
    const isInAddress = method.toLowerCase() === 'get' && body;
    const address = isInAddress ? `${url}${url.includes('?') ? '&' : '?'}${body}` : url;
    const request = isInAddress ? { headers: {} } : { headers, body };
    exchange(host, { url: address, method, ...request }, type, callback);
  },

  /** An empty list is done at once. */
  SAL_preload(_canvas: Element, urls: string[], progress: Progress, _channel: number, _flag: unknown) {
    if (urls.length === 0) host.reply(() => progress?.(1));
    host.preload(urls, progress);
  },
  SAL_checkSRCPreloaded: (_canvas: Element, url: string) => host.has(url),
});
