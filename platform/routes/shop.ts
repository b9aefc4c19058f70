/*
 * Answers the shop calls of works, whose goods are rows in the work's own cultivate.bin. An order
 * finds its row there, pays from the reader's purse, books the goods and whatever a gift bag
 * brings, and saves last. The table is read anew for each order. Prices in it are already in
 * hundredths of a flower, unlike those of the older player's shop.
 */
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import type { ConstantRow, SystemPackageData } from '../../src/engine/corePack/file/systemDocument';
import {
  accountOf,
  answerTo,
  coinsLeft,
  countIn,
  FOR_ALL_WORKS,
  failure,
  knowsPrice,
  NOT_BOUGHT,
  own,
  ownedGoods,
  pay,
  success,
} from '../purse';
import { get, type Route } from '../Route';
import { settings } from '../settings';
import { entryOf } from '../tables';
import { readWorkFile } from './works';

const GIFT_BAG = 3;
const ON_SALE = 1;

/** The goods that a work sells: the first table of its constants, and of the system's. */
function goodsOf(work: string): ConstantRow[] {
  // An unknown work or a missing file gives no text and so an empty list, which an order answers
  // as goods that don't exist.
  const text = readWorkFile(entryOf(settings.works, work), 'cultivate.bin');
  const { constant_lib, sys_constant_lib }: Partial<SystemPackageData> = text ? JSON.parse(text) : {};
  return [constant_lib, sys_constant_lib].flatMap(tables =>
    Array.isArray(tables) ? (tables[0]?.data ?? []) : [],
  );
}

const fieldOf = ({ data }: ConstantRow, field: string) => data[field]?.data;

/** What of a list of goods belongs to a gift bag: of each listed one, one that is on sale. */
function contentsOf(bag: ConstantRow, table: ConstantRow[]): ConstantRow[] {
  if (Number(fieldOf(bag, 'int1')) !== GIFT_BAG) return [];
  // The field holds a JSON list as text; a missing or empty one counts as no gifts.
  const listed = JSON.parse(String(fieldOf(bag, 'list1') || '[]')) as unknown[];
  // Gifts are found by the row's own ID, not by the id field that orders name. Rows that aren't on
  // sale drop out.
  return listed.flatMap(id =>
    table.filter(row => String(row.ID) === String(id) && Number(fieldOf(row, 'int3')) === ON_SALE),
  );
}

/** The shops of works. The flowers are free here; everything else goes as it does for money. */
export const shopRoutes: Route[] = [
  get(HTTPURL.GET_MY_ACCOUNT_MONEY, coinsLeft),
  get(
    HTTPURL.GET_MY_TOTAL_CONSUME_MONEY,
    answerTo(({ flowers }) => success({ coin2: { coin_count: flowers } })),
  ),
  get(
    HTTPURL.GET_MY_ACCOUNT_ALL_MONEY,
    answerTo((purse, call) => success({ num: accountOf(purse, call).flowersGiven, tanhua_flower_num: 0 })),
  ),
  get(HTTPURL.GET_USER_HAVE_ALL_PROP_NUM, ownedGoods),
  get(
    HTTPURL.GET_USER_HAVE_PROP_NUM,
    answerTo((purse, call) => {
      const { goods_id } = call.query;
      const using_num = accountOf(purse, call).goods[goods_id];
      return success(using_num ? [{ goods_id, using_num }] : []);
    }),
  ),
  get(
    HTTPURL.BUY_GOODS,
    answerTo((purse, call, save) => {
      const { goods_id, gindex } = call.query;
      const account = accountOf(purse, call);
      const table = goodsOf(gindex);
      const bought = table.find(row => String(fieldOf(row, 'id')) === goods_id);
      const count = countIn(call);
      if (!bought || count === 0) return failure('there are no such goods');
      // A row without a price makes this NaN, which no comparison accepts, so the order is refused
      // and not given away for nothing.
      const price = Number(fieldOf(bought, 'int2')) * count;
      if (!knowsPrice(call, price)) return failure(NOT_BOUGHT);
      if (!pay(purse, account, price)) return failure('there are too few flowers');
      own(account, goods_id, count);
      // Booked under the id field, because owned goods are asked for by that one.
      for (const gift of contentsOf(bought, table)) own(account, fieldOf(gift, 'id'), 1);
      save();
      return success({ order_id: Date.now() });
    }),
  ),
  // Where readers buy flowers.
  get(
    `${HTTPURL.PEL_HOME_URL}pay`,
    answerTo((purse, _call, save) => {
      // A reader without a purse starts from 1000, so a first visit leaves 2000.
      purse.flowers += FOR_ALL_WORKS;
      save();
      return `${FOR_ALL_WORKS} flowers are yours. You have ${purse.flowers} now.`;
    }),
    'document',
  ),
];
