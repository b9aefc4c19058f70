import type { DFileName } from '../data/DRecords';
import type { OText } from '../display/OText';
import { Panel } from '../display/Panel';
import { GloableData } from '../runtime/GloableData';
import { gloableStaticData } from '../runtime/GloableStaticData';
import { rt } from '../runtime/globals';
import { SystemScreen } from '../screens/SystemScreen';
import { refreshShopInfo } from './books';
import type { GoodsCell } from './GoodsCell';
import type { GoodsPage } from './GoodsPage';
import type { Goods } from './goods';
import { PurchaseResultMessage } from './PurchaseResultMessage';
import { setNewMallCount } from './purchaseRecords';
import { ShopLayer } from './ShopLayer';
import { type Place, pictureAt, type ShopFont, textAt } from './shopParts';

const LEVEL = 6600;

/** A shop: the scene while the reader looks at its goods and buys them. */
export abstract class ShopScreen extends SystemScreen {
  /** Those on show. */
  mallItems: GoodsCell[] = [];
  private _balance: OText | undefined;

  constructor(fps = 0) {
    super(LEVEL, fps);
  }

  override init(): void {
    setNewMallCount();
    this._build();
    this._fadeIn();
    refreshShopInfo(this);
  }

  protected abstract _build(): void;

  protected _addBalance(
    label: string,
    look: { font: ShopFont; label: Place; flower: Place; number: Place },
    flower: DFileName,
  ): void {
    textAt(this, label, look.font, look.label);
    pictureAt(this, flower, look.flower);
    this._balance = textAt(this, '', look.font, look.number);
    this.resetFlowerNumberText();
  }

  /** All buttons lie above all cells. */
  protected _showCells(cells: GoodsCell[]): void {
    this.mallItems = cells;
    for (const { btnBuy } of cells) if (btnBuy) this.addChild(btnBuy);
  }

  /** Shows what the reader owns and can pay. */
  updateItem(): void {
    this.resetFlowerNumberText();
    for (const cell of this.mallItems) cell.update();
  }

  resetFlowerNumberText(): void {
    this._balance?.setText(`${GloableData.getInstance().getFlower()} 朵`);
  }

  stepBack(): boolean {
    const top = this.childList.at(-1);
    const isOver = top instanceof ShopLayer || top instanceof Panel;
    if (isOver) top.dispose();
    return isOver;
  }

  /** With its button the page sells, else it only shows. */
  showItemDetail(data: Goods, showButton: boolean): void {
    this.addChild(this._pageOf(data, showButton));
  }

  protected abstract _pageOf(data: Goods, showButton: boolean): GoodsPage;

  /** The reader has paid for goods, or owned them: they do what they're for. */
  successPurchase(itemID: number | string, count: number): void {
    rt.mallProxy.useItemOnly(itemID, count);
    this.updateItem();
    this.showStatusView(gloableStaticData.BUY_ITEM_RESULT_STATUS_SUCCESS);
  }

  showStatusView(type: number): void {
    const isBought = type === gloableStaticData.BUY_ITEM_RESULT_STATUS_SUCCESS;
    this.addChild(new PurchaseResultMessage(isBought ? '购买成功' : '购买失败', '确定'));
  }
}
