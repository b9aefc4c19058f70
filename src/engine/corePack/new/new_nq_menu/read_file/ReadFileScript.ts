import { CoreMgrFun } from '../../../CoreMgrFun';
import { EndingFun } from '../../../core/TheEnd/EndingFun';
import { EndingStatic } from '../../../core/TheEnd/EndingStatic';
import { CustomUIStatic } from '../../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../../customMenuUI/func/CustomFunc';
import { SaveLoad } from '../../../SaveLoad/SaveLoad';
import { SaveListScript } from '../save_file/SaveListScript';

/** The page from which the reader goes back to a save. */
export class ReadFileScript extends SaveListScript {
  /**
   * Goes on from the save that the reader sees, whatever stands in its slot by now. The menu closes at once; the story
   * follows as soon as it can be had.
   */
  override handleSelectFileItem(row: number): void {
    this.playButtonEffect();
    if (row > 0) CoreMgrFun.getCurrentCore()?.stopRun();
    // The reader has heard of what went wrong.
    SaveLoad.instance.goOnFrom(this.saveData[row]).catch(() => {});
    EndingFun.instance.observe.notice(EndingStatic.CLOSE_ALL);
    CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
  }
}
