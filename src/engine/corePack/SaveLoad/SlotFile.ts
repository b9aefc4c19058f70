import { SALInterface } from '../../sal/SALInterface';
import { Turns } from '../../utils/Turns';
import { CoreObserver } from '../CoreObserver';
import { ProjectMgr } from '../data/ProjectMgr';
import { UserMgr } from '../data/UserMgr';
import { describeFailure } from '../file/loadFailure';
import { DeviceSlots } from './DeviceSlots';
import type { SaveRecord, StoredRecord } from './SaveRecord';
import { ServiceSlots } from './ServiceSlots';
import { packJson, unpackJson } from './SlotCodec';
import { isRecord, type SlotContent, type SlotStore, type Slots } from './SlotStore';

/** Milliseconds. */
const MESSAGE_TIME = 3000;

/** How many bookmarks the reader can have. */
export const MOST_SLOTS = 10;

/** What is known of a slot file. */
interface Known {
  /** Empty for the file of the device. */
  readonly readerId: string;
  /** As they were last read or written. */
  slots: Slots;
  intervalSave: SaveRecord | null;
  /** A change begins with what the one before it has written. */
  readonly turns: Turns;
}

/**
 * The reader's bookmarks of a work, in one file: in the host's storage when the work is a package of its own, else on
 * the platform's save service. The same work may be open elsewhere: each change reads the file anew, and leaves alone
 * what it isn't about.
 */
export class SlotFile {
  private _known?: Known;
  /** The automatic save as it was last written or read. */
  private _automatic?: string | null;
  private _isAutoSaveKept = true;

  /** The slots as they were last read or written. */
  get allData(): Slots {
    return this._own.slots;
  }

  get _intervalData(): SaveRecord | null {
    return this._own.intervalSave;
  }

  /** The slots; null when there is no file that makes sense. Fails when it can't be had. */
  async getAllSaveData(): Promise<Slots | null> {
    return this.allData.length > 0 ? [...this.allData] : this.readAgain();
  }

  /** The slots as they are by now. */
  async readAgain(): Promise<Slots | null> {
    const content = await this._inTurn(async file => {
      const found = await file.read();
      return found && { ...found, UserSave: found.UserSave.filter(isRecord) };
    });
    return content && [...content.UserSave];
  }

  /** For tests; loads take what is known without the service (`getLocalSaveFile`). */
  async getIntervalData(): Promise<SaveRecord | null> {
    await this.getAllSaveData();
    return this._intervalData;
  }

  /** The newest save that the reader didn't make himself, as far as it's known without the service. */
  async getLocalSaveFile(): Promise<StoredRecord | null> {
    return this._intervalData ?? this.readAutoSave();
  }

  /**
   * Puts a save into a slot, or only writes the file anew with another interval save. The slot is one of those that the
   * reader `saw`. Answers whether it's kept; the reader is told when his own isn't.
   */
  async uploadDataToServer(
    index?: number | null,
    record?: SaveRecord | null,
    intervalSave?: SaveRecord | null,
    saw: readonly (StoredRecord | null)[] = this.allData,
  ): Promise<boolean> {
    const isBookmark = index != null;
    if (isBookmark && !record) return false;
    const replaced = isBookmark ? saw[index] : null;
    try {
      await this._inTurn(async file => {
        const { UserSave: slots = [], intervalSave: kept = null } = (await file.read()) ?? {};
        if (isBookmark) slots[placeFor(slots, index, replaced)] = record!;
        const all = Array.from(slots, save => save ?? null);
        return write(file, { UserSave: all, intervalSave: intervalSave ?? kept });
      }, !isBookmark);
      return true;
    } catch (reason) {
      warn(reason);
      if (isBookmark) CoreObserver.instance.toast('保存失败，请重试!', MESSAGE_TIME);
      return false;
    }
  }

  saveIntervalData(record: SaveRecord): void {
    SALInterface.SAL_removeStorage(ProjectMgr.keyOf('interval_save'));
    this._own.intervalSave = record;
    void this.uploadDataToServer(null, null, record);
  }

  /** Writes the file, whatever it holds by now, as tests begin. Fails when it isn't kept. */
  async saveDataToServer(data: Slots | SlotContent): Promise<void> {
    await this._inTurn(file => write(file, data));
  }

  /** Forgets the slots, so that the next use reads the file again. */
  clearAllData(): void {
    this._own.slots = [];
  }

  /** The automatic save; null when there is none that can be read. */
  protected async readAutoSave(): Promise<StoredRecord | null> {
    const text = await new Promise<string | null | undefined>(resolve =>
      SALInterface.SAL_getStorage(autoSaveKey(), resolve),
    );
    this._automatic ??= text;
    return unpackJson(text);
  }

  /** A reader whose place isn't kept hears of it once, and again only when it was kept in between. */
  protected writeAutoSave(record: SaveRecord): void {
    this._automatic = JSON.stringify(record);
    const isKept = SALInterface.SAL_setStorage(autoSaveKey(), this._automatic);
    if (!isKept && this._isAutoSaveKept) {
      CoreObserver.instance.toast('自动保存失败，下次可能无法从这里继续。', MESSAGE_TIME);
    }
    this._isAutoSaveKept = isKept;
  }

  /** The automatic save of this run; null when there is none yet. */
  get lastAutoSave(): SaveRecord | null {
    return unpackJson(this._automatic);
  }

  /** Reads or changes the file once whatever was asked for before is done, and keeps in mind what it holds then. */
  private async _inTurn(
    step: (file: SlotStore) => Promise<SlotContent | null>,
    isAutomatic = false,
  ): Promise<SlotContent | null> {
    const file = ProjectMgr.isAlone ? new DeviceSlots() : new ServiceSlots(isAutomatic);
    const own = this._own;
    const content = await new Promise<SlotContent | null>((done, failed) => {
      own.turns.take(next => void step(file).then(done, failed).finally(next));
    });
    own.slots = content?.UserSave ?? [];
    if (content?.intervalSave !== undefined) own.intervalSave = content.intervalSave;
    return content;
  }

  /** Whoever logs in has a file of his own: what comes late for another reader isn't his. */
  private get _own(): Known {
    const readerId = ProjectMgr.isAlone ? '' : UserMgr.userId;
    if (this._known?.readerId !== readerId) {
      this._known = { readerId, slots: [], intervalSave: null, turns: new Turns() };
    }
    return this._known;
  }
}

const autoSaveKey = () => ProjectMgr.keyOf('auto_save');

const warn = (reason: unknown) =>
  console.warn(`the bookmarks could not be read or written: ${describeFailure(reason)}`);

async function write(file: SlotStore, data: Slots | SlotContent): Promise<SlotContent> {
  await file.write(packJson(data));
  return Array.isArray(data) ? { UserSave: data } : data;
}

/**
 * Where a new save goes: to the bookmark that it replaces, wherever that is by now. One that was replaced elsewhere
 * meanwhile is no longer there to be lost: then the save goes behind the others, as a new one does.
 */
function placeFor(slots: Slots, index: number, replaced?: StoredRecord | null): number {
  if (replaced) {
    const text = JSON.stringify(replaced);
    const isReplaced = (save: SaveRecord | null) => JSON.stringify(save) === text;
    const place = isReplaced(slots[index]) ? index : slots.findIndex(isReplaced);
    if (place >= 0) return place;
  }
  if (slots.filter(isRecord).length >= MOST_SLOTS) throw new Error('there is no room for another bookmark');
  return Math.max(index, slots.length);
}
