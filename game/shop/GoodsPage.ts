import type { DButtonIndex } from '../data/DRecords';
import { GloableData } from '../runtime/GloableData';
import { AccountDetailConfirmInShop } from './AccountDetailConfirmInShop';
import { type Goods, unitsLeft } from './goods';
import { proceedCreateOrder } from './orders';
import { ShopLayer } from './ShopLayer';
import type { ShopScreen } from './ShopScreen';
import { shopButton } from './shopParts';

/** Shows one of the goods alone, and sells it when it was opened by its button. */
export abstract class GoodsPage extends ShopLayer {
  buyNumber = 1;
  /** Units of the goods that had been used when the page opened. */
  private readonly _usedBefore: number;

  constructor(
    protected readonly _shop: ShopScreen,
    readonly itemData: Goods,
    /** Whether it sells; else a tap anywhere closes it. */
    readonly isBtn: boolean,
  ) {
    super();
    this._usedBefore = GloableData.getInstance().reader.used(itemData.itemId);
  }

  protected _addChoices(confirm: DButtonIndex, cancel: DButtonIndex): void {
    if (!this.isBtn) {
      this.addEvent('click', () => this.dispose());
      // The way back stands alone, between the places of two.
      const [x, y] = [(confirm.x + cancel.x) / 2, (confirm.y + cancel.y) / 2];
      this._addButton({ ...cancel, x, y }, () => this.dispose());
      return;
    }
    this._addButton(confirm, () => this.clickConfirm());
    this._addButton(cancel, () => this.dispose());
  }

  protected _addButton(place: DButtonIndex, clicked: () => void): void {
    const button = shopButton(place, clicked);
    if (!button) return;
    button.setTransparencyFiltering(true);
    button.settle();
    this.addChild(button);
  }

  /** What the reader owns is used first; only what's beyond that is ordered. */
  clickConfirm(): void {
    const { itemData, buyNumber, _shop } = this;
    const { itemId, itemPrice } = itemData;
    this.dispose();
    if (buyNumber <= 0) return;
    if (buyNumber <= unitsLeft(itemData)) _shop.successPurchase(itemId, buyNumber);
    else if (GloableData.getInstance().getFlower() >= itemPrice * buyNumber)
      proceedCreateOrder(itemId, buyNumber, this._usedBefore);
    else this.showMessage();
  }

  /** The shop's flowers don't suffice. */
  showMessage(): void {
    const question = new AccountDetailConfirmInShop(this.itemData, this.buyNumber, this._usedBefore);
    this._shop.addChild(question);
    question.init();
  }
}
