import { DButtonIndex, DFileName, DMallItemAttribute, DPoint, DViewSize } from '../data/DRecords';
import type { OByteReader } from '../data/OByteReader';
import { findGoods, type Goods, picturesIn, readGoods } from './goods';

/** One of the old shop's goods, and how its cell looks; places in the cell count from its corner. */
export class DMallItem implements Goods {
  readonly itemId: number;
  readonly itemPos: DPoint;
  readonly itemSize: DViewSize;
  itemName: string;
  readonly itemNamePos: DPoint;
  readonly itemNameFontSize: number;
  readonly itemFontName: string;
  readonly itemType: number;
  readonly itemPic: DFileName;
  readonly itemPicSize: DViewSize;
  readonly itemPicBG: DFileName;
  readonly itemPicBGPos: DPoint;
  readonly itemPicBGSize: DViewSize;
  itemPrice: number;
  readonly priceFlowerPos: DPoint;
  readonly itemPricePos: DPoint;
  readonly itemPriceFontSize: number;
  itemDesc: string;
  readonly isRepeat: boolean;
  readonly itemStatus: number;
  readonly itemBgPic: DFileName;
  readonly itemDisabled: DFileName;
  readonly itemBuyBtn: DButtonIndex;
  readonly itemEnable: DFileName;
  readonly itemAttribute: string;
  readonly itemAttributes: DMallItemAttribute[];

  constructor(reader: OByteReader) {
    this.itemId = reader.readInt32();
    this.itemPos = new DPoint(reader);
    this.itemSize = new DViewSize(reader);
    this.itemName = reader.readString();
    this.itemNamePos = new DPoint(reader);
    this.itemNameFontSize = reader.readInt32();
    this.itemFontName = reader.readString();
    reader.readString(); // a colour, in place of which the work's own is taken
    this.itemType = reader.readInt32();
    this.itemPic = new DFileName(reader);
    this.itemPicSize = new DViewSize(reader);
    this.itemPicBG = new DFileName(reader);
    this.itemPicBGPos = new DPoint(reader);
    this.itemPicBGSize = new DViewSize(reader);
    this.itemPrice = reader.readInt32();
    this.priceFlowerPos = new DPoint(reader);
    this.itemPricePos = new DPoint(reader);
    this.itemPriceFontSize = reader.readInt32();
    this.itemDesc = reader.readString();
    this.isRepeat = reader.readInt32() !== 0;
    this.itemStatus = reader.readInt32();
    reader.readInt32(); // free of charge, which the platform decides
    this.itemBgPic = new DFileName(reader);
    this.itemDisabled = new DFileName(reader);
    this.itemBuyBtn = new DButtonIndex(reader);
    this.itemEnable = new DFileName(reader);
    this.itemAttribute = reader.readString();
    this.itemAttributes = reader.readList(each => new DMallItemAttribute(each));
  }
}

/** The shop of the first works, which has a single page: what it sells, and how it looks. */
export class DMall {
  readonly bgPic: DFileName;
  /** A file of "Graphics/Half/". */
  readonly rightPic: DFileName;
  readonly flowerCountTextPos: DPoint;
  readonly flowerCountFont: string;
  readonly flowerCountFontSize: number;
  readonly flowerPic: DFileName;
  readonly flowerPicPos: DPoint;
  readonly flowerCountPos: DPoint;
  readonly payBtn: DButtonIndex;
  readonly rewardAuthorBtn: DButtonIndex;
  readonly closeBtn: DButtonIndex;
  readonly buyMessagePic: DFileName;
  readonly confirmBuyBtn: DButtonIndex;
  readonly cancelBuyBtn: DButtonIndex;
  readonly items: DMallItem[];

  constructor(reader: OByteReader) {
    this.bgPic = new DFileName(reader);
    this.rightPic = new DFileName(reader);
    new DPoint(reader); // the figure always stands in the corner
    this.flowerCountTextPos = new DPoint(reader);
    this.flowerCountFont = reader.readString();
    this.flowerCountFontSize = reader.readInt32();
    this.flowerPic = new DFileName(reader);
    this.flowerPicPos = new DPoint(reader);
    this.flowerCountPos = new DPoint(reader);
    this.payBtn = new DButtonIndex(reader);
    this.rewardAuthorBtn = new DButtonIndex(reader);
    this.closeBtn = new DButtonIndex(reader);
    this.buyMessagePic = new DFileName(reader);
    this.confirmBuyBtn = new DButtonIndex(reader);
    this.cancelBuyBtn = new DButtonIndex(reader);
    new DFileName(reader); // pictures for the outcome, which a dialog tells
    new DFileName(reader);
    this.items = readGoods(reader, each => {
      each.readInt32(); // length
      return new DMallItem(each);
    });
  }

  /** Work paths of all pictures that the shop shows, those of its buttons' styles left out: `buttons` has them. */
  get pictures(): string[] {
    const goods = this.items.flatMap(each => [
      each.itemBgPic,
      each.itemPicBG,
      each.itemPic,
      each.itemEnable,
      each.itemDisabled,
    ]);
    const own = [this.bgPic, this.flowerPic, this.buyMessagePic, ...goods];
    return [...picturesIn('UI', own), ...picturesIn('Half', [this.rightPic])];
  }

  get buttons(): DButtonIndex[] {
    const own = [this.payBtn, this.rewardAuthorBtn, this.closeBtn, this.confirmBuyBtn, this.cancelBuyBtn];
    return [...own, ...this.items.map(each => each.itemBuyBtn)];
  }

  getItemDataById(id: number | string): DMallItem | undefined {
    return findGoods(this.items, id);
  }
}
