import type { ReplyType } from '../../../host/HostApi';
import { environment } from '../config/environment';
import { HTTPURL } from '../config/HTTPURL';
import { RedirectRequestUrl } from '../config/RedirectRequestUrl';
import type { RequestCallback } from './ErrorRequest';
import { jsonp } from './jsonp';
import { NetworkMgr } from './NetworkMgr';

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
