/** A file as the platform lists it: its path in the work, its size in bytes and the digest that it lies under. */
export type ListedFile = [path: string, size: number, digest: string];

export interface ListedGoods {
  id: number;
  name: string;
  text: string;
  /** Flowers. */
  price: number;
  isOnSale: boolean;
  /** Can be bought once and never again. */
  isOnce: boolean;
  /** The ids of what a bag brings. */
  contents: readonly number[];
}

/** What the platform knows of a published work of the older player. */
export interface PublishedGame {
  index: number;
  guid: string;
  version: number;
  name: string;
  width: number;
  height: number;
  files: ListedFile[];
  goods: ListedGoods[];
  /** The recordings that speak its lines. */
  voices?: { id: string; version: string };
}
