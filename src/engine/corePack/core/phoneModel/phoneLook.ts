import type { AtlasRect } from '../../file/UIData';
import type { ChoiceLook, ChoiceTimes } from '../ExButton/choiceLook';
import type { FiguresLook, LookColour, SpeechBoxesLook } from '../HalfCoreView/halfLook';
import type { BandLook, BandTimes } from '../ShowCG/bandLook';

/**
 * What a phone call reads of its mode's interface description, beside what it shares with the half-body scene. Lengths
 * and positions are design pixels of a 1080 by 1920 screen, and rectangles lie in the description's atlas picture.
 */

/** A centred text above the dialogue. */
export interface CallTextLook {
  textSize: number;
  /** Counts where the chapter names no colour of its own. */
  textColor: LookColour;
  /** Its upper edge; 200 higher when the chapter hides the caller's picture. */
  y: number;
}

/** The call itself: who is calling, and the button that would end it. */
export interface CallLook {
  /** `y` is the button's centre; its picture is drawn at its own size. */
  closeBtn: { y: number; src: AtlasRect };
  /** `y` is the upper edge of the round frame, which is 510 wide and high at a scale of 1. */
  otherHead: { y: number; scale: number };
  /** The frame. The caller's picture stands in it, so it shows the round back behind a head. */
  otherHeadBg: { src: AtlasRect };
  /** The caller's name. */
  roleName: CallTextLook;
  /** A line such as "Calling…"; at most 15 characters and three dots. */
  talkTip: CallTextLook;
}

/** The whole description of the mode. */
export interface PhoneLook extends SpeechBoxesLook {
  phone: CallLook;
  animation: SpeechBoxesLook['animation'] & FiguresLook['animation'] & BandTimes & ChoiceTimes;
  cg: BandLook;
  aside: BandLook;
  diff_text: ChoiceLook;
}
