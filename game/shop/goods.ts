import type { DFileName, DMallItemAttribute } from '../data/DRecords';
import type { OByteReader } from '../data/OByteReader';
import { GloableData } from '../runtime/GloableData';
import { gloableStaticData } from '../runtime/GloableStaticData';

/** What goods of either shop file have in common. The platform may give them other names, texts and prices. */
export interface Goods {
  readonly itemId: number;
  itemName: string;
  /** One that opens a story, one that changes values, or a bundle of others. */
  readonly itemType: number;
  /** Flowers for one. */
  itemPrice: number;
  itemDesc: string;
  readonly itemPic: DFileName;
  readonly itemStatus: number;
  /** Can be bought again once what the reader owns is used up. */
  readonly isRepeat: boolean;
  /** The ids in a bundle, parted by commas. */
  readonly itemAttribute: string;
  readonly itemAttributes: readonly DMallItemAttribute[];
}

/** All goods that a file holds. The one at which a file ends early isn't sold: nobody knows what it would bring. */
export function readGoods<T>(reader: OByteReader, readOne: (reader: OByteReader) => T): T[] {
  const found = reader.readList(each => {
    const goods = readOne(each);
    return each.isCutOff ? [] : [goods];
  });
  return found.flat();
}

const OFF_SALE = 2;

export const isOffSale = ({ itemStatus }: Goods) => itemStatus === OFF_SALE;

/** The first one with an id, which may come as a text. */
export function findGoods<T extends Goods>(goods: readonly T[], id: number | string): T | undefined {
  const wanted = id === '' ? Number.NaN : Number(id);
  return goods.find(({ itemId }) => itemId === wanted);
}

/** Work paths of the pictures that have a name. */
export function picturesIn(folder: string, files: readonly DFileName[]): string[] {
  return files.flatMap(file => (file.IsNil ? [] : [`Graphics/${folder}/${file}`]));
}

/** Units that the reader owns and hasn't used in this playthrough. */
export function unitsLeft({ itemId }: Goods): number {
  const purchase = GloableData.getInstance().getItemPurchaseInfoById(itemId);
  return purchase ? Math.max(0, purchase.max - purchase.count) : 0;
}

/** Nothing while the reader owns a unit that he hasn't used. */
export function itemCost(goods: Goods): number {
  return unitsLeft(goods) > 0 ? 0 : goods.itemPrice;
}

/** What the shop offers to do with goods. */
type Offer = 'gone' | 'owned' | 'use' | 'buy';

/** Stories and bundles are bought once; so are values, unless they return. */
export function offerOf(goods: Goods): Offer {
  if (isOffSale(goods)) return 'gone';
  const data = GloableData.getInstance();
  const purchase = data.getItemPurchaseInfoById(goods.itemId);
  if (!purchase) return 'buy';
  if (goods.itemType !== gloableStaticData.MALL_VAR_TYPE) {
    // The old shop takes it for bought, too, when only a save tells that it was used.
    return purchase.max > 0 || !data.isNewMall() ? 'owned' : 'buy';
  }
  if (unitsLeft(goods) > 0) return 'use';
  return goods.isRepeat ? 'buy' : 'owned';
}
