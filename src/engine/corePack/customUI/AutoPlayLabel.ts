/*
 * Shows a changing text while auto-play is on: init gives it its look and its tap, and show starts
 * or stops the animation together with the visibility.
 */
import { LSprite } from '../../root/LSprite';
import { LText } from '../../root/LText';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';

const FONT_SIZE = 42;
const TEXTS = ['自动中〉', '自动中〉〉', '自动中〉〉〉'];
/** Frames between two texts. */
const TURN = 40;

/** Says that the story goes on by itself; a tap ends that. */
export class AutoPlayLabel extends LText {
  constructor() {
    super();
    this.visible = false;
  }

  init(): void {
    if (NqCommon.recordMode || NqCommon.isRealPreview) return;
    this.text = '自动中';
    this.textSize = Math.floor(FONT_SIZE * WindowStatic.BASE_RATIO_SCALE);
    this.textColor = [255, 255, 255, 255];
    this.alpha = 0.7;
    this.mouseEnable = true;
    this.mouseThrough = false;
    // The tap changes the setting alone; hiding the label is left to show.
    this.addEventListener(LSprite.CLICK, () => NqCommon.setAutoPlayStory(false));
  }

  show(isShown: boolean): void {
    const isWanted = isShown && !NqCommon.recordMode && !NqCommon.isSpecialShowShowUI;
    // visible holds the state; without this check a repeated call would start the animation again.
    if (isWanted === this.visible) return;
    this.visible = isWanted;
    if (isWanted) this.textAnimation(TEXTS, TURN, true);
    else this.stopAni();
  }
}
