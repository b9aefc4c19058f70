import { MD5 } from '../../../codec/md5';
import type { MessageCallback } from '../../../host/HostApi';
import type { IosInfo, PelBox } from '../../preview/appObjects';
import { HTTPURL } from '../config/HTTPURL';
import { NqCommon } from '../sal/NqCommon';
import { SYSInterface } from '../sal/SYSInterface';
import { upper } from '../upper';
import { request } from '../utils/request';
import { UNREACHED } from '../utils/requestStatus';
import { CoreObserver } from './CoreObserver';
import type { AccountService } from './core/cmdEvent/AccountService';
import { DataStore, type ValueRequest } from './data/DataStore';
import { ProjectMgr } from './data/ProjectMgr';
import { UserMgr } from './data/UserMgr';
import { makeRoom, refreshOwnButton } from './SceneVisit';

/** What `plat` of the host stands for. */
const WEB = 0;
const IOS = 1;
const ANDROID = 2;

const SUCCESS = 1;
const FAILURE = 0;
const NOT_LOGGED_IN = -2;

/** The system package counts in hundredths of a flower. */
const FLOWER = 100;
/** What a preview's reader owns. */
const PREVIEW_MONEY = 999999999999;

/** There is no connection. */
const LOST: Answer = { status: FAILURE, isLost: true };

/** Everything that the system package may ask for by name. */
const REQUESTS = [
  'buyGoods',
  'keepOrders',
  'getUserHaveAllPropNum',
  'getUserHavePropNum',
  'getUserHavePropNumAndTime',
  'getMyTotalConsumeMoney',
  'getMyAccountMoney',
  'getMyAccountAllMoney',
  'jumpPay',
] as const;

type RequestKey = (typeof REQUESTS)[number];
// biome-ignore lint/suspicious/noExplicitAny: each request has parameters of its own
type Parameters = Record<string, any>;

/** 1 success, -2 not logged in, anything else a failure. The data differ from request to request. */
interface Answer {
  status: number;
  msg?: string;
  // biome-ignore lint/suspicious/noExplicitAny: the system package knows the shape of each answer
  data?: any;
  /** A failure for want of a connection. */
  isLost?: boolean;
}

// biome-ignore lint/suspicious/noExplicitAny: callers expect the data of their own request
type AnswerCallback = (answer: any) => void;

/** How many of an article the reader owns. */
interface OwnedGoods {
  using_num: number;
  goods_id: number | string;
}

interface ShopEntry {
  id: number | string;
  data: OwnedGoods[];
}

/**
 * Answers the system package, whose requests name the methods: shop scenes that open and close, story values, and what
 * the reader buys and owns. In the editor's preview a shop can be tried without an account.
 */
export class SystemInterface implements AccountService {
  private static _instance?: SystemInterface;
  /** What was bought in the preview. */
  readonly cacheShopData: ShopEntry[] = [];
  private readonly _plat = platformCode();

  static get instance(): SystemInterface {
    SystemInterface._instance ??= new SystemInterface();
    return SystemInterface._instance;
  }

  get isClientPreview(): boolean {
    const source = upper.scriptDataMgr;
    return source !== undefined && source.CURRENT_PLAT === source.PLAT_CLIENTPREVIEW;
  }

  get device(): string {
    return this._plat === WEB ? 'pc' : 'app';
  }

  /** Takes a message of the system package; only an access to a story value has a result. */
  getMessage(message: unknown, callback?: AnswerCallback): unknown {
    if (message === 'show_scene') makeRoom(true);
    else if (message === 'close_scene') {
      // The scene that has opened it may need the room, too.
      makeRoom(SYSInterface.sys_hasHoverButton());
      // One that was left behind by the scene that has opened it is the last to go.
      refreshOwnButton();
    } else if (message === 'show_flower') {
      CoreObserver.instance.toast('请在Pelora平台使用鲜花', 800, 'center');
    } else if (callback) this._request(message as { key: string; data: Parameters }, callback);
    else return DataStore.instance.cultivateData(message as ValueRequest);
    return undefined;
  }

  // Requests

  buyGoods(data: Parameters, callback: AnswerCallback): void {
    if (this.isClientPreview) {
      this.pretendBuyGoods(data.goods_id, data.buy_num);
      for (const gift of [...(data.gifts_data ?? [])].reverse()) this.pretendBuyGoods(gift);
      callback(preview({ order_id: 0 }));
      return;
    }
    const { gifts_data: _, ...goods } = data;
    const order = { device: this.device, engine: 'h5', gindex: ProjectMgr.wIndex, pmode: 0, plat_id: 0 };
    const url = this.formateUrl(HTTPURL.BUY_GOODS, { ...goods, ...this._token(), ...order });
    // The empty form says that this request changes something: hosts may send others a second time.
    this._send(url, callback, undefined, {});
  }

  /** What the reader has ordered outlives the page. */
  keepOrders(): void {
    upper.saveLoad.keepOrders();
  }

  /** All that the reader owns. */
  getUserHaveAllPropNum(data: Parameters, callback: AnswerCallback): void {
    this._askForGoods(HTTPURL.GET_USER_HAVE_ALL_PROP_NUM, data, callback);
  }

  getUserHavePropNum(data: Parameters, callback: AnswerCallback): void {
    this._askForGoods(HTTPURL.GET_USER_HAVE_PROP_NUM, data, callback);
  }

  /** With the time when it expires. An answer that isn't signed for this reader is dropped. */
  getUserHavePropNumAndTime(data: Parameters, callback: AnswerCallback): void {
    if (this.isClientPreview) {
      const [owned] = this.pretendFindGoodsDataById(data.goods_id);
      callback(preview({ using_num: owned?.using_num ?? 0, expire_time: 0 }));
      return;
    }
    const sent = { ...data, ...this._token(), gindex: ProjectMgr.wIndex, pmode: 0 };
    this._ask(HTTPURL.GET_USER_HAVE_PROP_NUM_AND_TIME, sent, (answer: Answer) => {
      if (answer.status === FAILURE || isSigned(answer, data.goods_id)) callback(answer);
    });
  }

  /** All flowers of the reader. */
  getMyTotalConsumeMoney(data: Parameters, callback: AnswerCallback): void {
    if (this.isClientPreview) {
      callback(previewBalance());
      return;
    }
    if (this._plat === WEB) {
      const sent = { ...data, gindex: ProjectMgr.wIndex };
      this._ask(HTTPURL.GET_MY_TOTAL_CONSUME_MONEY, sent, callback, ({ data }) => {
        data.coin2.coin_count *= FLOWER;
      });
      return;
    }
    const sent = { ...data, ...this._token(), action: 'user_info' };
    this._askWithLogin(HTTPURL.GET_MY_TOTAL_CONSUME_MONEY_BOX, sent, callback, answer => {
      const { rest_flower } = answer.data[this._userId()];
      answer.data = { coin2: { coin_count: rest_flower * FLOWER } };
    });
  }

  /** What is set apart for this work; the service counts in the package's unit. */
  getMyAccountMoney(data: Parameters, callback: AnswerCallback): void {
    if (this.isClientPreview) callback(previewBalance());
    else {
      const sent = { ...data, ...this._token(), gindex: ProjectMgr.wIndex };
      this._ask(HTTPURL.GET_MY_ACCOUNT_MONEY, sent, callback);
    }
  }

  /** What the reader gave to this work. */
  getMyAccountAllMoney(data: Parameters, callback: AnswerCallback): void {
    if (this.isClientPreview) {
      callback(preview({ num: 0 }));
      return;
    }
    const convert = ({ data }: Answer) => {
      data.num = (data.num - data.tanhua_flower_num) * FLOWER;
    };
    const gindex = ProjectMgr.wIndex;
    if (this._plat === WEB)
      this._ask(HTTPURL.GET_MY_ACCOUNT_ALL_MONEY, { ...data, gindex }, callback, convert);
    else {
      const sent = { ...data, ...this._token(), action: 'game_flower_by_me', gindex };
      this._askWithLogin(HTTPURL.GET_MY_ACCOUNT_ALL_MONEY_BOX, sent, callback, convert);
    }
  }

  /** Opens the page where flowers are bought; there is no answer. */
  jumpPay(_data?: Parameters, _callback?: AnswerCallback): void {
    if (this.isClientPreview) return;
    try {
      if (this._plat === IOS) openIosShop();
      else if (this._plat === ANDROID) (windowInfo.pel_box as PelBox).intentToShop();
      else windowInfo.open(`${HTTPURL.PEL_HOME_URL}pay`.replace(/^\/\//, 'http://'));
    } catch (error) {
      console.error(`the page for buying flowers could not be opened: ${error}`);
    }
  }

  /** The address with the parameters as its query. */
  formateUrl(url: string, data: Parameters): string {
    const query = Object.entries(data).map(each => each.map(encodeURIComponent).join('='));
    return query.length > 0 ? `${url}?${query.join('&')}` : url;
  }

  checkLogin({ status }: Answer): void {
    if (status === NOT_LOGGED_IN) NqCommon.toLogin();
  }

  // The shop of a preview

  /** What was bought of an article; without an id, of all of them. */
  pretendFindGoodsDataById(id?: number | string | null): OwnedGoods[] {
    if (id == null) return this.cacheShopData.map(({ data }) => data[0]);
    return this.cacheShopData.find(entry => String(entry.id) === String(id))?.data ?? [];
  }

  pretendBuyGoods(id: number | string, num: number | string = 1): void {
    const [owned] = this.pretendFindGoodsDataById(id);
    if (owned) owned.using_num += Number(num);
    else this.cacheShopData.push({ id, data: [{ using_num: Number(num), goods_id: id }] });
  }

  // What the package hears of the host

  watchNqCommonMsg(type: string, callback: () => void, owner?: unknown): void {
    if (isAdvertNotice(type)) NqCommon.observer.watch(type, callback, owner);
  }

  removeNqCommonMsg(type: string, callback: () => void): void {
    if (isAdvertNotice(type)) NqCommon.observer.removeWatch(type, callback);
  }

  NqCommonwatchAd(): void {
    NqCommon.watchAd();
  }

  callLoginOnlyInterface(type: unknown, callback?: MessageCallback | null): void {
    NqCommon.callLoginOnlyInterface(type, callback);
  }

  /** The next use begins with an empty shop. */
  dispose(): void {
    if (SystemInterface._instance === this) SystemInterface._instance = undefined;
  }

  /** Only the requests of the table: a work's script must not reach anything else by its name. */
  private _request({ key, data }: { key: string; data: Parameters }, callback: AnswerCallback): void {
    if (isRequest(key)) this[key](data ?? {}, callback);
  }

  private _askForGoods(url: string, data: Parameters, callback: AnswerCallback): void {
    if (this.isClientPreview) callback(preview(this.pretendFindGoodsDataById(data.goods_id)));
    else this._ask(url, { ...data, ...this._token(), gindex: ProjectMgr.wIndex, pmode: 0 }, callback);
  }

  /** A reader without a login is led to it, and nothing is asked. */
  private _askWithLogin(
    url: string,
    data: Parameters,
    callback: AnswerCallback,
    convert: (answer: Answer) => void,
  ): void {
    if (data.token) {
      this._ask(url, data, callback, convert);
      return;
    }
    NqCommon.toLogin();
    callback({ status: NOT_LOGGED_IN });
  }

  private _ask(
    url: string,
    data: Parameters,
    callback: AnswerCallback,
    convert?: (answer: Answer) => void,
  ): void {
    this._send(this.formateUrl(url, data), callback, convert);
  }

  /** The package waits for its answer, so that a request without one is answered as a failure. */
  private _send(
    url: string,
    callback: AnswerCallback,
    convert?: (answer: Answer) => void,
    fields?: Parameters,
  ): void {
    const answered = (status: number, received?: Answer) => {
      let answer = received ?? (status === UNREACHED ? LOST : { status: FAILURE });
      this.checkLogin(answer);
      try {
        if (answer.status === SUCCESS) convert?.(answer);
      } catch {
        answer = { status: FAILURE };
      }
      callback(answer);
    };
    request(url, 'get', 'jsonp', answered, fields);
  }

  /** The apps name their reader; a page has its session. */
  private _token(): { token?: string } {
    if (this._plat === WEB) return {};
    return { token: (this._plat === IOS ? iosInfo().token : undefined) ?? UserMgr.token };
  }

  private _userId(): string {
    return (this._plat === IOS ? iosInfo().uid : windowInfo.pel_box?.GetUid()) ?? UserMgr.userId;
  }
}

function platformCode(): number {
  if (windowInfo.plat === 'ios') return IOS;
  return windowInfo.plat === 'android' ? ANDROID : WEB;
}

/** What the app tells of its reader: nothing in those that give only their version. */
function iosInfo(): IosInfo {
  const info = windowInfo.iOSinfo;
  return info && typeof info === 'object' ? info : {};
}

function openIosShop(): void {
  const handlers = windowInfo.webkit!.messageHandlers;
  const key = 'show_iOS_menuPayFlower';
  if (handlers.iOSWKMethod) handlers.iOSWKMethod.postMessage({ key, data: { land: 0 }, callBack: '' });
  else handlers[key]!.postMessage(0);
}

function isRequest(key: string): key is RequestKey {
  return REQUESTS.includes(key as RequestKey);
}

function isAdvertNotice(type: string): boolean {
  return type === 'watchAdSuccess' || type === 'watchAderror';
}

function preview(data: unknown): Answer {
  return { status: SUCCESS, msg: 'successful', data };
}

function previewBalance(): Answer {
  return preview({ coin_count: PREVIEW_MONEY, coin2: { coin_count: PREVIEW_MONEY } });
}

/** Whether the answer was made for this reader, this article and this work. */
function isSigned({ data }: Answer, goodsId: number | string): boolean {
  const inner = MD5(`${data?.expire_time || ''}${ProjectMgr.wIndex}`, 32);
  return data?.md5 === MD5(`${UserMgr.userId}${goodsId}${inner}`, 32);
}
