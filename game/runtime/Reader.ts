import { Dictionary } from './Dictionary';

/** What a reader owns and has used of one of the shop's goods. */
export interface Purchase {
  id: number;
  /** Units used in this playthrough. */
  count: number;
  /** Units owned. */
  max: number;
}

/** Somebody who reads: a guest, or whoever the app has logged in. */
export class Reader {
  /** What he has bought, by id of the goods, from 1. */
  readonly purchases = new Dictionary<Purchase>();
  /** Whether his account has told what he owns when it was last asked. */
  isCounted = false;

  /** The id is 0 or less for guests, and as long as only the token is known. */
  constructor(
    public uid = 0,
    readonly token = '',
  ) {}

  get isKnown(): boolean {
    return Number(this.uid) > 0;
  }

  /** How many units of some goods are on his account. */
  owned(itemId: number): number {
    return this.purchases.get(itemId)?.max ?? 0;
  }

  /** How many of them he has used in this playthrough. */
  used(itemId: number): number {
    return this.purchases.get(itemId)?.count ?? 0;
  }
}
