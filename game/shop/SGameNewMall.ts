import { animationAt } from '../data/AnimationFiles';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import type { ODisplayObject } from '../display/ODisplayObject';
import type { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { picturesOf } from '../screens/SystemScreen';
import { CAnimation } from '../stage/CAnimation';
import type { DNewMall, GoodData } from './DNewMall';
import type { Goods } from './goods';
import { SGameNewMallBuyItem } from './SGameNewMallBuyItem';
import { SGameNewMallItem } from './SGameNewMallItem';
import { ShopScreen } from './ShopScreen';
import { pictureAt, textAt } from './shopParts';

const ON_A_PAGE = 6;

/** The shop with pages. */
export class SGameNewMall extends ShopScreen {
  readonly kind = 'SGameNewMall';
  readonly mallViewData: DNewMall = rt.tv.gameNewMall!;
  pageCurrentNumber = 1;
  pageTotalNumber = 0;
  private _pageText: OText | undefined;

  constructor(fps = 0) {
    super(fps);
    rt.gLoadAssets!.prepare(this, 'NewMall');
  }

  protected override _build(): void {
    const shop = this.mallViewData;
    pictureAt(this, shop.backPic, { x: 0, y: 0 });
    pictureAt(this, shop.viewItemPortPic, shop.viewItemPortPicPos, shop.viewItemPortPicSize);
    this.showHalf();
    this.pageTotalNumber = Math.ceil(shop.goodList.goodCount / ON_A_PAGE);
    this.initTurnPageBtn();
    this.sortMallItem();
    this.changePage(1);
    const { flowerHuaTx: font, flowerHuaTxPos: label, flowerPicPos, flowerHuaNumbuerPos } = shop;
    const row = { font, label, flower: { x: flowerPicPos.x, y: label.y } };
    this._addBalance(
      '剩余鲜花',
      { ...row, number: { x: flowerHuaNumbuerPos.x, y: label.y } },
      shop.flowerPic,
    );
    this._addButton(shop.closeBtn, () => this.dispose());
  }

  /** Who sells: a picture, or an animation that may come a little later. */
  showHalf(): void {
    const { halfPic, halfPos, animation } = this.mallViewData;
    if (!animation) {
      pictureAt(this, halfPic, halfPos);
      return;
    }
    const place = new OContainer();
    this.addChild(place);
    const { animations } = rt.tv.data;
    const show = () => {
      if (this._isGone) return;
      place.clearChildren();
      place.addChild(this._figure());
    };
    animations.load([animation], () => {
      animations.await(animation, show);
      show();
    });
  }

  /** The animation, or the picture that stands for it while it's missing. */
  private _figure(): ODisplayObject {
    const { halfPos, animation, oafInfo } = this.mallViewData;
    const data = animationAt(animation);
    if (!data) {
      const picture = new OBitmap(`Graphics/Oafs/${oafInfo.oafName}/${oafInfo.errorPic}`);
      picture.setPosition(halfPos.x, halfPos.y);
      return picture;
    }
    const figure = new CAnimation(data.MaxWidth, data.MaxHeight);
    const actions = oafInfo.indexs.map(({ actIndex, actType }) => `${actIndex},${actType}`);
    figure.loadData(animation, actions, '');
    return figure;
  }

  initTurnPageBtn(): void {
    const { nextPageBtn, previousPageBtn, pageNumber, numberPagePos } = this.mallViewData;
    for (const [name, { index }] of Object.entries({ nextPageBtn, previousPageBtn })) {
      if (!picturesOf(index)) host.SAL_log(`the shop's ${name} has no pictures`);
    }
    if (this.pageTotalNumber < 2) return;
    // Arrows are thin: their transparent parts count.
    this._addButton(nextPageBtn, () => this._turn(1))?.setTransparencyFiltering(false);
    this._addButton(previousPageBtn, () => this._turn(-1))?.setTransparencyFiltering(false);
    this._pageText = textAt(this, '', pageNumber, numberPagePos);
  }

  private _turn(step: number): void {
    const page = this.pageCurrentNumber + step;
    if (page >= 1 && page <= this.pageTotalNumber) this.changePage(page);
  }

  sortMallItem(): void {
    this.mallViewData.goodList.goods.sort((a, b) => a.itemId - b.itemId);
  }

  changePage(page: number): void {
    this.pageCurrentNumber = page;
    for (const cell of this.mallItems) cell.dispose();
    const goods = this.mallViewData.goodList.goods.slice((page - 1) * ON_A_PAGE, page * ON_A_PAGE);
    this._showCells(goods.map(each => new SGameNewMallItem(each, this, this.mallViewData)));
    this._pageText?.setText(`${page} / ${this.pageTotalNumber}`);
  }

  protected override _pageOf(data: Goods, showButton: boolean): SGameNewMallBuyItem {
    return new SGameNewMallBuyItem(this, this.mallViewData, data as GoodData, showButton);
  }

  /** Faded out it's always left. */
  override fadeScene(frames = 0): void {
    super.fadeScene(frames);
  }
}
