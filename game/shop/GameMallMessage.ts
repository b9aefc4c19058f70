import { rt } from '../runtime/globals';
import type { DMall, DMallItem } from './DMall';
import { GoodsPage } from './GoodsPage';
import { itemCost } from './goods';
import type { ShopScreen } from './ShopScreen';
import { pictureAt, textAt } from './shopParts';

const FONT_SIZE = 18;
const GAP = 5;

/** Where the name stands, and how much room the text below has; pixels. */
const LAYOUTS: Record<string, Layout | undefined> = {
  '540x960': { top: 320, width: 287, height: 102 },
  '960x540': { top: 160, width: 336, height: 74 },
  '800x600': { top: 185, width: 336, height: 74 },
  '1280x720': { top: 252, width: 403, height: 74 },
};

interface Layout {
  top: number;
  width: number;
  height: number;
}

/** Other sizes are laid out like the one of their kind, and grow with it. */
function layoutFor(width: number, height: number): Layout {
  const known = LAYOUTS[`${width}x${height}`];
  if (known) return known;
  const [like, likeWidth] = width > height ? [LAYOUTS['1280x720']!, 1280] : [LAYOUTS['540x960']!, 540];
  const scaled = (length: number) => Math.round((length * width) / likeWidth);
  return { top: scaled(like.top), width: scaled(like.width), height: scaled(like.height) };
}

/** Shows one of the old shop's goods, and sells it. */
export class GameMallMessage extends GoodsPage {
  constructor(shop: ShopScreen, uiData: DMall, itemData: DMallItem, isBtn: boolean) {
    super(shop, itemData, isBtn);
    const { gGameWidth: w, gGameHeight: h } = rt;
    const { top, width, height } = layoutFor(w, h);
    const middle = (length: number) => Math.floor((w - length) / 2);
    const { itemFontName: font, itemNameFontSize, itemPriceFontSize } = itemData;
    const small = { font, fontSize: itemPriceFontSize || FONT_SIZE };
    pictureAt(this, uiData.buyMessagePic, { x: 0, y: 0 }, { w, h });
    const name = textAt(
      this,
      itemData.itemName,
      { font, fontSize: itemNameFontSize || FONT_SIZE },
      { x: 0, y: top },
    );
    name.setPosition(middle(name.textWidth), top);
    textAt(this, itemData.itemDesc, small, { x: middle(width), y: top + 42 }).setSize(width, height);
    this._addChoices(uiData.confirmBuyBtn, uiData.cancelBuyBtn);
    const { x, y } = uiData.cancelBuyBtn;
    const flower = pictureAt(this, uiData.flowerPic, { x, y: y - 50 });
    const price = isBtn ? itemCost(itemData) : itemData.itemPrice;
    const text = textAt(this, `${price}朵`, small, { x, y: y - 50 });
    const place = () => text.setPosition(x + (flower?.width ?? 0) + GAP, y - 50);
    if (flower) flower.successCB = place;
    place();
  }
}
