import { CoreMgrFun } from '../../../CoreMgrFun';
import { EndingFun } from '../../../core/TheEnd/EndingFun';
import { EndingStatic } from '../../../core/TheEnd/EndingStatic';
import { CustomUIStatic } from '../../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../../customMenuUI/func/CustomFunc';
import { SaveLoad } from '../../../SaveLoad/SaveLoad';
import { SaveListScript } from '../save_file/SaveListScript';

/** The page from which the reader goes back to a save. */
export class ReadFileScript extends SaveListScript {
  /** The menu closes at once; the story follows as soon as it can be had. */
  override handleSelectFileItem(row: number): void {
    this.playButtonEffect();
    if (row === 0) void SaveLoad.instance.restoreLocalSave(this.saveData[0]);
    else this._openBookmark(row - 1);
    EndingFun.instance.observe.notice(EndingStatic.CLOSE_ALL);
    CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
  }

  private _openBookmark(slot: number): void {
    CoreMgrFun.getCurrentCore()?.stopRun();
    SaveLoad.instance.restore(slot).catch(reason => {
      // Whatever else goes wrong has led the reader back to the start already.
      if (!Array.isArray(reason)) CoreMgrFun.errorRestoreChapter();
    });
  }
}
