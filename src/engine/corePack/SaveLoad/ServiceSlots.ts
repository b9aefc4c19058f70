import type { ReplyType } from '../../../../host/HostApi';
import { HTTPURL } from '../../config/HTTPURL';
import { NqCommon } from '../../sal/NqCommon';
import { wallTime } from '../../sal/wallTime';
import { NetworkMgr } from '../../utils/NetworkMgr';
import { isDone } from '../../utils/requestStatus';
import { ProjectMgr } from '../data/ProjectMgr';
import { UserMgr } from '../data/UserMgr';
import type { SaveRecord } from './SaveRecord';
import { isPacked, unpackJson } from './SlotCodec';
import { contentOf, isRecord, type SlotContent, type SlotStore, type Slots } from './SlotStore';

interface ServiceMessage {
  code?: number | string;
  msg?: string;
}

interface Answer<T> {
  isOk?: boolean;
  data?: T | null;
  message?: ServiceMessage;
}

/** A save of the service before this one. */
interface OldItem {
  content: string;
  /** Its slot. */
  save_index: number;
}

const MISSING = 404;
/** The service wants a reader who is logged in. */
const LOGIN_NEEDED = 3050;

/** Milliseconds after which an answer counts as lost: what the reader saves next waits for it. */
const PATIENCE = 30_000;

/** The slot file of a reader on the platform's save service. It stays his when another one logs in meanwhile. */
export class ServiceSlots implements SlotStore {
  private readonly _token = UserMgr.token;
  private readonly _uid = UserMgr.userId;
  private readonly _projectId = ProjectMgr.projectId;

  /** What the player does by itself asks nobody to log in. */
  constructor(private readonly _isAutomatic: boolean) {}

  async read(): Promise<SlotContent | null> {
    // The service takes these values as they are.
    const reader = `token=${this._token}&uid=${this._uid}`;
    const path = await this._ask<string>(`${HTTPURL.FIND_INFO_LIST}?${reader}&projectId=${this._projectId}`);
    if (!path) {
      const items = await this._ask<OldItem[]>(
        `${HTTPURL.FIND_INFO_LIST_OLD}?${reader}&wIndex=${this._projectId}`,
      );
      return items?.length ? { UserSave: slotsOf(items) } : null;
    }
    // Caches on the way may have the file as it was before the last bookmark.
    const address = `${HTTPURL.CDN_URL}${path}?version=${wallTime()}`;
    const [status, reply] = await this._send(address, 'get', 'text');
    if (status === MISSING) return null;
    const text = String(reply ?? '');
    const content = contentOf(text);
    // One that is empty or damaged has no slots, but only the reader himself writes over it.
    const isFile = content || (!this._isAutomatic && (!text || isPacked(text)));
    // A network's login page, or a server's excuse, says nothing of what he has kept.
    if (!isDone(status) || !isFile) throw { code: status, msg: 'the slot file could not be fetched' };
    return content;
  }

  async write(fileStr: string): Promise<void> {
    const form = { uid: this._uid, token: this._token, projectId: this._projectId, fileStr };
    await this._ask(HTTPURL.ADD_INFO, form);
  }

  /** Fails with the service's message. */
  private async _ask<T>(url: string, form?: object): Promise<T | null | undefined> {
    const [status, data] = await this._send(url, form ? 'post' : 'get', 'json', form);
    const { isOk, data: found, message = { code: status } } = (data ?? {}) as Answer<T>;
    if (isOk) return found;
    // A reader whose login has expired was asked already.
    const isGuest = !this._token && Number(message.code) === LOGIN_NEEDED;
    if (isGuest && !this._isAutomatic) NqCommon.notifyLogin('登录后使用书签功能。');
    throw message;
  }

  /** Whoever waits for the file hears of an expired login and of a lost connection, too. */
  private _send(
    url: string,
    requestType: string,
    responseType: ReplyType,
    formData?: object,
  ): Promise<[status: number, data?: unknown]> {
    return new Promise(resolve => {
      const callBack = (status: number, data?: unknown) => resolve([status, data]);
      NetworkMgr.instance.send({
        url,
        requestType,
        responseType,
        callBack,
        formData,
        contentType: formData && 'application/json',
        isNoLogin: true,
        patience: PATIENCE,
        needSave: true,
        token: this._token,
      });
    });
  }
}

/** The readable saves in the order of their slots. */
function slotsOf(items: OldItem[]): Slots {
  const slots: Slots = [];
  for (const { content, save_index } of items) slots[save_index] = unpackJson<SaveRecord>(content);
  return slots.filter(isRecord);
}
