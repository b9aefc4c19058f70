import { HTTPURL } from '../../config/HTTPURL';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { request } from '../../utils/request';
import { CoreObserver } from '../CoreObserver';
import { ProjectMgr } from '../data/ProjectMgr';
import { UserMgr } from '../data/UserMgr';
import type { SaveRecord, StoredRecord } from './SaveRecord';
import { packJson, unpackJson } from './SlotCodec';

/** The reader's bookmarks by slot. */
type Slots = (SaveRecord | null)[];

interface SlotContent {
  UserSave: Slots | null;
  /** The save that is made every few minutes of reading. */
  intervalSave: SaveRecord | null;
}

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

/** Milliseconds. */
const MESSAGE_TIME = 2000;

const OK = 200;
const MISSING = 404;
/** The service wants a reader who is logged in. */
const LOGIN_NEEDED = 3050;

/**
 * The reader's bookmarks of a work, in one file: in the host's storage when the work is a package of its own, else on
 * the platform's save service. It is read once, kept in memory and always written whole.
 */
export class SlotFile {
  /** The slots as they were last read or written. */
  allData: Slots = [];
  _intervalData: SaveRecord | null = null;
  /** A file that was asked for before one of these is out of date when it arrives. */
  private _writes = 0;
  /** Settles when the file that stands in for a missing one is written. */
  private _replaced: Promise<unknown> = Promise.resolve();
  /** The automatic save as it was last written or read. */
  private _automatic?: string | null;

  /** The slots; null when there is no file that can be read. Fails when the service doesn't give it. */
  async getAllSaveData(): Promise<Slots | null> {
    if (ProjectMgr.isAlone) return this.aloneSaveData();
    return this.allData.length > 0 ? [...this.allData] : this._askService();
  }

  async aloneSaveData(): Promise<Slots | null> {
    return this.allData.length > 0 ? [...this.allData] : this._take(await stored(slotKey()));
  }

  /** Calls back with the slots; not at all when the service fails. */
  getMarkInfo(callback: (slots: Slots | null) => void): void {
    this.getAllSaveData().then(callback, warn);
  }

  async getIntervalData(): Promise<SaveRecord | null> {
    await this.getAllSaveData();
    return this._intervalData;
  }

  /** The newest save that the reader didn't make himself. */
  async getLocalSaveFile(): Promise<StoredRecord | null> {
    return (await this.getIntervalData()) ?? this.readAutoSave();
  }

  /**
   * Puts a save into a slot, or only writes the file anew with another interval save. Answers whether it's kept; the
   * reader is told when his own isn't.
   */
  async uploadDataToServer(
    index?: number | null,
    record?: SaveRecord | null,
    intervalSave?: SaveRecord | null,
  ): Promise<boolean> {
    if (index != null && !record) return false;
    try {
      await this.getAllSaveData();
      // Not what was read: others may have saved since, and saves that have just moved here are only in memory.
      const slots = [...this.allData];
      if (index != null) slots[index] = record!;
      await this.saveDataToServer({ UserSave: slots, intervalSave: intervalSave ?? this._intervalData });
      return true;
    } catch (reason) {
      warn(reason);
      if (index != null) CoreObserver.instance.toast('保存失败，请重试!', MESSAGE_TIME);
      return false;
    }
  }

  saveIntervalData(record: SaveRecord): void {
    SALInterface.SAL_removeStorage(ProjectMgr.keyOf('interval_save'));
    this._intervalData = record;
    void this.uploadDataToServer(null, null, record);
  }

  /** Writes the file. Fails when it isn't kept; the slots in memory are the new ones all the same. */
  async saveDataToServer(data: Slots | SlotContent): Promise<unknown> {
    this._writes++;
    const slots = Array.isArray(data) ? data : data.UserSave;
    this.allData = Array.from(slots ?? [], record => record ?? null);
    if (!Array.isArray(data)) this._intervalData = data.intervalSave;
    const text = packJson(data);
    if (ProjectMgr.isAlone) {
      if (!SALInterface.SAL_setStorage(slotKey(), text)) throw new Error('the storage is full');
      return { isOk: true };
    }
    await this._replaced;
    await send(text);
    return data;
  }

  /** Forgets the slots, so that the next use reads the file again. */
  clearAllData(): void {
    this.allData = [];
  }

  /** The automatic save; null when there is none that can be read. */
  protected async readAutoSave(): Promise<StoredRecord | null> {
    const text = await stored(autoSaveKey());
    this._automatic ??= text;
    return unpackJson(text);
  }

  protected writeAutoSave(record: SaveRecord): void {
    this._automatic = JSON.stringify(record);
    SALInterface.SAL_setStorage(autoSaveKey(), this._automatic);
  }

  /** The automatic save of this run; null when there is none yet. */
  protected get lastAutoSave(): SaveRecord | null {
    return unpackJson(this._automatic);
  }

  private async _askService(): Promise<Slots | null> {
    const writes = this._writes;
    const isOutdated = () => writes !== this._writes;
    const path = await ask<string>(`${HTTPURL.FIND_INFO_LIST}?${reader()}&projectId=${ProjectMgr.projectId}`);
    if (!path) {
      const items = await ask<OldItem[]>(
        `${HTTPURL.FIND_INFO_LIST_OLD}?${reader()}&wIndex=${ProjectMgr.projectId}`,
      );
      return isOutdated() ? [...this.allData] : this._replace(slotsOf(items ?? []));
    }
    const [status, text] = await get(HTTPURL.CDN_URL + path, 'text');
    if (isOutdated()) return [...this.allData];
    if (status === MISSING) return this._replace([]);
    // Taken for an empty file, a service that is down would cost the reader his bookmarks at the next save.
    if (status !== OK) throw { code: status, msg: 'the slot file could not be fetched' };
    return this._take(text as string);
  }

  /** Writes a first file; later ones wait, so that it can't arrive after them. */
  private _replace(slots: Slots): null {
    this._replaced = this.saveDataToServer(slots).catch(warn);
    return null;
  }

  private _take(text?: string | null): Slots | null {
    const content = unpackJson<Slots | SlotContent>(text);
    if (!content) return null;
    if ('intervalSave' in content) this._intervalData = content.intervalSave;
    const slots = Array.isArray(content) ? content : content.UserSave;
    this.allData = (slots ?? []).filter(record => record);
    return [...this.allData];
  }
}

const slotKey = () => ProjectMgr.keyOf('save');

const autoSaveKey = () => ProjectMgr.keyOf('auto_save');

/** The service takes these values as they are. */
const reader = () => `token=${UserMgr.token}&uid=${UserMgr.userId}`;

const warn = (reason: unknown) => console.warn('the bookmarks could not be read or written', reason);

function stored(key: string): Promise<string | null | undefined> {
  return new Promise(resolve => SALInterface.SAL_getStorage(key, resolve));
}

/** The readable saves in the order of their slots. What is empty between them is left out, as in every file that is read. */
function slotsOf(items: OldItem[]): Slots {
  const slots: Slots = [];
  for (const { content, save_index } of items) {
    const record = unpackJson<SaveRecord>(content);
    if (record) slots[save_index] = record;
  }
  return slots.filter(record => record);
}

/** An expired login is an answer too: whoever waits for the file must hear of it. */
function get(url: string, replyType: 'json' | 'text'): Promise<[status: number, data: unknown]> {
  return new Promise(resolve => {
    request(url, 'get', replyType, (status, data) => resolve([status, data]), undefined, null, true);
  });
}

async function ask<T>(url: string): Promise<T | null | undefined> {
  const [, answer] = (await get(url, 'json')) as [number, Answer<T> | null];
  if (!answer?.isOk) throw answer?.message;
  return answer.data;
}

function send(fileStr: string): Promise<void> {
  const { token, userId: uid } = UserMgr;
  const form = { uid, token, projectId: ProjectMgr.projectId, fileStr };
  return new Promise((resolve, reject) => {
    const answered = (_status: number, answer?: Answer<unknown>) => {
      if (answer?.isOk) {
        resolve();
        return;
      }
      const message = answer?.message;
      // A reader whose login has expired was asked already.
      if (!token && Number(message?.code) === LOGIN_NEEDED) NqCommon.notifyLogin('登录后使用书签功能。');
      reject(message);
    };
    request(HTTPURL.ADD_INFO, 'post', 'json', answered, form, 'application/json', true);
  });
}
