import { ScriptCode } from '../../../codec/ScriptCode';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import type { BaseCore } from './core/BaseCore';
import type { SaveRecord } from './SaveLoad/SaveRecord';
import { StoryChange } from './StoryChange';

/**
 * A screen that was turned after the player had opened, and has another size since. All is laid out for the old one: when
 * the next chapter or a load has come to the stage, the player begins anew, and goes on at that place.
 */
export class TurnedScreen {
  private static _place: SaveRecord | null = null;
  private _core?: BaseCore | null;

  /** Where the player goes on that has begun anew, as long as it hasn't. */
  static get place(): SaveRecord | null {
    return TurnedScreen._place;
  }

  /** Where a player goes on that has begun anew; nobody else is to go on there. */
  static takePlace(): SaveRecord | null {
    const place = TurnedScreen._place;
    TurnedScreen._place = null;
    return place;
  }

  /** One frame of the story. */
  follow(core?: BaseCore | null): void {
    // Who hurries on through chapters isn't held up.
    if (core === this._core || NqCommon.isQuickSkip) return;
    this._core = core;
    // The stage can't go in the middle of its frame.
    if (core && windowInfo.fitAnew) SALInterface.SAL_setTimeout(() => this._beginAnew(core), 0);
  }

  private _beginAnew(core: BaseCore): void {
    const { coreMgr, coreMgrFun } = upper;
    if (coreMgr?.core !== core || StoryChange.current || isLeaving(core)) return;
    const place = coreMgrFun.recordWithScenes(core);
    const size = windowInfo.fitAnew?.();
    if (!size) return;
    TurnedScreen._place = place;
    const { bAutoPlayStory } = NqCommon;
    coreMgr.destroy();
    NqCommon.bAutoPlayStory = bAutoPlayStory;
    startRun(size.width, size.height, windowInfo.plat);
  }
}

/** On the way to another chapter, which finds the screen in its new size, also if it can't be had at first. */
const isLeaving = ({ current_cmd }: BaseCore) =>
  current_cmd?.code === ScriptCode.SWITCH_CHAPTER || current_cmd?.code === ScriptCode.SWITCH_END;
