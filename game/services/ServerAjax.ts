import type { ListedFile } from '../loading/fileData';
import { Configuration } from '../runtime/Config';
import { GloableData } from '../runtime/GloableData';
import { rt, type ServerTime } from '../runtime/globals';
import { host } from '../runtime/host';
import type { Allowance } from '../runtime/playTime';
import { paths } from '../runtime/ResPaths';

export type Fields = Record<string, unknown>;

/** The transport's status, 200 when all went well, and what was answered. */
type Answer<T> = (status: number, answer: T | null) => void;

const SUCCESS = 200;

/** The kind of an app, as the allowance service counts them. */
const OTHER_APP = 0;
const IOS = 1;
const ANDROID = 2;

/** Requests of the player. What an answer says of itself is read by whoever asked. */
export class ServerAjax {
  sendGetAjaxJSON<T>(
    url: string,
    success?: (answer: T) => void,
    error?: (status: number) => void,
    fields?: Fields,
  ): void {
    this._send('GET', url, success, error, fields);
  }

  sendPostJSON<T>(
    url: string,
    success?: (answer: T) => void,
    error?: (status: number) => void,
    fields?: Fields,
  ): void {
    this._send('POST', url, success, error, fields);
  }

  private _send<T>(
    method: 'GET' | 'POST',
    url: string,
    success?: (answer: T) => void,
    error?: (status: number) => void,
    fields?: Fields,
  ): void {
    const answered = (status: number, answer?: T) => {
      if (status === SUCCESS) success?.(answer as T);
      else error?.(status);
    };
    if (method === 'GET' && fields) {
      // Hosts differ in where such a form goes. An empty one still says that this may be an order.
      host.SAL_request(withQuery(url, fields), method, 'json', answered, {});
    } else {
      host.SAL_request(url, method, 'json', answered, fields);
    }
  }

  private _ask<T>(url: string, callback: Answer<T>, fields: Fields = {}): void {
    host.SAL_request(withQuery(url, fields), 'get', 'json', (status, answer) =>
      callback(status, answer ?? null),
    );
  }

  /** The work's files. */
  getMapBin(callback: Answer<{ data?: ListedFile[] }>): void {
    const { guid, ver: version, quality } = rt;
    this._ask(rt.webConfig.MAP_BIN_URL, callback, { action: 'create_bin', guid, version, quality });
  }

  getGUIDInfo(callback: Answer<{ data?: { game?: { guid: string; cur_version: string } } }>): void {
    this._ask(paths.GET_XYX_GAME_INFO, callback, { gindex: rt.gIndex });
  }

  getAddictionPreventionTime(callback: Answer<{ data?: Allowance }>): void {
    const { uid, token, platform = '' } = GloableData.getInstance().userData;
    const app = /android/i.test(platform) ? ANDROID : IOS;
    const client_type = GloableData.getInstance().isMobile() ? app : OTHER_APP;
    const fields = { gindex: rt.gIndex, uid, token, client_type };
    this._ask(rt.webConfig.GET_ADDICTION_PREVENTION_TIME, callback, fields);
  }

  /** Whether the platform has closed its players. */
  getBlockSwitch(callback: Answer<{ data?: { status?: unknown } }>): void {
    this._ask(rt.webConfig.GET_ENGINE_BLOCK_SWITCH, callback);
  }

  /** Pictures that a review has taken back; each entry ends with a digest. */
  getInvestigateImage(callback: Answer<{ data?: unknown[][] }>): void {
    const { uid } = GloableData.getInstance().userData;
    this._ask(rt.webConfig.GET_INVESTIGATE_IMAGE, callback, { gindex: rt.gIndex, version: rt.ver, uid });
  }

  getUidByToken(callback: Answer<{ status?: number; data?: { uid: string | number }[] }>): void {
    this._ask(paths.GET_UID_BY_TOKEN, callback, { token: GloableData.getInstance().userData.token });
  }

  getServerTime(callback: Answer<{ status?: number; data?: ServerTime }>): void {
    const { uid, token } = GloableData.getInstance().userData;
    this._ask(rt.webConfig.GAME_SYSTEM_TIME, callback, { action: 'get_server_time', uid, token });
  }

  /** Nobody waits for an answer. */
  submitWebLog(fields: Fields): void {
    if (Configuration.isH5) this.sendGetAjaxJSON(rt.webConfig.OWEB_LOG, undefined, undefined, fields);
  }
}

/** An address with fields behind it. */
function withQuery(url: string, fields: Fields): string {
  const query = Object.entries(fields)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value ?? ''))}`);
  return query.length ? `${url}${url.includes('?') ? '&' : '?'}${query.join('&')}` : url;
}
