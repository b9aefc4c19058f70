import { down } from '../../../root/designPixels';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import type { CardPosition } from '../../../root/TermIntroduction';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import type { UIDescription } from '../../file/UIData';
import type { ShowAside } from '../cmdEvent/ShowAside';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';
import { BandOverlay, BandPosition } from './BandOverlay';
import type { BandTimes } from './bandLook';

/** Design pixels: the height of a term's card, its distance from the band, and what stays free above and below. */
const CARD_HEIGHT = 242;
const CARD_DISTANCE = 50;
const FREE_ENDS = 2 * 176;
/** A band at the bottom that begins above this leaves a card room above it; in design pixels. */
const ROOM_FOR_CARD = 815;

/** Shows narrations: a text on a band over the scene, with the cards of new terms above or below it. */
export class CommonShowAsideView extends BandOverlay<ShowAside> {
  /** Which edge of a term's card stands at the height that it's given: its bottom or its top. */
  static readonly TOP = 'top';
  static readonly BOTTOM = 'bottom';

  private readonly _times: BandTimes;

  constructor(container: LDisplayObject, ui: UIDescription, terms?: TermIntroductionList | null) {
    super(container, ui.aside, ui.animation.asideScaleFrame, terms);
    this._times = ui.animation;
    this.textBg.addEventListener(CommonShowAsideView.LOAD_COMPLETE, this._begin, this);
    this.textBg.addEventListener(CommonShowAsideView.LOAD_ERROR, this._begin, this);
  }

  showAside(aside: ShowAside): void {
    this._takeText(aside);
    this._isShow = true;
    this._begin();
  }

  fadeOut(isNow = false): void {
    const { asideFadeOutTime, asideQuickFadeOutTime } = this._times;
    this._fadeBand(isNow ? 0 : this.paced(asideFadeOutTime, asideQuickFadeOutTime));
  }

  /** While the first narration waits for the band, taps don't count. */
  override cavasClick(): void {
    if (this.textBg.loadComplete) super.cavasClick();
  }

  override addShake([{ sid, targetArr }]: readonly ShakeRequest[]): void {
    const { TEXT, THIS_TEXT } = ShowShakeTargetEnum;
    if (targetArr.includes(TEXT) || targetArr.includes(THIS_TEXT))
      ShakeTool.getInstance().addTarget(this, sid);
  }

  /** Introduces the text's new terms beside the band, which makes room for their cards. */
  showTermIntroduction(): void {
    const terms = this.termIntroductionList;
    if (!terms) return;
    terms.disposeAllTermInteroduction();
    if (terms.checkHasShowTerm(this.text)) {
      this.text.maxHeight = this.getMaxHeight(this._position);
      this._fitBand();
    }
    terms.add(this.text, this.getTermIntroductionPosition(this._position));
  }

  /** The greatest height of a text beside the cards, in screen pixels. */
  getMaxHeight(position?: number): number {
    const { BASE_UI_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    const height = BASE_UI_HEIGHT - FREE_ENDS;
    if (position === BandPosition.MIDDLE) {
      return (height - 2 * (CARD_HEIGHT + 2 * CARD_DISTANCE)) * BASE_RATIO_SCALE;
    }
    if (position === BandPosition.TOP || position === BandPosition.BOTTOM) {
      return (height - CARD_HEIGHT - CARD_DISTANCE) * BASE_RATIO_SCALE;
    }
    return this._greatestHeight;
  }

  /** Where the cards stand; without an answer, where cards usually do. */
  getTermIntroductionPosition(position?: number): CardPosition | undefined {
    const top = this.textBg.y;
    const above = { y: top - down(CARD_DISTANCE), position: CommonShowAsideView.TOP };
    switch (position) {
      case BandPosition.MIDDLE:
        return above;
      case BandPosition.TOP:
        return {
          y: top + this._bandHeight + down(CARD_DISTANCE),
          position: CommonShowAsideView.BOTTOM,
        };
      case BandPosition.BOTTOM:
        return top < down(ROOM_FOR_CARD) ? above : undefined;
      default:
        return { y: 0, position: '' };
    }
  }

  protected override _show(aside: ShowAside): void {
    this.showAside(aside);
  }

  protected override get _isComing(): boolean {
    return this._isShow && !this.textBg.loadComplete;
  }

  protected override get _restoreDelay(): number {
    return 1000;
  }

  protected override _type(): void {
    this.showTermIntroduction();
    super._type();
  }

  /** Shows the text that waits, once the band's picture is there or has failed. */
  private _begin(): void {
    if (!this._isShow || !this.textBg.loadComplete) return;
    this._comeUp(1);
    this._open();
  }
}
