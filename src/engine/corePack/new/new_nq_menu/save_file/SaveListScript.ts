import { CoreMgrFun } from '../../../CoreMgrFun';
import type { BaseCore } from '../../../core/BaseCore';
import { SaveLoad } from '../../../SaveLoad/SaveLoad';
import type { SaveRecord, StoredRecord } from '../../../SaveLoad/SaveRecord';
import { StoryChange } from '../../../StoryChange';
import { NqEvent } from '../../common/NqEvent';
import type { NqList } from '../../new_nq_ui/NqList';
import type { NqScrollView } from '../../new_nq_ui/NqScrollView';
import { MenuPageScript } from '../MenuPageScript';
import type { SaveFileItem } from './SaveFileItem';

const { LOAD_COMPLETE, SELECT_ITEM } = NqEvent.UIEVENT;

/** How many bookmarks the reader can have. */
export const MOST_SLOTS = 10;

/** Lists the saves: first the automatic one, or else the present moment, and then the reader's bookmarks. */
export abstract class SaveListScript extends MenuPageScript {
  /** The saves by row. */
  protected saveData: StoredRecord[] = [];

  override onDestory(): void {
    this.saveData = [];
  }

  getFileList(): NqList {
    return this.owner.getProperty('fileList') as NqList;
  }

  override initView(): void {
    const list = this.getFileList();
    list.once(LOAD_COMPLETE, this.showEnd, this);
    list.setRender(this, ([row, cell]) => {
      const item = cell as unknown as SaveFileItem;
      item.$itemIndex = row;
      if (this.saveData[row]) item.renderData(this.saveData[row]);
      if (row > 0) item.hideFirstLabel();
    });
    this._load().catch(reason => console.warn('the saves could not be listed', reason));
  }

  override registEvents(): void {
    super.registEvents();
    this.getFileList().addEventListener(SELECT_ITEM, this.handleSelectFileItem, this);
  }

  abstract handleSelectFileItem(row: number): void;

  /** The story that can be saved. While another one is on its way, the present one has lost its path and its values. */
  protected get core(): BaseCore | null | undefined {
    return StoryChange.current ? null : CoreMgrFun.getCurrentCore();
  }

  protected showRows(): void {
    this.getFileList().numItems = Math.min(this.saveData.length, MOST_SLOTS + 1);
  }

  /** What stands below the list has to find its place first. */
  protected showEnd(): void {
    this.owner.callLater(() => {
      if (!this.owner.isDispose) this.item<NqScrollView>('fileScrollView')?.moveToBottom();
    });
  }

  private async _load(): Promise<void> {
    const saves = SaveLoad.instance;
    const automatic = await saves.getLocalSaveFile();
    const slots = await new Promise<(SaveRecord | null)[] | null>(resolve => saves.getMarkInfo(resolve));
    if (this.owner.isDispose) return;
    const { core } = this;
    const first = automatic ?? (core && CoreMgrFun.recordWithScenes(core));
    if (!first) return;
    this.saveData = [first, ...((slots ?? []) as StoredRecord[])];
    this.showRows();
  }
}
