import { OBitmap } from '../display/OBitmap';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { type Scene, scenes } from '../runtime/scenes';
import { refreshShopFlower } from './books';
import type { DMall, DMallItem } from './DMall';
import { GameMallItem } from './GameMallItem';
import { GameMallMessage } from './GameMallMessage';
import type { Goods } from './goods';
import { ShopScreen } from './ShopScreen';
import { pictureAt } from './shopParts';

/** What the app is asked for: flowers, not goods. */
const FLOWERS = 6;

/** The shop of the first works, which has all its goods on one page. */
export class SGameMall extends ShopScreen {
  readonly kind = 'SGameMall';
  readonly uiData: DMall = rt.tv.gameMallBin!;

  constructor(fps = 0) {
    super(fps);
    rt.gLoadAssets!.prepare(this, 'Mall');
  }

  protected override _build(): void {
    const shop = this.uiData;
    pictureAt(this, shop.bgPic, { x: 0, y: 0 });
    this._addSeller();
    const font = { font: shop.flowerCountFont, fontSize: shop.flowerCountFontSize };
    const { flowerCountTextPos: label, flowerPicPos: flower, flowerCountPos: number } = shop;
    this._addBalance('剩余鲜花:', { font, label, flower, number }, shop.flowerPic);
    this._addButton(shop.payBtn, () => this.pay());
    this._addButton(shop.rewardAuthorBtn, () => this.pay());
    this._showCells(shop.items.map(each => new GameMallItem(each, this, shop)));
    this._addButton(shop.closeBtn, () => this.dispose());
  }

  /** Stands in the bottom right corner, however large he is. */
  private _addSeller(): void {
    const { rightPic } = this.uiData;
    if (rightPic.IsNil) return;
    const place = () => seller.setPosition(rt.gGameWidth - seller.width, rt.gGameHeight - seller.height);
    const seller = new OBitmap(`Graphics/Half/${rightPic}`, () => place());
    place();
    this.addChild(seller);
  }

  /** Opens the app's top-up of flowers. */
  pay(): void {
    if (GloableData.getInstance().getIsUnaudited()) {
      rt.hintMessage.setHint('本作品尚未过审，不能赠送鲜花', '#FFFFFF');
      return;
    }
    const { tv } = rt;
    host.SAL_payMoney(FLOWERS, 0, null, null, () => {
      if (rt.tv !== tv) return; // the player has been left
      rt.account.refreshUserData();
      tv.getFlower(refreshShopFlower);
    });
  }

  protected override _pageOf(data: Goods, showButton: boolean): GameMallMessage {
    return new GameMallMessage(this, this.uiData, data as DMallItem, showButton);
  }

  /** Wherever it was opened, the story goes on. */
  protected override _behind(): Scene {
    return new scenes.SGame();
  }
}
