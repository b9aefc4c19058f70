import { DARK, type Drawing, LIT, type PlainDrawings, RAISED } from './PlainDrawings';
import type { Area, ButtonPlace, Place } from './records';

const MUTED = '#8d96b3';
/** How many goods have room at once. */
export const ON_A_PAGE = 6;

/** Where the old shop writes the name and text of goods, in pixels of the games that it was made for. */
const WIDE = { width: 1280, top: 252, height: 74 };
const UPRIGHT = { width: 540, top: 320, height: 102 };
const SMALL = { width: 960, top: 160, height: 74 };

type ButtonName =
  'buy' | 'confirm' | 'cancel' | 'minus' | 'plus' | 'back' | 'on' | 'topUp' | 'reward' | 'close';

/** How shops look in works that bring no drawings for them, and where everything stands there. */
export class ShopLook {
  readonly buttons: Record<ButtonName, ButtonPlace>;
  /** Files of "Graphics/UI/": behind the shop, behind goods shown alone, there in the old shop, and in each cell. */
  readonly pictures: Record<
    'page' | 'goods' | 'oldGoods' | 'goodsFrame' | 'cell' | 'frame' | 'flower' | 'owned' | 'gone',
    string
  >;
  /** The first cell, and where the goods' picture, name and text stand in each. */
  readonly cell: Area;
  readonly frame: Area;
  readonly name: Place;
  readonly text: Area;
  /** The card of goods shown alone, and what the old shop has there. */
  readonly card: Area;
  readonly oldCard: Area;
  /** Where the reader's flowers are counted. */
  readonly purse: Area;
  private readonly _columns: number;

  constructor(
    private readonly _drawings: PlainDrawings,
    /** Room for whoever sells, beside the goods. */
    sellerWidth = 0,
  ) {
    const { width, height, px, close } = _drawings;
    this._columns = width > height ? 3 : 2;
    const across = Math.floor((width - px(36 + sellerWidth)) / this._columns);
    const down = Math.floor((height - px(220)) / (ON_A_PAGE / this._columns));
    this.cell = { x: px(28), y: px(124), width: across - px(20), height: down - px(20) };
    const isHigh = width < height;
    const inner = this.cell.width - px(28);
    this.frame = { x: px(14), y: px(14), width: isHigh ? inner : px(108), height: px(isHigh ? 100 : 108) };
    this.name = isHigh ? { x: px(20), y: px(120) } : { x: px(138), y: px(18) };
    const textY = this.name.y + px(38);
    const room = this.cell.height - px(104) - textY;
    this.text = { ...this.name, y: textY, width: this.cell.width - this.name.x - px(14), height: room };
    this.purse = { x: close.x - px(292), y: px(38), width: px(268), height: px(56) };
    this.card = middleOf(_drawings, Math.min(px(680), width - px(64)), px(298), px(-54));
    this.oldCard = this._oldCard();
    this.buttons = this._drawButtons();
    this.pictures = this._drawPictures();
  }

  /** Where the cell of goods stands, by their place in the shop. */
  placeOf(at: number): Place {
    const { x, y, width, height } = this.cell;
    const gap = this._drawings.px(20);
    const place = at % ON_A_PAGE;
    const row = Math.floor(place / this._columns);
    return { x: x + (place % this._columns) * (width + gap), y: y + row * (height + gap) };
  }

  /** Its text has a fixed place; the price stands right above the buttons. */
  private _oldCard(): Area {
    const { width, height, px } = this._drawings;
    const like = width < height ? UPRIGHT : width === SMALL.width ? SMALL : WIDE;
    const scale = width / like.width;
    const card = middleOf(this._drawings, px(560), 0);
    const y = like.top * scale - px(36);
    return { ...card, y: Math.round(y), height: Math.round((42 + like.height) * scale) + px(36) + 52 };
  }

  private _drawButtons(): Record<ButtonName, ButtonPlace> {
    const { width, height, px, style, close } = this._drawings;
    const { cell, card } = this;
    const high = px(84);
    const label = { width: px(128), height: high };
    const wide = { width: px(240), height: high };
    const square = { width: high, height: high };
    const textSize = px(30);
    const main = { fill: LIT, opacity: 1, textColour: DARK, textSize };
    const onCard = { fill: DARK, opacity: 0.55 };
    const below = card.y + card.height + px(24);
    const foot = height - px(100);
    const middle = width / 2;
    const count = card.y + px(190);
    const right = card.x + card.width - px(24);
    return {
      buy: style('plain-buy', label, '购买', { ...main, textSize: px(28) }).at(
        cell.width - label.width - px(12),
        cell.height - high - px(12),
      ),
      cancel: style('plain-cancel', wide, '取消', { textSize }).at(middle - px(256), below),
      confirm: style('plain-confirm', wide, '确定', main).at(middle + px(16), below),
      minus: style('plain-minus', square, '−', onCard).at(right - px(244), count),
      plus: style('plain-plus', square, '+', onCard).at(right - high, count),
      back: style('plain-back-page', square, '‹').at(middle - px(168), foot),
      on: style('plain-next-page', square, '›').at(middle + px(84), foot),
      topUp: style('plain-top-up', wide, '充值鲜花', { textSize }).at(middle - px(256), foot),
      reward: style('plain-reward', wide, '打赏作者', { textSize }).at(middle + px(16), foot),
      close,
    };
  }

  private _drawPictures(): ShopLook['pictures'] {
    const { width, height, px, drawing } = this._drawings;
    const whole = { width, height };
    const radius = px(18);
    const frame = { radius, opacity: 0.55 };
    const mark = {
      width: px(128),
      height: px(84),
      radius,
      opacity: 0.4,
      textColour: MUTED,
      textSize: px(24),
    };
    const card = (area: Area): Drawing => ({
      ...whole,
      opacity: 0.8,
      shapes: [{ ...area, radius: px(24), fill: RAISED }],
    });
    this._drawings.files['Graphics/UI/plain-flower.svg'] = flower(px(30));
    return {
      page: drawing('UI', 'plain-shop', {
        ...whole,
        shapes: [{ ...this.purse, radius: px(28), fill: RAISED, opacity: 0.7 }],
        captions: [{ text: '商店', x: px(76), y: px(66), size: px(42) }],
      }),
      goods: drawing('UI', 'plain-goods', card(this.card)),
      oldGoods: drawing('UI', 'plain-old-goods', card(this.oldCard)),
      cell: drawing('UI', 'plain-cell', { ...this.cell, radius, fill: RAISED, opacity: 0.8 }),
      frame: drawing('UI', 'plain-frame', { ...this.frame, ...frame }),
      goodsFrame: drawing('UI', 'plain-goods-frame', { width: px(128), height: px(128), ...frame }),
      flower: 'plain-flower.svg',
      owned: drawing('UI', 'plain-owned', { ...mark, text: '已拥有' }),
      gone: drawing('UI', 'plain-gone', { ...mark, text: '已下架' }),
    };
  }
}

function middleOf({ width, height }: PlainDrawings, w: number, h: number, lift = 0): Area {
  return { x: Math.round((width - w) / 2), y: Math.round((height - h) / 2) + lift, width: w, height: h };
}

/** What is paid with. */
function flower(size: number): string {
  const petals = Array.from({ length: 5 }, (_, at) => {
    const turn = `rotate(${at * 72} 50 50)`;
    return `<circle cx="50" cy="26" r="20" fill="#f08a8f" transform="${turn}"/>`;
  });
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 100 100">` +
    `${petals.join('')}<circle cx="50" cy="50" r="14" fill="#ffe0a3"/></svg>`
  );
}
