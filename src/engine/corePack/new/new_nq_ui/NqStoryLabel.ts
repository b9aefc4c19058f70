/*
 * Sets a story text into a node of the markup UI and converts between their units. Lengths are
 * multiplied by the screen ratio on their way to the inner label and divided by it on their way
 * back, while the label's element is scaled down by the same ratio. Text, limits and style are set
 * first; then one of the show methods draws them.
 */
import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { SALInterface } from '../../../../systemPack/sal/SALInterface';
import { LAdaptText } from '../../../root/LAdaptText';
import type { TextColor } from '../../../root/LBaseText';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqSprite } from './NqSprite';

/** A text as the story shows it. Nothing is drawn before `showStory` or `showBookMark`. */
export class NqStoryLabel extends NqSprite {
  /** It measures in screen pixels. */
  private readonly _label = new LAdaptText();

  constructor() {
    super();
    // At a ratio of 2, size 40 is laid out as 80 and shown at half, so 40 again. This factor is
    // taken once, so it fits only while the ratio stays the same.
    const scale = 1 / WindowStatic.BASE_RATIO_SCALE;
    SALInterface.SAL_addElement(this._node, this._label.node);
    SALInterface.SAL_setElementScale(this._label.node, scale, scale);
  }

  get text(): string {
    return this._label.text;
  }

  set text(text: string | null | undefined) {
    this._label.text = text;
  }

  get maxWidth(): number {
    return this._label.maxWidth / WindowStatic.BASE_RATIO_SCALE;
  }

  set maxWidth(width: Numeric) {
    this._label.maxWidth = Number(width) * WindowStatic.BASE_RATIO_SCALE;
  }

  get maxHeight(): number {
    return this._label.maxHeight / WindowStatic.BASE_RATIO_SCALE;
  }

  set maxHeight(height: Numeric) {
    this._label.maxHeight = Number(height) * WindowStatic.BASE_RATIO_SCALE;
  }

  set fontColor(color: TextColor) {
    this._label.textColor = color;
  }

  get fontSize(): number {
    return this._label.fontSize / WindowStatic.BASE_RATIO_SCALE;
  }

  set fontSize(size: Numeric) {
    this._label.fontSize = Number(size) * WindowStatic.BASE_RATIO_SCALE;
  }

  get lineHeight(): number {
    return this._label.lineHeight;
  }

  set lineHeight(multiple: Numeric) {
    // A multiple of the font size has no unit, so the ratio stays out of it.
    this._label.lineHeight = Number(multiple);
  }

  /** The whole text. */
  showStory(): void {
    this._label.showStory();
    this.isRefreshAutoWH = true;
  }

  /** As many lines as fit; the last one ends with "..." when there are more. */
  showBookMark(): void {
    // Read from the label itself, where the limit is already in screen pixels.
    this._label.showHeight = this._label.maxHeight;
    this._label.showBookMark();
    this.isRefreshAutoWH = true;
  }

  /**
   * The label was attached by its element alone, not as a child, so it is disposed of here.
   */
  protected override _endElements(): void {
    this._label.dispose();
    super._endElements();
  }
}
