/*
 * Draws a line and a number at each section bound inside the bar, and a number alone at both ends.
 * Places are fractions of the screen's width, counted from the bar's left end.
 */
import { across, down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import type { BarSections } from '../../file/valueBarRecord';
import type { TrackLook } from './barLook';

/** Descriptions count the places of these texts by the width of a screen of 9 to 16. */
const TEXT_RATIO = WindowStatic.BASE_UI_HEIGHT / WindowStatic.BASE_UI_WIDTH;

/** The values at the ends of the bar and where one section ends and the next begins. */
export class ProgressSectionItem extends LSprite {
  constructor(private readonly _look: TrackLook) {
    super();
  }

  initMark({ section_list }: BarSections, max: number, min: number): void {
    const { progressItem, progressSectionItem, maxWidth } = this._look;
    const { width, height, color } = progressSectionItem.item;
    const { BASE_RATIO_SCALE } = WindowStatic;
    const barWidth = across(maxWidth);
    for (const { section_value } of section_list) {
      const value = Number(section_value);
      // Bounds at the ends are left out, because both ends get their texts after the loop.
      if (value >= max || value <= min) continue;
      // With a range of 0 to 200, a bound of 50 stands at a quarter of the bar.
      const x = ((value - min) / (max - min)) * barWidth;
      const mark = new LSprite();
      mark.drawRect(width * BASE_RATIO_SCALE, (height - 1) * BASE_RATIO_SCALE, color);
      mark.x = x;
      this.addChild(mark);
      this._addText(value, x, 1);
    }
    this._addText(min, 0);
    this._addText(max, barWidth);
    this.y = down(progressItem.y);
  }

  private _addText(value: number, x: number, lowered = 0): void {
    const { textSize, textColor, y } = this._look.progressSectionItem.text;
    const text = new LText();
    text.textSize = textSize * WindowStatic.BASE_RATIO_SCALE;
    text.textColor = textColor;
    text.text = String(value);
    // Centres the text on `x`. Its width is in pixels and depends on size and content, so both are
    // set before.
    text.x = x - text.width / 2 / WindowStatic.SCREEN_WIDTH;
    text.y = down((y + lowered) * TEXT_RATIO);
    this.addChild(text);
  }
}
