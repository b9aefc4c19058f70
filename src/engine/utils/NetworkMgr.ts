import type { ReplyType } from '../../../host/HostApi';
import { ERRORCODE } from '../config/ERRORCODE';
import { environment } from '../config/environment';
import { HTTPURL } from '../config/HTTPURL';
import { DataObserver } from '../corePack/data/DataObserver';
import { UserMgr } from '../corePack/data/UserMgr';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import { ErrorRequest, LATE, type RequestCallback, type SentRequest } from './ErrorRequest';
import { UNREACHED } from './requestStatus';

/** Message codes with which the services answer to an expired login. */
const EXPIRED_CODES = [3700, 3050];

/** Milliseconds in which reports are answered, and what the story can do without. */
export const SHORT_PATIENCE = 5000;

/** An address without its query, which may hold a token. */
const withoutQuery = (url: string): string => url.split('?')[0];

/**
 * Sends the engine's requests and looks at every answer before the caller does: an expired login asks for a new
 * one, and a request that finds no answer is announced, and sent again until it has one.
 */
export class NetworkMgr {
  private static _instance: NetworkMgr | null = null;

  /** Carries "errorrequest", "successequest" and "slownetwork". */
  readonly observe = new DataObserver();
  /** Those that somebody waits for and that were lost at least once. */
  private readonly _lost = new WeakMap<SentRequest, ErrorRequest>();

  /** The one manager of the engine. */
  static get instance(): NetworkMgr {
    if (!NetworkMgr._instance) {
      NetworkMgr._instance = new NetworkMgr();
      upper.networkMgr = NetworkMgr._instance;
    }
    return NetworkMgr._instance;
  }

  /**
   * Reports, and what the story can do without: nobody inspects the answers, and a failure doesn't bother the reader.
   */
  get noCheckUrl(): readonly string[] {
    const { ADD_OPUS_NODE, ADD_READ_GAME, GET_DEFAULT_ROLE, ROLES_CARD_JSON } = HTTPURL;
    const { UPLOAD_REDN_EX_OPTION, UPLOAD_REDN_TIME_WORD } = HTTPURL;
    const { engineLog } = environment;
    return [
      engineLog,
      ADD_READ_GAME,
      UPLOAD_REDN_EX_OPTION,
      UPLOAD_REDN_TIME_WORD,
      ADD_OPUS_NODE,
      GET_DEFAULT_ROLE,
      ROLES_CARD_JSON,
    ];
  }

  request(
    url: string,
    requestType: string,
    responseType: ReplyType,
    callBack?: RequestCallback | null,
    formData?: unknown,
    contentType?: string | null,
    isNoLogin = false,
    needSave = false,
  ): void {
    const { token } = UserMgr;
    this.send({
      url,
      requestType,
      responseType,
      callBack,
      formData,
      contentType,
      isNoLogin,
      needSave,
      token,
    });
  }

  /** Each sending is answered or lost once; what is lost may be answered all the same. */
  send(request: SentRequest): void {
    const { url, requestType, responseType, formData, contentType, needSave } = request;
    const headers = contentType ? { 'Content-Type': contentType } : undefined;
    const patience = this._patienceOf(request) ?? this._lost.get(request)?.patience ?? LATE;
    let isLost = false;
    const lose = (isLate: boolean, answer: Parameters<RequestCallback>): void => {
      if (!isLost) this._lose(request, isLate, answer);
      isLost = true;
    };
    const timer = SALInterface.SAL_setTimeout(() => lose(true, [UNREACHED]), patience);
    const receive: RequestCallback = (...answer) => {
      SALInterface.SAL_clearTimeout(timer);
      if (answer[0] === UNREACHED) lose(false, answer);
      else this._receive(request, answer);
    };
    SALInterface.SAL_request(url, requestType, responseType, receive, formData, headers, needSave);
  }

  watchErrorRequest(callback: (request: ErrorRequest) => void): void {
    this.observe.watch('errorrequest', callback);
  }

  watchRestartSuccessRequest(callback: (request: ErrorRequest) => void): void {
    this.observe.watch('successequest', callback);
  }

  watchSlowNetWork(callback: (key: number | string, state: unknown) => void): void {
    this.observe.watch('slownetwork', callback);
  }

  /** The key names what is loading; state 0 says that it has ended, any other that it takes long. */
  sendSlowNetWork(key: number | string, state: unknown): void {
    this.observe.notice('slownetwork', key, state);
  }

  /** Announces a lost request. */
  pushStack(request: ErrorRequest): void {
    this.observe.notice('errorrequest', request);
  }

  removeAllWatch(): void {
    this.observe.removeAllWatch();
  }

  /** Whoever needn't wait hears of the loss, and so does the story, whose files are asked for by whoever needs them. */
  private _lose(request: SentRequest, isLate: boolean, answer: Parameters<RequestCallback>): void {
    const isFile = request.url.includes('.bin');
    if (this._patienceOf(request) !== undefined || (isFile && !isLate)) {
      this._receive(request, answer);
      return;
    }
    const lost = this._lost.get(request) ?? new ErrorRequest(this, request);
    if (!lost.isOpen) return;
    this._lost.set(request, lost);
    lost.lose();
    this.pushStack(lost);
  }

  private _receive(request: SentRequest, answer: Parameters<RequestCallback>): void {
    const { url, callBack } = request;
    const [status, data] = answer;
    const endpoint = withoutQuery(url);
    const lost = this._lost.get(request);
    if (lost && !lost.isOpen) return;
    lost?.end(status);

    if (status === 200 && EXPIRED_CODES.includes(Number.parseInt(data?.message?.code, 10))) {
      this._endLogin(request.token);
      if (request.isNoLogin) callBack?.(...answer);
    } else if (status === 200 && !data?.message && this._answersWithMessage(endpoint)) {
      console.error(`unreadable answer of ${endpoint}`);
      callBack?.(200, ERRORCODE.SYSTEM_ERROR);
    } else {
      callBack?.(...answer);
    }
  }

  private _patienceOf({ url, patience }: SentRequest): number | undefined {
    return patience ?? (this.noCheckUrl.includes(withoutQuery(url)) ? SHORT_PATIENCE : undefined);
  }

  /**
   * Several requests may come back with the same expired token, and the reader may have logged in again since:
   * only the first answer about the current token counts.
   */
  private _endLogin(token: string): void {
    if (!token || token !== UserMgr.token) return;
    if (!UserMgr.behindTokens.includes(token)) UserMgr.behindTokens.push(token);
    UserMgr.clearToken();
    NqCommon.notifyLogin();
  }

  private _answersWithMessage(endpoint: string): boolean {
    const { GET_OPUS_OPTION_PERCENTAGE, ADD_INFO, FIND_INFO_LIST } = HTTPURL;
    return [GET_OPUS_OPTION_PERCENTAGE, ADD_INFO, FIND_INFO_LIST].includes(endpoint);
  }
}
