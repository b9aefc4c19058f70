import type { OText } from '../display/OText';
import { gloableStaticData } from '../runtime/GloableStaticData';
import type { DNewMall, GoodData, GoodDetailPage } from './DNewMall';
import { GoodsPage } from './GoodsPage';
import { unitsLeft } from './goods';
import type { ShopScreen } from './ShopScreen';
import { pictureAt, textAt } from './shopParts';

/** As many as can be bought at once. */
const MOST = 99;

/** Shows one of the shop's goods, lets the reader choose how many he wants, and sells them. */
export class SGameNewMallBuyItem extends GoodsPage {
  private readonly _look: GoodDetailPage;
  private readonly _total: OText;
  private _number: OText | undefined;

  constructor(
    shop: ShopScreen,
    { goodDetailPage: look, flowerPic }: DNewMall,
    override readonly itemData: GoodData,
    isBtn: boolean,
  ) {
    super(shop, itemData, isBtn);
    this._look = look;
    this.buyNumber = look.varIndex || 1;
    const { itemDescFontPro, itemNameFontPro } = itemData;
    pictureAt(this, look.bg, { x: 0, y: 0 });
    pictureAt(this, look.itemPicBg, look.itemPicBgPos, look.itemPicBgSize);
    if (look.isShowItemPic) pictureAt(this, itemData.itemPic, look.itemPicPos, look.itemPicSize);
    if (look.isShowItemDec) {
      const { width, height } = look.itemDescSize;
      textAt(this, itemData.itemDesc, itemDescFontPro, look.itemDescSize).setSize(width, height);
    }
    if (look.isShowItemName) textAt(this, itemData.itemName, itemNameFontPro, look.itemNamePos);
    const font = look.isShowItemName ? itemNameFontPro : itemDescFontPro;
    textAt(this, '总价：', font, look.itemAllPriceTxtPos);
    pictureAt(this, flowerPic, look.itemAllPricePicPos);
    const isOwned = isBtn && this.buyNumber <= unitsLeft(itemData);
    this._total = textAt(this, this._price(isOwned), font, look.itemAllPriceNumPos);
    if (isBtn && this._isCounted) {
      this._number = textAt(this, String(this.buyNumber), font, look.buyNumPos);
      this._addButton(look.addBtn, () => this.clickAdd());
      this._addButton(look.minusBtn, () => this.clickMinus());
    }
    this._addChoices(look.confirmBtn, look.cancaleBtn);
  }

  /** Only values that return are bought by the dozen. */
  private get _isCounted(): boolean {
    const { isRepeat, itemType } = this.itemData;
    return this._look.isShowBuyNumber && isRepeat && itemType === gloableStaticData.MALL_VAR_TYPE;
  }

  private _price(isOwned: boolean): string {
    return ` ${isOwned ? 0 : this.itemData.itemPrice * this.buyNumber} 朵`;
  }

  clickAdd(): void {
    this.buyNumber = this.buyNumber < MOST ? this.buyNumber + 1 : 1;
    this.setBuyNumText();
  }

  clickMinus(): void {
    this.buyNumber = this.buyNumber > 1 ? this.buyNumber - 1 : MOST;
    this.setBuyNumText();
  }

  /** Owned units are used up before others are bought: as long as there are some, the number stays among them. */
  setBuyNumText(): void {
    const left = unitsLeft(this.itemData);
    if (left > 0 && this.buyNumber > left) this.buyNumber = this.buyNumber === left + 1 ? 1 : left;
    this._total.setText(this._price(left > 0));
    this._number?.setText(this.buyNumber);
  }
}
