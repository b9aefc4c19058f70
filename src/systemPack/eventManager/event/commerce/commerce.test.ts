/*
 * Plays the purchase, query and advert events, and the login report, against a platform that is
 * made up of the variables below. Before each test the reader gets 500 of the work's own money,
 * and the scene's messages are wired to these variables. Dialogs are only recorded together with
 * their callbacks, so a test presses a button by calling index 2 (left) or 3 (right) of an entry.
 * The usual course is to change the platform's state, call buy(), press buttons, and then compare
 * the result variable, the orders and the story.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EventCode } from '../../../../../codec/EventCode';
import { fakeHost } from '../../../../../tests/kit/fakeHost';
import { packageRoot } from '../../../../../tests/kit/scenes/packageRoot';
import { type SceneScript, sceneScript } from '../../../../../tests/kit/scenes/sceneScript';
import { interpreter } from '../../../../../tests/kit/scenes/scriptOwner';
import { ProjectMgr } from '../../../../engine/corePack/data/ProjectMgr';
import type { ScriptRecord, SystemPackageData } from '../../../../engine/corePack/file/systemDocument';
import { SystemInterface } from '../../../../engine/corePack/SystemInterface';
import { PublicWatch } from '../../../../engine/root/PublicWatch';
import { NqCommon } from '../../../../engine/sal/NqCommon';
import { OrderBook } from '../../../purchase/OrderBook';
import { SceneData } from '../../../SceneData';
import type { OrderedGoods } from '../../../SceneInterfaceFunc';
import { SALInterface } from '../../../sal/SALInterface';
import { upper } from '../../../upper';
import { EventFactory } from '../../EventFactory';
import { Report } from '../Report';
import { SetVar } from '../values/SetVar';
import { BuyGoodsEvent } from './BuyGoodsEvent';
import { QueryPurchasedGoods } from './QueryPurchasedGoods';
import { WatchAd } from './WatchAd';

const LOST = 0;
const NOT_LOGGED_IN = -2;

/** What the platform has of the reader, and how it answers to an order. */
let purse: { work: number; general: number };
let owned: number;
let orders: OrderedGoods[];
let isReached: boolean;
let replyToOrder: () => object | undefined;
/** Replies that are still to come. */
let late: ((reply: object) => void)[];
let onOrder: () => void;
let jumps: number;
/** The dialogs that were shown, with what their buttons do: the left one first. */
let dialogs: [kind: string, amounts: unknown, ...buttons: (() => void)[]][];
let overlay: boolean;
let script: SceneScript;

/**
 * Wraps each field the way the table's rows hold theirs: id: 7 becomes id: { data: 7 }. Some tests
 * store plain fields instead, so both forms are covered.
 */
const goods = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([name, data]) => [name, { data }]));
const gain = (str1: string, int1: number, int2: number) => ({ str1, int1, int2 });
/**
 * Keys count rows, not IDs: 'this.constant_lib-0-2' is the row with ID 9. One unit of row 0 costs
 * 300 and adds 5 to root.int-1. Row 1 has 0 in int3 and isn't on sale. Row 2 is a gift bag that
 * lists 7 twice, once as a number and once as text.
 */
const TABLE = [
  {
    ID: 7,
    data: goods({ id: 7, int1: 2, int2: 300, int3: 1, list2: JSON.stringify([gain('root.int-1', 0, 5)]) }),
  },
  {
    ID: 8,
    data: goods({ id: 8, int1: 2, int2: 300, int3: 0, list2: JSON.stringify([gain('root.int-2', 0, 5)]) }),
  },
  { ID: 9, data: goods({ id: 9, int1: 3, int2: 100, int3: 1, list1: '[7,8,"7"]' }) },
];

function answer({ key }: { key: string; data?: unknown }, reply: (reply: object) => void): void {
  // Going to the top-up page is only counted and gets no reply. It's tested first, so it counts
  // even while the platform can't be reached.
  if (key === 'jumpPay') jumps++;
  else if (!isReached) reply({ status: LOST });
  else if (key === 'getMyAccountMoney') reply({ status: 1, data: { coin_count: purse.work } });
  else if (key === 'getUserHavePropNum') reply({ status: 1, data: owned ? [{ using_num: owned }] : [] });
  else reply({ status: 1, data: { coin2: { coin_count: purse.general } } });
}

/**
 * Uses up the work's money before the general money: a price of 300 turns 100 and 250 into 0 and
 * 50. The raised count is what a later query finds as proof of the payment.
 */
function pay(price: number): void {
  owned++;
  const fromWork = Math.min(price, purse.work);
  purse = { work: purse.work - fromWork, general: purse.general - (price - fromWork) };
}

beforeEach(() => {
  purse = { work: 500, general: 0 };
  owned = 0;
  orders = [];
  late = [];
  dialogs = [];
  overlay = false;
  isReached = true;
  jumps = 0;
  onOrder = () => {};
  replyToOrder = () => ({ status: 1 });
  script = sceneScript((message, reply) => {
    if (message.key !== 'buyGoods') answer(message, reply!);
    else {
      // The order is noted before onOrder runs, and the reply is chosen after it. So a test can
      // pay, cut the connection or dispose of the scene between the sending of an order and its
      // answer.
      orders.push(message.data as OrderedGoods);
      onOrder();
      // Without a reply the callback is kept in the list of late ones, for a test to call when it
      // likes.
      const answer = replyToOrder();
      if (answer) reply!(answer);
      else late.push(reply!);
    }
  });
  SceneData.sceneData = { constant_lib: [{ data: TABLE }] } as unknown as SystemPackageData;
  script.store.registRootData([], []);
  // Keeps both places even if a button is missing, so that the left one stays at index 2 and the
  // right one at index 3.
  const buttons = (left?: unknown, right?: unknown) => [left, right] as (() => void)[];
  packageRoot({
    showLoading: () => (overlay = true),
    closeLoading: () => (overlay = false),
    buyTipView: {
      showBuySuccessTip: (done, text = '购买成功') => dialogs.push(['tip', text, ...buttons(done)]),
      // The view takes the buying callback before the cancelling one; the entry turns them round,
      // because cancel is the left button.
      showNeedMoreMoneyView: (cost, balance, buy, cancel) =>
        dialogs.push(['confirm', [cost, balance], ...buttons(cancel, buy)]),
      showBuyMoneyTipView: (cost, balance, fill, cancel) =>
        dialogs.push(['top up', [cost, balance], ...buttons(cancel, fill)]),
    },
  });
  // Runs the callback within the call that sets the timer, so a time limit is over before buy()
  // returns and no test has to wait.
  SALInterface.SAL_setTimeout = callback => {
    callback!();
    return 1;
  };
});
// These are shared by all tests of the file, and would otherwise carry one test's table and root
// over into the next.
afterEach(() => {
  SceneData.sceneData = undefined;
  upper.mainManager = undefined;
  vi.restoreAllMocks();
});

const RESULT = 'this.int-0';

/** Buys goods of the table and answers what the script has got, as far as it has gone on. */
function buy(row = 0, c_value: unknown = 1, good_info = `this.constant_lib-0-${row}`): unknown {
  // A value that is still 'open' afterwards shows that the purchase hasn't ended yet.
  script.store.setValue(RESULT, 'open');
  script.run([BuyGoodsEvent, { good_info, good_num: { c_type: 5, c_value }, ret: RESULT }]);
  return result();
}
const result = () => script.store.getValue(RESULT);
const shown = () => dialogs.map(([kind, amounts]) => [kind, amounts]);

it('buys with the work’s own money unasked, and gives what was bought', () => {
  // The price of 300 is covered by the 500, so no question is asked. The goods are ordered, but
  // the result is written only when the success tip is closed.
  expect(buy(0, 1)).toBe('open');
  expect([shown(), overlay]).toEqual([[['tip', '购买成功']], false]);
  dialogs[0][2]();
  expect([result(), overlay, script.interpreter.lockStauts]).toEqual([1, false, false]);
  expect(orders).toEqual([{ goods_id: 7, buy_num: 1, gifts_data: [], price: 300 }]);
  expect(script.story['root.int-1']).toBe(5);
});

it('does what each unit does, and once what a gift bag holds', () => {
  purse.work = 5000;
  // The count may be text: '3' units of 5 make 15.
  buy(0, '3');
  expect(script.story['root.int-1']).toBe(15);
  dialogs[0][2]();
  buy(2, 3);
  // 8 isn't on sale.
  expect(orders[1]).toEqual({ goods_id: 9, buy_num: 3, gifts_data: [7, '7'], price: 300 });
  // The bag's count of 3 multiplies its price, 3 × 100 = 300, but not its contents: 7 and '7' add
  // 5 each, once, so 15 becomes 25.
  expect(script.story).toEqual({ 'root.int-1': 25 });
});

it('changes variables by the shop’s own codes, and passes over what it can’t change', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const effects = [0, 1, 2, 3, 4, 5, 6].map(code => gain(`root.int-${code}`, code, 4));
  const list2 = JSON.stringify([gain('nowhere', 0, 1), ...effects]);
  // A price of 0 keeps money out of this test.
  script.store.setValue('this.obj-0', { id: 1, int1: 2, int2: 0, list2 });
  for (const { str1 } of effects) script.story[str1] = 10;
  buy(0, 1, 'this.obj-0');
  // Each variable starts at 10 and its effect carries a 4. Codes 0 to 3 add, subtract, multiply
  // and divide, 4 sets the value, 5 leaves 10 as it is, and 6 gives the remainder of 10 / 4, which
  // is 2.
  expect(Object.values(script.story)).toEqual([14, 6, 40, 2.5, 4, 10, 2]);
  expect(error).toHaveBeenCalledOnce();
});

it('asks before it takes money of other works', () => {
  purse = { work: 100, general: 300 };
  buy();
  dialogs[0][2]();
  // The work's 100 leaves 200 of the price open, and the general 300 would cover it. Cancelling
  // gives -1 and sends no order.
  expect([shown(), result(), orders]).toEqual([[['confirm', [200, 300]]], -1, []]);
  buy();
  // Something is on its way while the platform is asked, not while the reader is.
  const waits = [overlay];
  onOrder = () => waits.push(overlay);
  dialogs[1][3]();
  waits.push(overlay);
  dialogs[2][2]();
  // The three values are taken while the question is open, while the order is being sent, and when
  // the success tip is shown.
  expect([orders.length, result(), waits]).toEqual([1, 1, [false, true, false]]);
});

it('offers money to who has too little', () => {
  purse = { work: 100, general: 100 };
  buy();
  dialogs[0][2]();
  // Here 200 are missing and the general money is only 100, so the reader is offered a top-up in
  // place of the question.
  expect([shown(), result(), jumps]).toEqual([[['top up', [200, 100]]], -1, 0]);
  buy();
  dialogs[1][3]();
  // Going to the top-up page ends this purchase as cancelled, too; the reader has to buy again
  // afterwards.
  expect([result(), jumps, orders]).toEqual([-1, 1, []]);
});

// Each row holds a name, the purchase, the result right after it and the texts of the tips. The
// platform's state is changed inside the purchase function, because beforeEach would overwrite
// anything set earlier.
it.each<[string, () => unknown, unknown, string[]]>([
  ['nothing to buy', () => buy(0, 1, 'this.obj-9'), -1, []],
  ['no number', () => buy(0, 'many'), 0, []],
  [
    'a reader without a login',
    () => {
      replyToOrder = () => ({ status: NOT_LOGGED_IN });
      return buy();
    },
    0,
    [],
  ],
  [
    'a platform that can’t be reached',
    () => {
      isReached = false;
      return buy();
    },
    'open',
    ['购买失败'],
  ],
])('%s', (_what, act, expected, tips) => {
  expect(act()).toBe(expected);
  expect(dialogs.map(([, text]) => text)).toEqual(tips);
  // Only the last row shows a tip. Closing it turns 'open' into 0; the other rows have their final
  // result already.
  dialogs[0]?.[2]();
  expect([result(), overlay, script.story]).toEqual([expected === 'open' ? 0 : expected, false, {}]);
});

it('a lost reply: who has paid gets the goods, who hasn’t doesn’t', () => {
  // Nothing is paid here, so the count of owned goods stays 0 and the lost reply is taken as a
  // failure.
  replyToOrder = () => ({ status: LOST });
  buy();
  expect([shown(), script.story]).toEqual([[['tip', '购买失败']], {}]);
  dialogs[0][2]();

  purse = { work: 100, general: 250 };
  // Now the payment goes through although its reply is lost. The raised count gives it away, and
  // the goods are handed over.
  onOrder = () => pay(300);
  buy();
  dialogs[1][3]();
  expect([shown()[2], script.story]).toEqual([['tip', '购买成功'], { 'root.int-1': 5 }]);
});

it('an order of which nothing could be heard isn’t paid again', () => {
  replyToOrder = () => ({ status: LOST });
  onOrder = () => {
    pay(300);
    // Cut off after the payment, the platform can't be asked whether it took place, so the reader
    // sees a failure for the time being.
    isReached = false;
  };
  buy();
  expect(shown()).toEqual([['tip', '购买失败']]);
  dialogs[0][2]();
  isReached = true;
  buy();
  dialogs[1][2]();
  // The second purchase settles the first order instead of sending another: 500 - 300 leaves 200,
  // and the 5 arrive once.
  expect([orders.length, purse.work, result(), script.story]).toEqual([1, 200, 1, { 'root.int-1': 5 }]);
  onOrder = () => pay(300);
  // The remaining 200 wouldn't pay for another unit without a question. With 300, the settled
  // order no longer stands in the way and a second one is sent.
  purse.work = 300;
  buy();
  expect(orders).toHaveLength(2);
});

it('a platform that answers late, and again, has sold once', () => {
  replyToOrder = () => undefined;
  buy();
  expect([shown(), late.length]).toEqual([[['tip', '购买失败']], 1]);
  dialogs[0][2]();
  // What hasn't been answered isn't ordered again.
  buy();
  dialogs[1][2]();
  // The same reply comes twice, but the goods may be handed out only once.
  for (let times = 0; times < 2; times++) late[0]({ status: 1 });
  buy();
  dialogs[2][2]();
  // The third purchase succeeds through the late reply to the first order, so there is still one
  // order and a single gain of 5.
  expect([orders.length, result(), script.story]).toEqual([1, 1, { 'root.int-1': 5 }]);
});

it('what is paid comes into the story when the scene has gone meanwhile', () => {
  onOrder = () => {
    script.scene.isDispose = true;
  };
  buy();
  // With the scene gone there is no tip and no overlay, and the goods aren't in the story yet; the
  // order book keeps them.
  expect([script.story, dialogs, overlay]).toEqual([{}, [], false]);
  const { sceneInterfaceFunc } = script.scene;
  const handOut = () => [OrderBook.instance.handOut(sceneInterfaceFunc), script.story];
  expect(handOut()).toEqual([true, { 'root.int-1': 5 }]);
  // Handing out takes the goods from the book, so a second call finds nothing and adds nothing.
  expect(handOut()).toEqual([false, { 'root.int-1': 5 }]);
});

it('tells how many goods the reader has', () => {
  const owned = [
    { goods_id: 7, using_num: 2 },
    { goods_id: 9, using_num: 1 },
  ];
  const { store, run } = sceneScript(({ key, data }, reply) => {
    const { goods_id } = data as { goods_id?: number };
    // Goods 10 never get an answer; the script has to go on all the same.
    if (goods_id === 10) return;
    if (goods_id === 8) reply!({ status: 0 });
    else if (key === 'getUserHaveAllPropNum') reply!({ status: 1, data: owned });
    else reply!({ status: 1, data: owned.filter(each => each.goods_id === goods_id) });
  });
  store.setValue('this.obj-7', { id: 7 });
  store.setValue('this.obj-8', goods({ id: 8 }));
  store.setValue('this.obj-5', { id: 5 });
  store.setValue('this.obj-10', { id: 10 });
  // An entry with a sourceKey leads to other goods, so asking for it gives the count of goods 7.
  store.setValue('this.obj-6', { sourceKey: 'this.obj-7' });
  const ask = (good_id?: string) => {
    store.setValue('this.int-0', 'unchanged');
    expect(run([QueryPurchasedGoods, { good_id, goods_info: 'this.int-0' }])).toBe(true);
    return store.getValue('this.int-0');
  };
  // An answer without goods gives 0. A refusal (8), silence (10) and an unknown key (obj-0) leave
  // the variable alone, and the empty key lists everything.
  expect(
    ['this.obj-7', 'this.obj-6', 'this.obj-5', 'this.obj-8', 'this.obj-10', 'this.obj-0', ''].map(ask),
  ).toEqual([
    2,
    2,
    0,
    'unchanged',
    'unchanged',
    'unchanged',
    [
      { id: 7, int1: 2 },
      { id: 9, int1: 1 },
    ],
  ]);
});

it('every script that waits for an advert hears how it ended, and goes on in its branch', () => {
  const set = (value: number): ScriptRecord => {
    const operand = (c_type: number, rest: object) => ({ c_type, ...rest });
    const argv = {
      var_operate: operand(16, { key: RESULT }),
      key: 4,
      var_operated: operand(5, { c_value: value }),
    };
    return { cmd_event: { code: EventCode.SET_VAR, argv } };
  };
  EventFactory.instance.init([
    { code: EventCode.WATCH_AD, evt: WatchAd },
    { code: EventCode.SET_VAR, evt: SetVar },
  ]);
  // The first list runs when the advert was watched, the second when it wasn't.
  const data = [{ sequence_list: [set(1)] }, { sequence_list: [set(2)] }];
  const advert = { cmd_event: { code: EventCode.WATCH_AD, argv: { data } } };
  const other = interpreter(script.scene);
  const scripts = [script.interpreter, other];
  const outcomes = () => {
    // Clears what an earlier round left behind, so a 1 or 2 comes from a branch that ran in this
    // round.
    script.store.setValue(RESULT, 0);
    return scripts.map(each => {
      each.onUpdate();
      return [each.finish, result()];
    });
  };

  // In a page there are no adverts.
  script.interpreter.onInitData([advert]);
  // The second branch has run within onInitData already, as no lock was taken.
  expect([script.interpreter.finish, result()]).toEqual([true, 2]);

  vi.spyOn(SystemInterface.instance, 'device', 'get').mockReturnValue('app');
  vi.spyOn(NqCommon, 'watchAd').mockImplementation(() => {});
  for (const each of scripts) each.onInitData([advert]);
  expect(outcomes()).toEqual([
    [false, 0],
    [false, 0],
  ]);
  NqCommon.observer.notice('watchAdSuccess');
  expect(outcomes()).toEqual([
    [true, 1],
    [true, 1],
  ]);
  // The first outcome removes the listeners for both, including the one that was never called.
  expect(['watchAdSuccess', 'watchAderror'].some(name => NqCommon.observer.isWatched(name))).toBe(false);
});

it('an app of this one work logs in before the menu button comes back', () => {
  fakeHost({ SAL_setVisibleChangeListener: () => {} });
  const menu = vi.fn();
  let onLogin!: () => void;
  const login = vi.spyOn(NqCommon, 'callLoginOnlyInterface').mockImplementation((_type, reply) => {
    onLogin = reply as () => void;
  });
  PublicWatch.instance.observe.watch('show_menu_btn', menu);
  ProjectMgr.isAlone = false;
  // Where the app holds other works as well, the script ends at once and the button is announced
  // without a login.
  expect([script.run([Report, { type: 3 }]), menu.mock.calls]).toEqual([true, [[true]]]);
  ProjectMgr.isAlone = true;
  // The script now waits for the login, and the count of 1 is still the announcement from before.
  expect([script.run([Report, { type: 3 }]), login.mock.calls[0][0], menu.mock.calls.length]).toEqual([
    false,
    3,
    1,
  ]);
  onLogin();
  // The reply only releases the script; the next update carries it to its end.
  script.interpreter.onUpdate();
  expect([script.interpreter.finish, menu.mock.calls.length]).toEqual([true, 2]);
  // The observer is shared, so a listener left here would hear later tests.
  PublicWatch.instance.observe.removeWatch('show_menu_btn', menu);
});
