import type { TermIntroductionList } from '../../../../root/TermIntroductionList';
import { WindowStatic } from '../../../../root/WindowStatic';
import { BookUIStatic } from '../BookUIStatic';
import type { BookAsideData } from './BookAsideData';
import { BookTextItem } from './BookTextItem';
import { MARGIN_CORRECTION, wholePixels } from './places';

/** A narration on the page of a picture book. */
export class BookAsideItem extends BookTextItem {
  constructor(
    private readonly _itemData: BookAsideData,
    terms: TermIntroductionList,
  ) {
    super(_itemData.cmd, terms);
  }

  override initUI(): void {
    const { aside, list } = this._look;
    const { DES_WIDTH, DES_HEIGHT, SCREEN_WIDTH } = BookUIStatic;
    const { _text } = this;
    this.addChild(_text);
    _text.alpha = 0;
    const margin = (list.padding - MARGIN_CORRECTION) * WindowStatic.BASE_RATIO_SCALE;
    _text.x = aside.x / DES_WIDTH + margin / SCREEN_WIDTH;
    _text.y = wholePixels(aside.y / DES_HEIGHT);
    this._write(
      this._itemData.text,
      aside.font_size,
      aside.label_color,
      (aside.width / DES_WIDTH) * SCREEN_WIDTH,
    );
    // An unseen text leaves no gap either.
    if (_text.needHide) this.itemSpace = 0;
    this.fadeIn();
    this._loaded();
  }

  override fadeIn(): void {
    this._fade([this._text], this._look.animation.aside_fade_time);
  }
}
