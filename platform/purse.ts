import type { Answer, Call } from './Route';
import { readerOf } from './routes/readerOf';
import type { Purse } from './StateFile';
import { tableOf } from './tables';

/** Prices and what is set apart for a work count in hundredths of a flower. */
export const FLOWER = 100;
/** What readers begin with, in flowers. */
export const FOR_ALL_WORKS = 1000;
const FOR_A_WORK = 20;

type Account = Purse['works'][string];

export const success = (data: unknown) => ({ status: 1, msg: 'successful', data });
export const failure = (msg: string) => ({ status: 0, msg, data: null });

/** An answer that looks into the purse of whoever asks, and may `save` what it changes. */
export const answerTo =
  (use: (purse: Purse, call: Call, save: () => void) => unknown): Answer =>
  (call, memory) => {
    const { purses } = memory.state;
    const reader = readerOf(call.query);
    const purse = purses[reader] ?? { flowers: FOR_ALL_WORKS, works: tableOf() };
    return use(purse, call, () => {
      purses[reader] = purse;
      memory.save();
    });
  };

export const accountOf = ({ works }: Purse, { query }: Call): Account => {
  works[query.gindex] ??= { coins: FOR_A_WORK * FLOWER, flowersGiven: 0, goods: tableOf() };
  return works[query.gindex];
};

/** The number that a call wants to buy; 0 when it's none. */
export function countIn({ query }: Call): number {
  const count = Number(query.buy_num);
  return Number.isInteger(count) && count > 0 ? count : 0;
}

/** What the player tells readers of an order that came to nothing. */
export const NOT_BOUGHT = '购买失败';

/** Whether a call reckons with a price as the shop does. Earlier players don't say what they reckon with. */
export function knowsPrice({ query }: Call, price: number): boolean {
  return query.price === undefined || Number(query.price) === price;
}

/** Pays with what is set apart for the work, then with the reader's other flowers; false when both are too little. */
export function pay(purse: Purse, account: Account, price: number): boolean {
  const flowers = Math.max(0, price - account.coins) / FLOWER;
  if (!(flowers <= purse.flowers)) return false;
  purse.flowers -= flowers;
  account.flowersGiven += flowers;
  account.coins = Math.max(0, account.coins - price);
  return true;
}

export const coinsLeft = answerTo((purse, call) => success({ coin_count: accountOf(purse, call).coins }));

export const ownedGoods = answerTo((purse, call) => {
  const goods = Object.entries(accountOf(purse, call).goods);
  return success(goods.map(([goods_id, using_num]) => ({ goods_id, using_num })));
});

export function own({ goods }: Account, id: unknown, count: number): void {
  goods[String(id)] = (goods[String(id)] ?? 0) + count;
}
