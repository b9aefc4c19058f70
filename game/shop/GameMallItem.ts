import type { DMall, DMallItem } from './DMall';
import { GoodsCell } from './GoodsCell';
import type { ShopScreen } from './ShopScreen';
import type { Place, Size } from './shopParts';

const FONT_SIZE = 18;

/** One of the goods in the old shop. */
export class GameMallItem extends GoodsCell {
  constructor(goods: DMallItem, shop: ShopScreen, { flowerPic }: DMall) {
    const { itemFontName: font, itemPicBGPos, itemPicBGSize, itemPicSize, itemPricePos } = goods;
    super(goods, shop, {
      at: goods.itemPos,
      ground: { file: goods.itemBgPic, at: { x: 0, y: 0 }, size: goods.itemSize },
      frame: { file: goods.itemPicBG, at: itemPicBGPos, size: itemPicBGSize },
      picture: {
        file: goods.itemPic,
        at: middleOf(itemPicBGPos, itemPicBGSize, itemPicSize),
        size: itemPicSize,
      },
      button: goods.itemBuyBtn,
      owned: goods.itemEnable,
      gone: goods.itemDisabled,
      flower: { file: flowerPic, at: goods.priceFlowerPos },
      price: {
        font: { font, fontSize: goods.itemPriceFontSize || FONT_SIZE },
        at: { x: itemPricePos.x + 10, y: itemPricePos.y },
      },
      name: { font: { font, fontSize: goods.itemNameFontSize || FONT_SIZE }, at: goods.itemNamePos },
    });
  }

  protected override _price(flowers: number): string {
    return `${flowers} 朵`;
  }
}

function middleOf({ x, y }: Place, outer: Size, inner: Size): Place {
  return { x: x + Math.floor((outer.w - inner.w) / 2), y: y + Math.floor((outer.h - inner.h) / 2) };
}
