import type { DNewMall, GoodData } from './DNewMall';
import { GoodsCell } from './GoodsCell';
import type { ShopScreen } from './ShopScreen';
import { textAt } from './shopParts';

/** One of the goods on a page of the shop. */
export class SGameNewMallItem extends GoodsCell {
  constructor(goods: GoodData, shop: ShopScreen, { flowerPic, ...shown }: DNewMall) {
    super(goods, shop, {
      at: goods.itemPoint,
      ground: { file: goods.itemViewBg, at: { x: 0, y: 0 }, size: goods.itemViewBGSize },
      frame: { file: goods.itemPicBg, at: goods.itemPicBgPos, size: goods.itemPicBgSize },
      picture: { file: goods.itemPic, at: goods.itemPicPos, size: goods.itemPicSize },
      button: goods.itemCommityBtn,
      owned: goods.itemEnablePic,
      gone: goods.itemDisabledPic,
      flower: { file: flowerPic, at: goods.itemPriceFlowerPos },
      price: { font: goods.itemPriceFontPro, at: goods.itemPricePos },
      name: { font: goods.itemNameFontPro, at: goods.itemNamePos },
    });
    this.btnBuy?.setTransparencyFiltering(true);
    this.itemNameText.setVisible(shown.viewIsShowItemName);
    this.itemPic?.setVisible(shown.viewIsShowItemPic);
    if (!shown.viewIsShowItemDesc) return;
    const { itemDesc, itemDescFontPro, itemDescSize } = goods;
    const { width, height } = itemDescSize;
    textAt(this, itemDesc, itemDescFontPro, itemDescSize).setSize(width, height);
  }

  protected override _price(flowers: number): string {
    return ` ${flowers}朵`;
  }
}
