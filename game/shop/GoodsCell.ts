import type { DButtonIndex, DFileName } from '../data/DRecords';
import type { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import type { ONButton } from '../display/ONButton';
import type { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { type Goods, offerOf } from './goods';
import { buyAction } from './orders';
import type { ShopScreen } from './ShopScreen';
import { type Place, pictureAt, type ShopFont, type Size, shopButton, textAt } from './shopParts';

interface Picture {
  file: DFileName;
  at: Place;
  size?: Size;
}

interface Line {
  font: ShopFont;
  at: Place;
}

/** Where the parts of a cell stand, counted from its corner, and how they look. */
interface CellLook {
  at: Place;
  ground: Picture;
  frame: Picture;
  picture: Picture;
  /** Stands in the shop, above all cells. */
  button: DButtonIndex;
  /** Take the button's place once the goods are owned or off sale. */
  owned: DFileName;
  gone: DFileName;
  flower: Picture;
  price: Line;
  name: Line;
}

/** One of the goods in a shop, with its button. */
export abstract class GoodsCell extends OContainer {
  readonly btnBuy: ONButton | undefined;
  protected readonly itemNameText: OText;
  protected readonly itemPic: OBitmap | undefined;
  private readonly itemEnablePic: OBitmap | undefined;
  private readonly itemDisabledPic: OBitmap | undefined;
  private readonly itemPriceText: OText;

  constructor(
    readonly itemData: Goods,
    protected readonly parentContainer: ShopScreen,
    look: CellLook,
  ) {
    super();
    this.setPosition(look.at.x, look.at.y);
    parentContainer.addChild(this);
    const add = ({ file, at, size }: Picture) => pictureAt(this, file, at, size);
    add(look.ground);
    add(look.frame);
    this.itemPic = add(look.picture);
    this.itemDisabledPic = add({ file: look.gone, at: look.button });
    this.itemEnablePic = add({ file: look.owned, at: look.button });
    add(look.flower);
    this.itemPriceText = textAt(this, this._price(itemData.itemPrice), look.price.font, look.price.at);
    this.itemNameText = textAt(this, itemData.itemName, look.name.font, look.name.at);
    // Works that are published ahead of their time sell nothing yet.
    const buy = rt.timerPublish ? undefined : () => buyAction(itemData);
    this.btnBuy = shopButton(look.button, buy, look.at);
    this.addEvent('click', () => parentContainer.showItemDetail(itemData, false));
    this.update();
  }

  /** The words for a price. */
  protected abstract _price(flowers: number): string;

  /** Shows what the reader can do with the goods now. */
  update(): void {
    const offer = offerOf(this.itemData);
    this.btnBuy?.setVisible(offer === 'buy' || offer === 'use');
    this.itemEnablePic?.setVisible(offer === 'owned');
    this.itemDisabledPic?.setVisible(offer === 'gone');
    this.itemPriceText.setText(this._price(offer === 'use' ? 0 : this.itemData.itemPrice));
  }

  override dispose(): void {
    const { parentContainer, btnBuy } = this;
    if (btnBuy) parentContainer.removeChild(btnBuy);
    parentContainer.removeChild(this);
  }
}
