import type { ReplyType } from '../../../host/HostApi';
import { environment } from '../config/environment';
import { HTTPURL } from '../config/HTTPURL';
import { RedirectRequestUrl } from '../config/RedirectRequestUrl';
import { UserMgr } from '../corePack/data/UserMgr';
import type { RequestCallback } from './ErrorRequest';
import { jsonp } from './jsonp';
import { NetworkMgr } from './NetworkMgr';

/** Milliseconds for which a reader doesn't mind that nothing happens. */
const MOMENT = 1500;

/**
 * Sends a request and answers through the callback with status and data. The form fields are the body. Without
 * `isNoLogin` the callback never hears of an answer that says that the login has expired.
 */
export function request(
  url: string,
  requestType: string,
  responseType: ReplyType | 'jsonp',
  callback?: RequestCallback | null,
  formData?: unknown,
  contentType?: string | null,
  isNoLogin = false,
  needSave = true,
): void {
  if (responseType === 'jsonp') {
    jsonp(url, callback, formData);
    return;
  }
  const manager = NetworkMgr.instance;
  manager.request(url, requestType, responseType, callback, formData, contentType, isNoLogin, needSave);
}

/** Resolves with status and data, in a list. It never rejects; without a network it waits for the repeat. */
export function asyncRequest(
  url: string,
  requestType: string,
  responseType: ReplyType,
  formData?: unknown,
): Promise<Parameters<RequestCallback>> {
  return new Promise(resolve => {
    const answered: RequestCallback = (...answer) => resolve(answer);
    NetworkMgr.instance.request(url, requestType, responseType, answered, formData);
  });
}

/**
 * Asks for what the story can do without. It stops for a moment at most: then the callback hears -1, and once more should
 * the answer come later.
 */
export function askInPassing(
  url: string,
  requestType: string,
  callBack: RequestCallback,
  formData?: unknown,
): void {
  NetworkMgr.instance.send({
    url,
    requestType,
    responseType: 'json',
    callBack,
    formData,
    isNoLogin: true,
    needSave: true,
    token: UserMgr.token,
    patience: MOMENT,
  });
}

/** Sends a record to the engine's log. */
export function sendLogData(data: unknown, callBack?: RequestCallback | null): void {
  request(environment.engineLog, 'post', 'json', callBack, data);
}

/** Takes the service addresses from the remote catalogue. */
export function requestInterface(callback: () => void): void {
  request(HTTPURL.NEQUABOOK_REQUEST_URL, 'get', 'json', (_status, answer) => {
    RedirectRequestUrl.instance.initURL(answer?.data);
    RedirectRequestUrl.instance.reset();
    callback();
  });
}

/** Calls back once the service addresses are settled: at once, unless this build asks the catalogue. */
export function refreshURLConfig(callback: () => void): void {
  if (environment.useCatalogue) requestInterface(callback);
  else callback();
}
