import {
  DButtonIndex,
  DFileName,
  DFontProperty,
  DMallItemAttribute,
  DPoint,
  DViewport,
  DViewSize,
  OAFIndexInfo,
} from '../data/DRecords';
import type { OByteReader } from '../data/OByteReader';
import { findGoods, type Goods, picturesIn, readGoods } from './goods';

/** The animated figure beside the goods, and what stands there while it's missing. */
class OAFInfo {
  readonly oafName: string;
  readonly indexs: OAFIndexInfo[];
  readonly errorPic: DFileName;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.oafName = reader.readString();
    this.indexs = reader.readList(each => new OAFIndexInfo(each));
    this.errorPic = new DFileName(reader);
  }
}

/** How the page looks on which one of the goods is shown and bought. */
export class GoodDetailPage {
  readonly bg: DFileName;
  readonly itemPicBg: DFileName;
  readonly itemPicBgPos: DPoint;
  readonly itemPicBgSize: DViewSize;
  readonly itemPicPos: DPoint;
  readonly itemPicSize: DViewSize;
  readonly itemNamePos: DPoint;
  readonly itemAllPriceTxtPos: DPoint;
  readonly itemAllPricePicPos: DPoint;
  readonly itemAllPriceNumPos: DPoint;
  readonly itemDescSize: DViewport;
  readonly confirmBtn: DButtonIndex;
  readonly cancaleBtn: DButtonIndex;
  readonly minusBtn: DButtonIndex;
  readonly addBtn: DButtonIndex;
  /** The quantity that it begins with; 0 stands for 1. */
  readonly varIndex: number;
  readonly varIndexPic: DFileName;
  readonly buyNumPos: DPoint;
  readonly isShowBuyNumber: boolean;
  readonly isShowItemName: boolean;
  readonly isShowItemDec: boolean;
  readonly isShowItemPic: boolean;

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.bg = new DFileName(reader);
    this.itemPicBg = new DFileName(reader);
    this.itemPicBgPos = new DPoint(reader);
    this.itemPicBgSize = new DViewSize(reader);
    this.itemPicPos = new DPoint(reader);
    this.itemPicSize = new DViewSize(reader);
    this.itemNamePos = new DPoint(reader);
    this.itemAllPriceTxtPos = new DPoint(reader);
    this.itemAllPricePicPos = new DPoint(reader);
    this.itemAllPriceNumPos = new DPoint(reader);
    this.itemDescSize = new DViewport(reader);
    this.confirmBtn = new DButtonIndex(reader);
    this.cancaleBtn = new DButtonIndex(reader);
    this.minusBtn = new DButtonIndex(reader);
    this.addBtn = new DButtonIndex(reader);
    reader.readInt32(); // whether the quantity is a picture
    this.varIndex = reader.readInt32();
    this.varIndexPic = new DFileName(reader);
    this.buyNumPos = new DPoint(reader);
    this.isShowBuyNumber = isOn(reader);
    this.isShowItemName = isOn(reader);
    this.isShowItemDec = isOn(reader);
    this.isShowItemPic = isOn(reader);
  }
}

/** One of the goods, and how its cell looks; places in the cell count from its corner. */
export class GoodData implements Goods {
  readonly itemId: number;
  readonly itemPoint: DPoint;
  itemName: string;
  readonly itemNameFontPro: DFontProperty;
  readonly itemNamePos: DPoint;
  readonly itemType: number;
  itemPrice: number;
  readonly itemPriceFontPro: DFontProperty;
  readonly itemPricePos: DPoint;
  itemDesc: string;
  readonly itemDescFontPro: DFontProperty;
  readonly itemDescSize: DViewport;
  readonly itemViewBg: DFileName;
  readonly itemViewBGSize: DViewSize;
  readonly itemPic: DFileName;
  readonly itemPicPos: DPoint;
  readonly itemPicSize: DViewSize;
  readonly itemPicBg: DFileName;
  readonly itemPicBgPos: DPoint;
  readonly itemPicBgSize: DViewSize;
  readonly itemPriceFlowerPos: DPoint;
  readonly itemCommityBtn: DButtonIndex;
  readonly itemEnablePic: DFileName;
  readonly itemDisabledPic: DFileName;
  readonly isRepeat: boolean;
  readonly itemStatus: number;
  readonly itemAttribute: string;
  readonly itemAttributes: DMallItemAttribute[];

  constructor(reader: OByteReader) {
    reader.readInt32(); // length
    this.itemId = reader.readInt32();
    this.itemPoint = new DPoint(reader);
    this.itemName = reader.readString();
    this.itemNameFontPro = new DFontProperty(reader);
    this.itemNamePos = new DPoint(reader);
    this.itemType = reader.readInt32();
    this.itemPrice = reader.readInt32();
    this.itemPriceFontPro = new DFontProperty(reader);
    this.itemPricePos = new DPoint(reader);
    this.itemDesc = reader.readString();
    this.itemDescFontPro = new DFontProperty(reader);
    this.itemDescSize = new DViewport(reader);
    this.itemViewBg = new DFileName(reader);
    this.itemViewBGSize = new DViewSize(reader);
    this.itemPic = new DFileName(reader);
    this.itemPicPos = new DPoint(reader);
    this.itemPicSize = new DViewSize(reader);
    this.itemPicBg = new DFileName(reader);
    this.itemPicBgPos = new DPoint(reader);
    this.itemPicBgSize = new DViewSize(reader);
    this.itemPriceFlowerPos = new DPoint(reader);
    this.itemCommityBtn = new DButtonIndex(reader);
    this.itemEnablePic = new DFileName(reader);
    this.itemDisabledPic = new DFileName(reader);
    this.isRepeat = isOn(reader);
    this.itemStatus = reader.readInt32();
    reader.readInt32(); // for the author's tool
    reader.readInt32(); // free of charge, which the platform decides
    this.itemAttribute = reader.readString();
    this.itemAttributes = reader.readList(each => new DMallItemAttribute(each));
  }
}

/** The shop with pages: what it sells, and how it looks. */
export class DNewMall {
  readonly backPic: DFileName;
  readonly halfPic: DFileName;
  readonly halfPos: DPoint;
  readonly isOaf: boolean;
  readonly oafInfo: OAFInfo;
  readonly closeBtn: DButtonIndex;
  readonly flowerHuaTx: DFontProperty;
  readonly flowerPic: DFileName;
  readonly flowerPicPos: DPoint;
  readonly flowerHuaTxPos: DPoint;
  readonly flowerHuaNumbuerPos: DPoint;
  readonly goodDetailPage: GoodDetailPage;
  readonly viewItemPortPic: DFileName;
  readonly viewItemPortPicPos: DPoint;
  readonly viewItemPortPicSize: DViewSize;
  readonly viewIsShowItemName: boolean;
  readonly viewIsShowItemDesc: boolean;
  readonly viewIsShowItemPic: boolean;
  readonly goodList: { readonly goodCount: number; readonly goods: GoodData[] };
  readonly previousPageBtn: DButtonIndex;
  readonly nextPageBtn: DButtonIndex;
  readonly pageNumber: DFontProperty;
  readonly numberPagePos: DPoint;

  constructor(reader: OByteReader) {
    reader.readInt32(); // version
    this.backPic = new DFileName(reader);
    this.halfPic = new DFileName(reader);
    this.halfPos = new DPoint(reader);
    this.isOaf = isOn(reader);
    this.oafInfo = new OAFInfo(reader);
    this.closeBtn = new DButtonIndex(reader);
    this.flowerHuaTx = new DFontProperty(reader);
    this.flowerPic = new DFileName(reader);
    this.flowerPicPos = new DPoint(reader);
    this.flowerHuaTxPos = new DPoint(reader);
    this.flowerHuaNumbuerPos = new DPoint(reader);
    this.goodDetailPage = new GoodDetailPage(reader);
    this.viewItemPortPic = new DFileName(reader);
    this.viewItemPortPicPos = new DPoint(reader);
    this.viewItemPortPicSize = new DViewSize(reader);
    this.viewIsShowItemName = isOn(reader);
    this.viewIsShowItemDesc = isOn(reader);
    this.viewIsShowItemPic = isOn(reader);
    const goods = readGoods(reader, each => new GoodData(each));
    this.goodList = { goodCount: goods.length, goods };
    this.previousPageBtn = new DButtonIndex(reader);
    this.nextPageBtn = new DButtonIndex(reader);
    this.pageNumber = new DFontProperty(reader);
    this.numberPagePos = new DPoint(reader);
  }

  /** Work paths of all pictures that the shop shows, those of its buttons' styles left out: `buttons` has them. */
  get pictures(): string[] {
    const { bg, itemPicBg } = this.goodDetailPage;
    const goods = this.goodList.goods.flatMap(each => [
      each.itemViewBg,
      each.itemPic,
      each.itemPicBg,
      each.itemEnablePic,
      each.itemDisabledPic,
    ]);
    const own = [this.backPic, this.halfPic, this.flowerPic, this.viewItemPortPic, bg, itemPicBg];
    return picturesIn('UI', [...own, ...goods]);
  }

  get buttons(): DButtonIndex[] {
    const { addBtn, minusBtn, confirmBtn, cancaleBtn } = this.goodDetailPage;
    const page = [addBtn, minusBtn, confirmBtn, cancaleBtn];
    const turning = [this.previousPageBtn, this.nextPageBtn];
    const buying = this.goodList.goods.map(each => each.itemCommityBtn);
    return [this.closeBtn, ...turning, ...page, ...buying];
  }

  /** Key of the animated figure beside the goods; empty without one. */
  get animation(): string {
    const { oafName } = this.oafInfo;
    return this.isOaf && oafName ? `graphics/oafs/${oafName}.oaf2`.toLowerCase() : '';
  }

  getItemDataById(id: number | string): GoodData | undefined {
    return findGoods(this.goodList.goods, id);
  }
}

/** A switch of this file: other numbers than 1 leave it off. */
const isOn = (reader: OByteReader) => reader.readInt32() === 1;
