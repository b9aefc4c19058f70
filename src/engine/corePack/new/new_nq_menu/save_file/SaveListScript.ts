import { SALInterface } from '../../../../sal/SALInterface';
import { WHILE_SEEN, Wish } from '../../../../sal/Wish';
import { CoreMgrFun } from '../../../CoreMgrFun';
import type { BaseCore } from '../../../core/BaseCore';
import { SaveLoad } from '../../../SaveLoad/SaveLoad';
import type { StoredRecord } from '../../../SaveLoad/SaveRecord';
import { MOST_SLOTS } from '../../../SaveLoad/SlotFile';
import { isRecord } from '../../../SaveLoad/SlotStore';
import { StoryChange } from '../../../StoryChange';
import { NqEvent } from '../../common/NqEvent';
import type { NqList } from '../../new_nq_ui/NqList';
import type { NqScrollView } from '../../new_nq_ui/NqScrollView';
import { MenuPageScript } from '../MenuPageScript';

const { LOAD_COMPLETE, SELECT_ITEM } = NqEvent.UIEVENT;

/** How long the reader waits for his bookmarks before he's told, in milliseconds. They are listed whenever they come. */
const PATIENCE = 3000;
/** What the notice takes from the list, in design pixels. */
const NOTICE_ROOM = 272;

/**
 * Lists the saves: first the automatic one, or else the present moment, and then the reader's bookmarks. While those
 * can't be had, it lists what is known, and tries again, at once when the reader wants it.
 */
export abstract class SaveListScript extends MenuPageScript {
  /** The saves by row. */
  protected saveData: StoredRecord[] = [];
  /** The bookmarks couldn't be read yet. */
  protected isUnread = true;
  /** Moments that stand in the list before they're kept. */
  protected underWay = 0;
  /** The bookmarks, while they can't be had. */
  private readonly _wish = new Wish(() => void this.readBookmarks(), WHILE_SEEN);
  private _isReading = false;
  /** Runs from the last time when the reader, or the page, has asked for them. */
  private _patience?: number;

  override onDestory(): void {
    this._wish.end();
    this.saveData = [];
  }

  getFileList(): NqList {
    return this.part<NqList>('fileList')!;
  }

  override initView(): void {
    const list = this.getFileList();
    list.once(LOAD_COMPLETE, this.showEnd, this);
    this.fillRows(list, row => this.saveData[row]);
    if (SaveLoad.instance.allData.length > 0) void this.listBookmarks();
    void this.readBookmarks();
  }

  override registEvents(): void {
    super.registEvents();
    this.getFileList().addEventListener(SELECT_ITEM, this.handleSelectFileItem, this);
    const again = this.part('unreadNotice')?.part('readAgainBtn');
    again?.click(this.handleReadAgain, this);
  }

  abstract handleSelectFileItem(row: number): void;

  handleReadAgain(): void {
    this.playButtonEffect();
    this._showNotice(false);
    void this.readBookmarks();
  }

  /** The story that can be saved. While another one is on its way, the present one has lost its path and its values. */
  protected get core(): BaseCore | null | undefined {
    return StoryChange.current ? null : CoreMgrFun.getCurrentCore();
  }

  /** Lists what is there by now, maybe made on another page. */
  protected async readBookmarks(): Promise<void> {
    SALInterface.SAL_clearTimeout(this._patience);
    this._patience = SALInterface.SAL_setTimeout(() => this.listBookmarks(true), PATIENCE);
    // Another try would only wait for this one.
    if (this._isReading) return;
    this._isReading = true;
    const isRead = await SaveLoad.instance.readAgain().then(
      () => true,
      () => false,
    );
    this._isReading = false;
    SALInterface.SAL_clearTimeout(this._patience);
    if (this.owner.isDispose) return;
    if (isRead) this._wish.come();
    else this._wish.lose();
    await this.listBookmarks(!isRead);
  }

  /** Lists what is known. */
  protected async listBookmarks(isUnread = false): Promise<void> {
    const saves = SaveLoad.instance;
    const automatic = await saves.getLocalSaveFile();
    if (this.owner.isDispose || this.underWay > 0) return;
    this.isUnread = isUnread;
    this._showNotice(isUnread);
    const { core } = this;
    const first = automatic ?? (core && CoreMgrFun.recordWithScenes(core));
    if (!first) return;
    this.saveData = [first, ...saves.allData.filter(isRecord)];
    this.showRows();
  }

  protected showRows(): void {
    this.getFileList().numItems = Math.min(this.saveData.length, MOST_SLOTS + 1);
  }

  /** What stands below the list has to find its place first. */
  protected showEnd(): void {
    this.owner.callLater(() => {
      if (!this.owner.isDispose) this.part<NqScrollView>('fileScrollView')?.moveToBottom();
    });
  }

  /** The notice stands below the list, which stays where it is. */
  private _showNotice(isShown: boolean): void {
    this.owner.showParts({ unreadNotice: isShown });
    const list = this.part('fileScrollView');
    if (list) list.bottom = isShown ? NOTICE_ROOM : 0;
  }
}
