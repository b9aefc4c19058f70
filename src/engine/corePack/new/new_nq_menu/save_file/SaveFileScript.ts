import { CoreMgrFun } from '../../../CoreMgrFun';
import type { BaseCore } from '../../../core/BaseCore';
import { SaveLoad } from '../../../SaveLoad/SaveLoad';
import { MOST_SLOTS } from '../../../SaveLoad/SlotFile';
import type { NqSprite } from '../../new_nq_ui/NqSprite';
import { SaveListScript } from './SaveListScript';

/** The page on which the reader puts the present moment into a bookmark: a new one, or in the place of another. */
export class SaveFileScript extends SaveListScript {
  /** Rows that hold the present moment already: the story stands still while the page is open. */
  readonly cacheSaveIndex = new Set<number>();

  override onDestory(): void {
    super.onDestory();
    this.cacheSaveIndex.clear();
  }

  getSaveNewTagBtn(): NqSprite {
    return this.part('saveNewTagBtn')!;
  }

  override initView(): void {
    this.getSaveNewTagBtn().visible = false;
    super.initView();
  }

  override registEvents(): void {
    super.registEvents();
    this.getSaveNewTagBtn().click(this.handleAddSaveFile, this);
  }

  /** Adds a bookmark below the others. */
  handleAddSaveFile(): void {
    this.playButtonEffect();
    const { core } = this;
    const row = this.saveData.length;
    if (row > MOST_SLOTS || !core) return;
    this._save(row, core);
    this.getFileList().once('render', this.showEnd, this);
    this.showRows();
  }

  /** Puts the present moment in the place of a bookmark. */
  override handleSelectFileItem(row: number): void {
    if (row === 0) return;
    this.playButtonEffect();
    const { core } = this;
    if (this.cacheSaveIndex.has(row) || !core) return;
    this.cacheSaveIndex.add(row);
    this._save(row, core);
  }

  /** For more bookmarks than the list can show there is no button, but the reader hears why. */
  checkSaveBtnStatus(): void {
    const isFull = this.saveData.length > MOST_SLOTS;
    this.owner.showParts({
      saveNewTagBtn: !this.isUnread && !isFull,
      fullNotice: !this.isUnread && isFull,
    });
  }

  protected override showRows(): void {
    super.showRows();
    this.checkSaveBtnStatus();
  }

  /** The moment is kept also when the page is closed before its picture has arrived. */
  private async _save(row: number, core: BaseCore): Promise<void> {
    const saves = SaveLoad.instance;
    const bookmarks = this.saveData.slice(1);
    const record = CoreMgrFun.recordWithScenes(core);
    this.saveData[row] = record;
    this.underWay++;
    // A bookmark without a picture is one, too.
    record.viewData.src = await saves.getScreenShot(row).catch(() => null);
    if (!this.owner.isDispose) this.getFileList().updateRender(row);
    const isKept = await saves.uploadDataToServer(row - 1, record, null, bookmarks);
    this.underWay--;
    // The reader may try again, also where a bookmark of another page stands by now.
    if (saves.allData[row - 1]?.time !== record.time) this.cacheSaveIndex.delete(row);
    if (this.owner.isDispose) return;
    await this.listBookmarks();
    if (!isKept) await this.readBookmarks();
  }
}
