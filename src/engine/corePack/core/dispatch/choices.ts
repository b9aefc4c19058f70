import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { OptionEntry } from '../../createScript/chapterScript';
import { NqModel } from '../../NqModel';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { CompareIf } from '../cmdEvent/CompareIf';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import type { WatchAd } from '../cmdEvent/WatchAd';
import { valuesFor } from '../rebuild/toldValues';
import { storyText } from './storyText';

/** Offers the options; one that was chosen before the command ran stays chosen. */
export function offerChoice(mgr: BaseCmdMgr, choice: ShowTextDiff): void {
  if (choice.finish) return;
  if (!mgr.viewMgr.show_text_diff) {
    choice.finish = true;
    return;
  }
  fillTitles(choice);
  mgr.viewMgr.show_text_diff(choice);
}

/** Puts values into the titles. The script keeps its own: in a loop the values change each time. */
export function fillTitles(choice: ShowTextDiff, isAgain?: boolean): void {
  const options: OptionEntry[] = choice.argv.data;
  // Chapters that are offered beside a line are offered anew after a load.
  const values = choice.isSwitchChapter ? choice.core?.buttonDataStore : valuesFor(choice, isAgain);
  choice.data = options.map(option => ({ ...option, title: storyText(option.title, values) }));
}

/** Lets the condition decide, or the recorder, which takes each way once. */
export function branch(mgr: BaseCmdMgr, condition: CompareIf): void {
  if (mgr.viewMgr.compare_if) mgr.viewMgr.compare_if(condition);
  else if (NqCommon.model === NqModel.RECORD) branchByRecorder(condition);
  else condition.init();
}

export function watchAdvert(mgr: BaseCmdMgr, advert: WatchAd): void {
  if (mgr.viewMgr.compare_if) {
    mgr.viewMgr.compare_if(advert);
    return;
  }
  advert.init();
  advert.update();
}

function branchByRecorder(condition: CompareIf): void {
  const way = upper.videoMgr?.getSeleceIndex({ sid: condition.sid, canChoose: [0, 1] });
  if (way === 0) condition.jumpIf();
  else if (way === 1) condition.jumpElse();
  else upper.coreMgrFun.getCurrentCore()?.chapterFinish();
}
