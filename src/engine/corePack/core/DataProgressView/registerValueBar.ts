/*
 * Puts an object into `upper.dataProgressMgr` that passes calls and properties on to
 * `DataProgressMgr`. Nothing is stored here: `instance` is looked up at each use, so registering
 * alone doesn't ask for it.
 */
import { upper } from '../../../upper';
import { DataProgressMgr } from './DataProgressMgr';

/** Brings the value bar to the rest of the engine. It's made on first use, since it needs the stage. */
export function registerValueBar(): void {
  upper.dataProgressMgr = {
    get isOpenPlay() {
      return DataProgressMgr.instance.isOpenPlay;
    },
    set isOpenPlay(isOpen) {
      DataProgressMgr.instance.isOpenPlay = isOpen;
    },
    get progressData() {
      return DataProgressMgr.instance.progressData;
    },
    set progressData(bar) {
      DataProgressMgr.instance.progressData = bar;
    },
    // Without a setter: the rest of the engine can read this state but not set it through here.
    get isHeld() {
      return DataProgressMgr.instance.isHeld;
    },
    save: () => DataProgressMgr.instance.save(),
    restore: saved => DataProgressMgr.instance.restore(saved),
    fadeIn: (isEvent, shown) => DataProgressMgr.instance.fadeIn(isEvent, shown),
    fadeOut: (hidden, isEvent) => DataProgressMgr.instance.fadeOut(hidden, isEvent),
    analysisRange: section => DataProgressMgr.instance.analysisRange(section),
    getSectionName: section => DataProgressMgr.instance.getSectionName(section),
    reBackTitle: () => DataProgressMgr.instance.reBackTitle(),
    // Goes to the class itself, so ending doesn't ask for an instance first.
    dispose: () => DataProgressMgr.end(),
  };
}
