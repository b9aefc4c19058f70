import { LSprite } from '../../../root/LSprite';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import type { BaseCore } from '../BaseCore';
import type { ShowText } from '../cmdEvent/ShowText';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { speakerOf } from '../HalfCoreView/talkRecords';
import { BustTextItemView } from './BustTextItemView';
import { SpBustTextItemView } from './SpBustTextItemView';
import { Side, sideOf } from './speakerSides';

/** Milliseconds from the moment when a speaker begins to leave until the next one may come. */
const CHANGE_TIME = 250;

/** The sides as emotion bubbles number them. */
const BUBBLE_SIDES = { [Side.LEFT]: 0, [Side.RIGHT]: 2 };

/** The dialogue of a bust screen: one speaker at a time, who makes room for the next one. */
export class BustShowText extends LSprite {
  private readonly _speakers: readonly BustTextItemView[];
  /** Who is on the stage, or on his way there. */
  private _speaker: BustTextItemView | null = null;
  /** Who spoke last, and where; nobody before the first line. */
  private _role: { readonly id: string | undefined; readonly side: Side } | null = null;
  private _line: ShowText | null = null;
  /** The entry that waits until the last speaker has left. */
  private _entry: number | null = null;

  /** Tells the background to which side the dialogue goes. */
  constructor(
    core: BaseCore,
    private readonly _background: { moveBg(side: Side): void },
    terms?: TermIntroductionList | null,
  ) {
    super();
    const Speaker = NqCommon.isSpecialShowShowUI ? SpBustTextItemView : BustTextItemView;
    const right = new Speaker(Side.RIGHT, core, terms);
    const left = new Speaker(Side.LEFT, core, terms);
    this._speakers = [left, right];
    this.addChild(right);
    this.addChild(left);
    this.x = WindowStatic.BASE_RATIO_X;
    this.y = WindowStatic.BASE_RATIO_Y;
  }

  /** Tells a line. From then on the reader's taps are for it. */
  talk(line: ShowText): void {
    const last = this._role;
    const side = sideOf(line);
    this._role = { id: line.roleId, side };
    this._line = line;
    this.takeTaps(line);
    if (this._speaker?.side === side && last?.id === line.roleId) {
      this._speak(this._speaker, line);
      return;
    }
    if (last && last.side !== side) this._background.moveBg(side);
    if (!last || this.isRebuilt) {
      this._dismiss();
      this._enter();
    } else {
      this._leave();
      // Nobody looks at the speakers whom he has met already.
      const wait = NqCommon.isSkipRead ? 0 : CHANGE_TIME;
      this._entry ??= SALInterface.SAL_setTimeout(() => this._enter(), wait);
    }
  }

  /** The reader's taps are for this line. */
  takeTaps(line: ShowText): void {
    line.onTap = () => this._tap(line);
  }

  /** Where somebody spoke last on a screen that is being rebuilt. */
  set lastSide(side: Side) {
    this._role = { id: undefined, side };
  }

  /** Nobody is to speak any more; calls back when the speaker has left. */
  leave(done?: () => void): void {
    const isEmpty = !this._speaker;
    this._dismiss();
    if (isEmpty || this.isRebuilt) done?.();
    else if (done) SALInterface.SAL_setTimeout(done, this.paced(CHANGE_TIME));
  }

  override dispose(): void {
    if (this._isDispose) return;
    SALInterface.SAL_clearTimeout(this._entry);
    super.dispose();
  }

  private _dismiss(): void {
    SALInterface.SAL_clearTimeout(this._entry);
    this._entry = null;
    this._leave();
  }

  private _leave(): void {
    if (!this._speaker) return;
    EmotionFactory.instance.clearEmoij();
    this._speaker.leave();
    this._speaker = null;
  }

  private _enter(): void {
    this._entry = null;
    if (this._isDispose || !this._line) return;
    this._speaker = this._speakers[sideOf(this._line)];
    this._speak(this._speaker, this._line);
  }

  private _speak(speaker: BustTextItemView, line: ShowText): void {
    const record = { ...speakerOf(line), status: BUBBLE_SIDES[speaker.side] };
    const { instance } = EmotionFactory;
    if (!instance.checkIsLikeCurrentCmd(record)) instance.clearEmoij();
    speaker.setAutoSkipCallBack(() => {
      if (line === this._line) line.finish = true;
    });
    speaker.talk(record, () => {
      if (line === this._line) line.showComplete = true;
    });
  }

  private _tap(line: ShowText): void {
    if (!line.showComplete) this._speaker?.showAllText();
    else if (this._speaker?.hasArrived ?? true) line.finish = true;
  }
}
