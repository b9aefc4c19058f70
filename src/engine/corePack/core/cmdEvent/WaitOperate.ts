import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import type { OptionEntry } from '../../createScript/chapterScript';
import { BranchEvent } from './BranchEvent';

const ASK_FOR_GESTURE = 'showWaitOperator';
/** Where nobody would see the gesture, the story goes on behind the command. */
const NONE = -1;

/** A gesture that the story waits for, and the branch behind it. */
export interface GestureEntry extends OptionEntry {
  /** See the constants of `WaitOperate`. */
  operateType: string;
  operatePara: {
    clickNum?: number;
    /** How long a finger must rest, in whole seconds. */
    clickTime?: number | string;
    /** 0 left, 1 right, 2 up, 3 down. */
    sildeDir?: number;
    /** 0 together, 1 apart. */
    scalePara?: number;
  };
  /** Where the gesture counts, in fractions of the screen. */
  operateArea: { left: number; top: number; right: number; bottom: number };
  /** When the reader is shown what to do, in whole seconds. */
  ShowGuideTime?: number | string;
}

/** Waits for one of several gestures. */
export class WaitOperate extends BranchEvent {
  static readonly CLICK = '1';
  static readonly HOLD_DOWN = '2';
  static readonly SLIDE = '3';
  static readonly DOUBLE_SCALE = '4';
  static readonly PAINT = '5';
  static readonly CONTACT_AREA = '6';
  static readonly TEXT_ENTRY = '7';
  static readonly VOICE_ENTRY = '8';

  /** The first entry counts most. */
  get data(): GestureEntry[] {
    return this.argv.data;
  }

  init(): void {
    const { observe } = PublicWatch.instance;
    // Nobody makes gestures in a recording.
    if (NqCommon.recordMode) this._take(0);
    else if (observe.isWatched(ASK_FOR_GESTURE)) observe.notice(ASK_FOR_GESTURE, this);
    else this._take(NONE);
  }

  protected override _decided(): void {
    this.noticeAutoSave();
    super._decided();
  }

  private _take(branch: number): void {
    this.selectIndex = branch;
    this.finish = true;
  }
}
