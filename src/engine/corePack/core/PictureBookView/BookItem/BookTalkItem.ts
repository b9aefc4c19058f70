import { HTTPURL } from '../../../../config/HTTPURL';
import { LAdaptText } from '../../../../root/LAdaptText';
import { LSprite } from '../../../../root/LSprite';
import type { TermIntroductionList } from '../../../../root/TermIntroductionList';
import { WORD } from '../../../../root/textMarkup';
import { WindowStatic } from '../../../../root/WindowStatic';
import { BookUIStatic } from '../BookUIStatic';
import type { BookTalkData } from './BookTalkData';
import { BookTextItem } from './BookTextItem';
import { MARGIN_CORRECTION, place, wholePixels } from './places';

const WORDS = new RegExp(WORD, 'gu');
/** Codes that do nothing in a name. */
const DISABLED = ['#p', '#h', '#w', '#=', '#>', '#v', '#t', '#q'];
/** Between a portrait and what stands beside it, in design pixels, on top of what the look says. */
const BESIDE_PORTRAIT = 22;

/** A spoken line on the page of a picture book: the portrait, the name on its plate, and the line beside it. */
export class BookTalkItem extends BookTextItem {
  private readonly _plate = new LSprite();
  private readonly _name = new LAdaptText();
  private readonly _head: LSprite | null;

  /** Chapters may show their speakers' faces. */
  constructor(
    private readonly _itemData: BookTalkData,
    terms: TermIntroductionList,
    showsFace: boolean,
  ) {
    super(_itemData.cmd, terms);
    this._head = showsFace ? new LSprite() : null;
  }

  override initUI(): void {
    const { main_name, main_role_box, main_talk } = this._look.role;
    const { _plate, _name, _text, _head } = this;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    for (const part of [_plate, _name, _text]) this.addChild(part);
    if (_head) this.addChild(_head);
    const margin = this._look.list.padding - MARGIN_CORRECTION;
    // Without a face the name begins in its place, and the line has the more room.
    const room = _head ? 0 : main_name.x - main_role_box.head_x;
    const left = margin - room + (_head ? BESIDE_PORTRAIT : 0);

    _text.alpha = 0;
    place(_text, main_talk.x + left, 0);
    const margins = 2 * WindowStatic.BASE_RATIO_X * BookUIStatic.SCREEN_WIDTH;
    const maxWidth = (main_talk.max_width + room) * scale + margins;
    this._write(this._itemData.talkText, main_talk.font_size, main_talk.font_color, maxWidth);

    _name.disableEffect(DISABLED);
    const nameWidth = main_name.max_width * scale;
    _name.setConfig(main_name.font_color, this._nameSize(Math.floor(main_name.font_size * scale), nameWidth));
    _name.maxWidth = nameWidth;
    _name.text = this._itemData.name;
    _name.showAllText();
    place(_plate, main_name.x + left, main_name.y);
    _plate.scale = scale;
    _plate.visible = Boolean(this._itemData.name);
    this._layOutName();

    this.fadeIn();
    this._load(margin);
  }

  override fadeIn(): void {
    this._fade([this._text], this._look.animation.talk_fade_time);
  }

  private _load(margin: number): void {
    const { main_name, main_role_box } = this._look.role;
    const { _plate, _head } = this;
    const loading = new Set(_head ? [_plate, _head] : [_plate]);
    const loaded = (part: LSprite) => {
      if (loading.delete(part) && loading.size === 0) this._loaded();
    };
    for (const part of loading) {
      part.addEventListener(LSprite.LOAD_COMPLETE, () => {
        if (part === _head) this._fitHead(part);
        loaded(part);
      });
      part.addEventListener(LSprite.LOAD_ERROR, () => loaded(part));
    }
    if (_head) {
      place(_head, main_role_box.head_x + margin, 0);
      _head.y = _plate.y;
      _head.src = this._itemData.headUrl;
    }
    _plate.src = HTTPURL.CDN_URL + main_name.pic_src;
  }

  /** A word that is wider than the plate is written smaller, not broken. */
  private _nameSize(fontSize: number, room: number): number {
    const words = this._itemData.name.match(WORDS) ?? [];
    const widths = words.map(text => this._name.measureTextWidth({ text, fontSize }));
    return Math.floor(fontSize * Math.min(1, room / Math.max(1, ...widths)));
  }

  /** The portrait leaves the name free. */
  private _fitHead(head: LSprite): void {
    const { main_name, main_role_box } = this._look.role;
    const room = main_name.x - main_role_box.head_x;
    const zoom = Math.min(main_role_box.head_zoom, room / head.width);
    head.scale = zoom * WindowStatic.BASE_RATIO_SCALE;
  }

  /** Makes the plate as large as the name needs it, and puts the line level with the name. */
  private _layOutName(): void {
    const { min_width, talk_text_area, size_grid_group } = this._look.role.main_name;
    const [top, bottom, left, right] = talk_text_area;
    const { _plate, _name } = this;
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = BookUIStatic;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const width = _name.width / scale;
    const plateWidth = Math.max(width, min_width) + left + right;
    const nameLeft = width < min_width ? (plateWidth - width) / 2 : left;
    _name.x = _plate.x + (nameLeft * scale) / SCREEN_WIDTH;
    _name.y = _plate.y + wholePixels((top * scale) / SCREEN_HEIGHT);
    // The middle of the first line stands beside that of the name.
    const drop = (heightOfLine(_name) - heightOfLine(this._text)) / 2;
    this._text.y = _name.y + wholePixels(drop / SCREEN_HEIGHT);
    _plate.sizeGrid(size_grid_group, plateWidth, _name.height / scale + top + bottom);
  }
}

const heightOfLine = ({ fontSize, lineHeight }: LAdaptText) => fontSize * lineHeight;
