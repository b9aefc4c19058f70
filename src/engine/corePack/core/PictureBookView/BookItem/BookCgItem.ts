import { LSprite } from '../../../../root/LSprite';
import type { TermIntroductionList } from '../../../../root/TermIntroductionList';
import { WindowStatic } from '../../../../root/WindowStatic';
import { atlases } from '../../ExButton/atlases';
import { BookListBaseItem } from '../BookList/BookListBaseItem';
import { BookUIStatic } from '../BookUIStatic';
import type { BookCgData } from './BookCgData';
import { BookTextItem } from './BookTextItem';
import { centre, wholePixels } from './places';

/** An illustration on the page of a picture book: a picture in a frame, and its caption below. */
export class BookCgItem extends BookTextItem {
  private readonly _frame = new LSprite();
  private readonly _picture = new LSprite();
  /** The page has rolled to the caption, which stands far below the last entry. */
  private _isInView = false;

  constructor(
    private readonly _itemData: BookCgData,
    terms: TermIntroductionList,
  ) {
    super(_itemData.cmd, terms);
  }

  override initUI(): void {
    const { cg, role } = this._look;
    const { _frame, _picture, _text } = this;
    for (const part of [_frame, _picture]) {
      part.alpha = 0;
      this.addChild(part);
    }
    this.addChild(_text);
    const maxWidth = (cg.text_max_width / BookUIStatic.DES_WIDTH) * BookUIStatic.SCREEN_WIDTH;
    this._write(this._itemData.text, role.main_talk.font_size, cg.label_color, maxWidth);
    centre(_text, _text.width);
    this.fadeIn();
    if (this._itemData.cgUrl) this._loadPicture();
    else this._loaded();
  }

  override fadeIn(): void {
    this._fade([this._picture, this._frame], this._look.animation.aside_fade_time);
  }

  override settle(): void {
    this._isInView = true;
    this._checkComplete();
  }

  override showAllText(): void {
    if (this._isInView) super.showAllText();
  }

  protected override get _isComplete(): boolean {
    return this._isInView && super._isComplete;
  }

  private _loadPicture(): void {
    const { _frame, _picture } = this;
    const { x, y, w, h } = this._look.cg.cgBg.src;
    const loading = new Set([_frame, _picture]);
    for (const part of [_frame, _picture]) {
      const loaded = () => {
        if (loading.delete(part) && loading.size === 0) this._loaded();
      };
      part.addEventListener(LSprite.LOAD_COMPLETE, () => {
        if (part === _picture) this._layOut();
        // Nobody has waited for it.
        if (loading.size === 0) this.dispatch(BookListBaseItem.ITEM_LOAD_COMPLETE);
        loaded();
      });
      part.addEventListener(LSprite.LOAD_ERROR, loaded);
    }
    // Alone it would be a small empty box.
    _frame.visible = false;
    _frame.setAtlas(atlases.pictureBook, [x, y, w, h]);
    _picture.src = this._itemData.cgUrl;
  }

  /** Puts the frame around the picture, which is drawn smaller where the largest frame wouldn't hold it. */
  private _layOut(): void {
    const { cg_zoom, cgBg } = this._look.cg;
    const { size_grid_group, border = 0 } = cgBg;
    const { _frame, _picture, _text } = this;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const room = { width: cgBg.width - 2 * border, height: cgBg.height - 2 * border };
    const zoom = Math.min(cg_zoom, room.width / _picture.width, room.height / _picture.height);
    const width = _picture.width * zoom;
    const height = _picture.height * zoom;
    _picture.scale = zoom * scale;
    _frame.scale = scale;
    _frame.sizeGrid(size_grid_group, width + 2 * border, height + 2 * border);
    _frame.visible = true;
    centre(_picture, width * scale);
    centre(_frame, (width + 2 * border) * scale);
    _picture.y = wholePixels((border * scale) / BookUIStatic.SCREEN_HEIGHT);
    _text.y = wholePixels(((height + 2 * border) * scale) / BookUIStatic.SCREEN_HEIGHT);
  }
}
