import { afterEach, describe, expect, it, vi } from 'vitest';
import { settings } from '../../platform/settings';
import { ShopVisit, type VisitOptions } from '../../tests/kit/game/ShopVisit';
import { Game } from '../../works/writer/game/Game';
import { followGameEdition } from '../../works/writer/game/GameEdition';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { WebUserChangeData } from '../runtime/hostCallbacks';
import { leaveScene, scenes, shopOf } from '../runtime/scenes';
import { SCUIExternalGoBack } from '../runtime/start';
import { getNewMallCount } from './purchaseRecords';

const ORDER = 'createBuyOrder';
const OWNED = 'getUserHaveAllPropNum';
const CONFIRM = 'Graphics/Button/plain-confirm.svg';

let visit: ShopVisit;
let orders = 0;

afterEach(() => {
  vi.unstubAllGlobals();
  visit.close();
});

const coins = () => rt.tv.system.vars.getVar(0);
const balance = () => GloableData.getInstance().getFlower();

/** A shop with oil that brings 5 coins and returns, a chapter, a bag with both, and a lens that nobody can pay. */
async function enter(isOld: boolean, { trouble, ...options }: VisitOptions = {}): Promise<void> {
  const game = new Game('Inn', { shop: { isOld } });
  const purse = game.number();
  const oil = game.sells('Oil', { price: 3, changes: [purse.add(5)], returns: true });
  const chapter = game.sells('Chapter', { price: 10 });
  game.sells('Bag', { price: 12, brings: [oil, chapter] });
  game.sells('Lens', { price: 5000 });
  game.sells('Ring', { price: 2, changes: [purse.add(1)] });
  orders = 0;
  const counted = (url: string) => {
    if (url.includes(ORDER)) orders++;
    return trouble?.(url);
  };
  visit = await ShopVisit.open(game, { ...options, trouble: counted });
}

async function buy(name: string): Promise<void> {
  await visit.buy(name);
  await visit.tapPicture(CONFIRM);
  await visit.settled();
}

describe.each([
  ['with pages', false],
  ['of old works', true],
])('the shop %s', (_name, isOld) => {
  it('sells goods that do what they are for, as often as they are bought', async () => {
    await enter(isOld);
    expect(balance()).toBe(20);
    await buy('Oil');
    expect([coins(), balance(), visit.stage.sees('购买成功')]).toEqual([5, 17, true]);
    await visit.tapText('确定');
    await buy('Oil');
    await visit.tapText('确定');
    expect([coins(), balance(), orders]).toEqual([10, 14, 2]);
    await buy('Bag');
    await visit.tapText('确定');
    expect([coins(), balance()]).toEqual([15, 2]);
    // What was in the bag is owned now.
    await expect(visit.buy('Chapter')).rejects.toThrow("can't be bought");
    await visit.buy('Oil');
  });

  it('shows goods when they are tapped beside their button, and the way back with them', async () => {
    await enter(isOld);
    const { x, y, width } = shopOf(rt.tv.scene)!.mallItems[0];
    await visit.stage.tap(x + width / 2, y + 8);
    expect(visit.seesConfirm()).toBe(false);
    await visit.tapPicture('Graphics/Button/plain-cancel.svg');
    await expect(visit.tapPicture('Graphics/Button/plain-cancel.svg')).rejects.toThrow("isn't on show");
    expect([orders, shopOf(rt.tv.scene)]).toEqual([0, expect.anything()]);
  });

  it('does nothing for an order that is refused', async () => {
    await enter(isOld);
    settings.games[1].goods[0].isOnSale = false;
    await buy('Oil');
    expect([coins(), balance(), visit.stage.sees('没有这件商品')]).toEqual([0, 20, true]);
  });

  it('hands out goods whose paid order got no answer', async () => {
    await enter(isOld, { losesReply: url => url.includes(ORDER) });
    await buy('Bag');
    expect([coins(), balance(), visit.stage.sees('购买成功')]).toEqual([5, 8, true]);
    await visit.tapText('确定');
    await expect(visit.buy('Bag')).rejects.toThrow("can't be bought");
  });

  it('has nobody pay twice while the account is out of reach', async () => {
    let isDown = false;
    await enter(isOld, {
      losesReply: url => url.includes(ORDER),
      trouble: url => (isDown && orders > 0 && url.includes(OWNED) ? 0 : undefined),
    });
    isDown = true;
    await buy('Chapter');
    expect(visit.stage.sees('网络异常!')).toBe(true);
    isDown = false;
    // The account is asked before anything else is ordered.
    await buy('Chapter');
    await expect(visit.buy('Chapter')).rejects.toThrow("can't be bought");
    expect([orders, balance()]).toEqual([1, 10]);
  });

  it('sells nothing that the reader has bought in another tab', async () => {
    await enter(isOld);
    await visit.buy('Chapter');
    await visit.buyElsewhere(2);
    await visit.tapPicture(CONFIRM);
    await visit.settled();
    expect([orders, balance(), visit.stage.sees('购买成功')]).toEqual([1, 10, false]);
    await expect(visit.buy('Chapter')).rejects.toThrow("can't be bought");
    // What has been paid for there does here what it's for.
    await visit.buy('Ring');
    await visit.buyElsewhere(5);
    await visit.tapPicture(CONFIRM);
    await visit.settled();
    expect([orders, balance(), coins(), visit.stage.sees('购买成功')]).toEqual([2, 8, 1, true]);
  });

  it('sells goods whose ids have gaps, and knows which of them were used', async () => {
    const game = new Game('Inn', { shop: { isOld } });
    const purse = game.number();
    for (const name of ['Map', 'Ring', 'Oil']) game.sells(name, { price: 2, changes: [purse.add(1)] });
    const goods = [
      { id: 2, name: 'Oil' },
      { id: 7, name: 'Tea' },
      { id: 5, name: 'Ring' },
    ];
    followGameEdition(game, { goods });
    visit = await ShopVisit.open(game);
    const cells = shopOf(rt.tv.scene)!.mallItems;
    expect(cells.map(({ itemData }) => itemData.itemName)).toEqual(['Oil', 'Ring', 'Map']);
    expect(cells.map(({ x }) => x)).toEqual(cells.map(({ x }) => x).sort((one, other) => one - other));
    await buy('Map');
    await visit.tapText('确定');
    expect(getNewMallCount()).toEqual([{ id: 8, count: 1, usecount: 1 }]);
    // In the next playthrough it's there to be used again.
    GloableData.getInstance().clearMallBuyCount();
    await visit.enter();
    await buy('Map');
    expect([coins(), balance()]).toEqual([2, 18]);
  });

  it('gives readers what they paid for when they have left it meanwhile', async () => {
    await enter(isOld, { answerDelay: url => (url.includes(ORDER) ? 500 : 0) });
    await visit.buy('Oil');
    await visit.tapPicture(CONFIRM);
    leaveScene(rt.tv.scene);
    rt.tv.scene = new scenes.STitle(false);
    expect(coins()).toBe(0);
    await visit.stage.until(() => coins() === 5);
    await visit.settled();
    expect(visit.stage.sees('购买成功')).toBe(false);
  });
});

it('is left one step at a time', async () => {
  await enter(false);
  await visit.buy('Oil');
  expect(visit.seesConfirm()).toBe(true);
  SCUIExternalGoBack();
  expect([visit.seesConfirm(), rt.tv.scene.kind]).toEqual([false, 'SGameNewMall']);
  SCUIExternalGoBack();
  expect(rt.tv.scene.kind).toBe('SGame');
});

it('asks guests to log in, and shows what they own before they can buy', async () => {
  await enter(false, { uid: 0 });
  visit.nextReader = 0;
  await visit.buy('Chapter');
  await visit.settled();
  expect([visit.logins, orders, visit.seesConfirm()]).toEqual([1, 0, false]);

  visit.nextReader = 7;
  await visit.buy('Chapter');
  await visit.settled();
  await buy('Chapter');
  await visit.tapText('确定');

  // Somebody else comes to the same shop, and the first reader comes back.
  await visit.changeReader(8);
  expect(balance()).toBe(20);
  await buy('Chapter');
  await visit.tapText('确定');
  await visit.changeReader(7);
  await expect(visit.buy('Chapter')).rejects.toThrow("can't be bought");
  expect([orders, balance()]).toEqual([2, 10]);
});

it('lets readers use what they own in each playthrough, whoever has begun it', async () => {
  await enter(false);
  await buy('Ring');
  expect(coins()).toBe(1);
  await visit.changeReader(8);
  leaveScene(rt.tv.scene);
  rt.tv.scene = new scenes.SStart();
  await visit.changeReader(7);
  await visit.enter();
  expect(coins()).toBe(0);
  await buy('Ring');
  expect([coins(), orders]).toEqual([1, 1]);
});

it('orders nothing more for somebody whose order got lost until his account can be asked, whoever reads meanwhile', async () => {
  let isDown = false;
  await enter(false, {
    losesReply: url => url.includes(ORDER),
    trouble: url => (isDown && orders > 0 && url.includes(OWNED) ? 0 : undefined),
  });
  isDown = true;
  await buy('Chapter');
  isDown = false;
  await visit.changeReader(8);
  isDown = true;
  await visit.changeReader(7);
  await buy('Chapter');
  expect(orders).toBe(1);
});

/** Requests that are on their way, and then their answers: each goes on when it's called. */
function hold(address: string): (() => void)[] {
  const send = host.SAL_request;
  const late: (() => void)[] = [];
  vi.stubGlobal('SAL_request', (...request: Parameters<typeof send>) => {
    const [url, method, type, callback, ...rest] = request;
    const answered: typeof callback = (...answer) => late.push(() => callback?.(...answer));
    if (url.includes(address)) late.push(() => send(url, method, type, answered, ...rest));
    else send(...request);
  });
  return late;
}

const holdOrders = () => hold(ORDER);

it.each([
  ['his account', true],
  ['its answer', false],
])(
  'has a slow order paid once, and hands out its goods once, when the reader first hears of it by %s',
  async (_what, isFromAccount) => {
    await enter(false);
    const late = holdOrders();
    await buy('Oil');
    await buy('Oil');
    expect([late.length, coins()]).toEqual([1, 0]);
    late.pop()!();
    await visit.stage.until(() => late.length);
    if (isFromAccount) await buy('Oil');
    expect(coins()).toBe(isFromAccount ? 5 : 0);
    late.pop()!();
    await visit.settled();
    expect([coins(), balance(), orders]).toEqual([5, 17, 1]);
  },
);

it.each([
  ['before that was paid', true],
  ['after he has got its goods', false],
])(
  'somebody who orders again because the first order is slow pays once, also when his account is read %s',
  async (_when, isReadBefore) => {
    await enter(false);
    const late = holdOrders();
    await buy('Oil');
    const accounts = hold(OWNED);
    await visit.buy('Oil');
    await visit.tapPicture(CONFIRM);
    await visit.stage.until(() => accounts.length);
    if (isReadBefore) accounts.pop()!();
    late.pop()!();
    await visit.stage.until(() => late.length);
    late.pop()!();
    await visit.stage.until(() => accounts.length === 2);
    while (accounts.length) {
      (isReadBefore ? accounts.shift() : accounts.pop())!();
      await visit.stage.wait(500);
    }
    await visit.settled();
    expect([coins(), balance(), orders]).toEqual([5, 17, 1]);
  },
);

it('tells whoever has closed the shop and come back that his slow order was paid', async () => {
  await enter(false);
  const late = holdOrders();
  await buy('Oil');
  await visit.enter();
  late.pop()!();
  await visit.stage.until(() => late.length);
  late.pop()!();
  await visit.settled();
  expect([coins(), visit.stage.sees('购买成功')]).toEqual([5, true]);
});

it('nobody pays on a page that was open when a slow order brought its goods', async () => {
  await enter(false);
  const late = holdOrders();
  await buy('Oil');
  late.pop()!();
  await visit.stage.until(() => late.length);
  await visit.enter();
  await visit.buy('Oil');
  late.pop()!();
  await visit.settled();
  await visit.tapText('确定');
  await visit.tapPicture(CONFIRM);
  await visit.settled();
  expect([late.length, coins(), balance()]).toEqual([0, 5, 17]);
});

it('a bag of which somebody has used something before he hears that it was paid brings nothing twice', async () => {
  await enter(false);
  const late = holdOrders();
  await buy('Bag');
  late.pop()!();
  await visit.stage.until(() => late.length);
  await buy('Oil');
  late.pop()!();
  await visit.settled();
  expect([coins(), balance(), orders]).toEqual([5, 8, 1]);
});

it('a slow order brings its goods also when their reader has used others meanwhile', async () => {
  await enter(false);
  await visit.buyElsewhere(5);
  await visit.enter();
  const late = holdOrders();
  await buy('Oil');
  await visit.buy('Ring');
  await visit.tapPicture(CONFIRM);
  expect(coins()).toBe(1);
  late.pop()!();
  await visit.stage.until(() => late.length);
  late.pop()!();
  await visit.settled();
  expect(coins()).toBe(6);
});

it('an order that is never answered keeps nobody from the next one once his account has the goods', async () => {
  await enter(false);
  const late = holdOrders();
  await visit.buy('Oil');
  await visit.tapPicture(CONFIRM);
  late.pop()!();
  await visit.settled();
  expect(coins()).toBe(5);
  await visit.tapText('确定');
  await visit.buy('Ring');
  await visit.tapPicture(CONFIRM);
  await visit.stage.until(() => late.length === 2);
  late.pop()!();
  await visit.stage.until(() => late.length === 2);
  late.pop()!();
  await visit.settled();
  expect([coins(), balance(), orders]).toEqual([6, 15, 2]);
});

it('the late answer to somebody who has gone leaves the next reader what he waits for', async () => {
  await enter(false);
  const late = holdOrders();
  await buy('Oil');
  late.pop()!();
  await visit.changeReader(8);
  await visit.buy('Oil');
  await visit.tapPicture(CONFIRM);
  await visit.stage.until(() => late.length === 2);
  late.shift()!();
  expect(rt.sLoading!.loading).toBe(true);
});

it("asks for the reader's other flowers when those of the shop are too few", async () => {
  await enter(false);
  settings.games[1].goods[3].price = 25;
  rt.tv.gameNewMall!.goodList.goods[3].itemPrice = 25;
  await buy('Lens');
  expect(visit.stage.texts()).toEqual(expect.arrayContaining(['5 朵', '1000 朵']));
  await visit.tapText('确认购买');
  await visit.settled();
  expect([visit.stage.sees('购买成功'), balance()]).toEqual([true, 0]);
  await visit.tapText('确定');
  rt.tv.gameNewMall!.goodList.goods[0].itemPrice = 2000;
  await buy('Oil');
  expect(visit.stage.sees('鲜花不足')).toBe(true);
  await visit.tapText('鲜花充值');
  expect([visit.topUps, orders]).toEqual([1, 1]);
});

it('lets units that a reader owns be used once in each playthrough, as its saves tell', async () => {
  await enter(false);
  await buy('Oil');
  await visit.tapText('确定');
  const saved = getNewMallCount();
  expect(saved).toEqual([{ id: 1, count: 1, usecount: 1 }]);

  GloableData.getInstance().clearMallBuyCount();
  await visit.enter();
  expect(visit.stage.sees('0朵')).toBe(true);
  await buy('Oil');
  await visit.tapText('确定');
  expect([coins(), orders]).toEqual([10, 1]);

  // A fresh player knows nothing when it loads the save; older saves have texts in place of records.
  GloableData.getInstance().mallBuyItem.clear();
  rt.tv.newMallBuyData = [JSON.stringify(saved[0]) as never];
  await visit.enter();
  expect(getNewMallCount()).toEqual(saved);
});

it('has apps on phones take the money, and uses one unit of what they sold', async () => {
  const payments: string[] = [];
  const payGoods = (description: string) => payments.push(description) === 2;
  await enter(true, { platform: 'Android', device: { payGoods } });
  await visit.buy('Oil');
  await visit.settled();
  expect(coins()).toBe(0);
  await visit.buy('Oil');
  await visit.settled();
  expect([coins(), orders]).toEqual([5, 0]);
  expect(JSON.parse(payments[0])).toEqual({
    actionID: 1,
    name: 'Oil',
    price: 3,
    actionNum: 1,
    gaveFlowers: 20,
  });
});

it('has no app take money for what a reader owns, also when his account was out of reach as the shop opened', async () => {
  const payments: string[] = [];
  let isDown = true;
  await enter(false, {
    platform: 'ios',
    device: { payGoods: description => payments.push(description) > 0 },
    trouble: url => (isDown && url.includes(OWNED) ? 0 : undefined),
  });
  await visit.buyElsewhere(2);
  await visit.buy('Chapter');
  await visit.settled();
  expect(visit.stage.sees('网络异常!')).toBe(true);
  isDown = false;
  await visit.buy('Chapter');
  await visit.settled();
  await expect(visit.buy('Chapter')).rejects.toThrow("can't be bought");
  expect(payments).toEqual([]);
  // What he doesn't own is paid at once.
  isDown = true;
  await visit.buy('Oil');
  expect(payments).toHaveLength(1);
});

it('hands out what was paid for by somebody whom the app knows by a token alone', async () => {
  const user = () => ({ uid: 0, isLogin: true, token: btoa('7:reader'), platform: 'ios' });
  await enter(true, { platform: 'ios', device: { user, payGoods: () => true } });
  await visit.buy('Oil');
  await visit.settled();
  expect([coins(), GloableData.getInstance().userData.uid]).toEqual([5, 7]);
});

it('hears one answer of an app to each order, and one order where the reader taps twice', async () => {
  const answers: ((isPaid: boolean) => void)[] = [];
  await enter(true, { platform: 'Android' });
  vi.stubGlobal('SAL_payMoney', (...[, , , , answer]: Parameters<typeof host.SAL_payMoney>) =>
    answers.push(answer!),
  );
  const order = async () => {
    await visit.buy('Oil');
    await visit.buy('Oil');
  };
  await order();
  for (let times = 0; times < 3; times++) answers[0](true);
  await visit.settled();
  expect([answers.length, coins()]).toEqual([1, 5]);
  await order();
  answers[0](true);
  expect(coins()).toBe(5);
  answers[1](true);
  await visit.settled();
  expect([answers.length, coins()]).toEqual([2, 10]);
  // An app that never answers doesn't close the shop.
  await order();
  await visit.stage.wait(1000);
  await order();
  expect(answers).toHaveLength(4);
});

it("sells at the price that the reader has seen, or doesn't", async () => {
  await enter(false);
  settings.games[1].goods[0].price = 15;
  await buy('Oil');
  expect([coins(), balance(), visit.stage.sees('购买失败')]).toEqual([0, 20, true]);
  await visit.enter();
  await buy('Oil');
  expect([coins(), balance()]).toEqual([5, 5]);
});

it("closes when prices can't be had", async () => {
  let isDown = false;
  await enter(false, { trouble: url => (isDown && url.includes('get_goods_list') ? 500 : undefined) });
  isDown = true;
  await visit.enter();
  expect(rt.tv.scene.kind).toBe('SGame');
  await visit.stage.until(() => visit.stage.sees('网络异常!'));
});

it('lets the reader choose how many he wants, first of those that he owns', async () => {
  await enter(false);
  const page = async (owned: number) => {
    GloableData.getInstance().mallBuyItem.set(1, { id: 1, count: 0, max: owned });
    await visit.buy('Oil');
  };
  const tap = (name: string) => visit.tapPicture(`Graphics/Button/plain-${name}.svg`);
  const shown = () =>
    visit.stage
      .texts()
      .filter(text => /^\d+$|^\d+ 朵$/.test(text))
      .slice(1);
  await page(0);
  expect(shown()).toEqual(['3 朵', '1']);
  await tap('minus');
  expect(shown()).toEqual(['297 朵', '99']);
  await tap('plus');
  await tap('plus');
  expect(shown()).toEqual(['6 朵', '2']);
  await tap('cancel');
  await page(2);
  await tap('minus');
  expect(shown()).toEqual(['0 朵', '2']);
  await tap('plus');
  expect(shown()).toEqual(['0 朵', '1']);
});

it('changes values as goods say, and hands out what is in a bag once', async () => {
  await enter(false);
  const { vars } = rt.tv.system;
  const after = (start: number, operator: number, varValue: number, units = 1) => {
    vars.setVar(0, start);
    const changes = [{ arrributeId: 0, operator, varValue }];
    const oil = GloableData.getInstance().getItemDataById(1)!;
    rt.mallProxy.addAttributeByItem({ ...oil, itemAttributes: changes }, units);
    return vars.getVar(0);
  };
  expect([after(2, 1, 5, 3), after(3, 3, 2, 2), after(3, 0, 9), after(3, 2, 9), after(3, 7, 9)]).toEqual([
    17, 12, 9, -6, 3,
  ]);
  expect([after(7, 4, 2), after(-7, 4, 2), after(-7, 5, 2), after(7, 4, 0), after(7, 5, 0)]).toEqual([
    3, -3, -1, 0, 0,
  ]);

  vars.setVar(0, 0);
  Object.assign(GloableData.getInstance().getItemDataById(3)!, { itemAttribute: '3,99,x,,1' });
  rt.mallProxy.useItemOnly(3, 4);
  expect([coins(), getNewMallCount().map(({ id, usecount }) => [id, usecount])]).toEqual([
    5,
    [
      [1, 1],
      [3, 1],
    ],
  ]);
});

it('orders goods and uses them in one go', async () => {
  await enter(false);
  rt.mallProxy.useItem(3, 1);
  await visit.settled();
  expect([coins(), balance(), orders]).toEqual([5, 8, 1]);
  rt.mallProxy.useItem(4, 1);
  await visit.settled();
  await visit.stage.until(() => visit.stage.sees('鲜花不足'));
});

it("keeps goods on the account of whoever paid for them, when somebody else comes before they're counted", async () => {
  const changeReader = () => {
    visit.uid = 8;
    WebUserChangeData();
  };
  await enter(false, {
    trouble: url => {
      if (orders && visit.uid === 7 && url.includes(OWNED)) changeReader();
      return undefined;
    },
  });
  await buy('Oil');
  await visit.stage.wait(100);
  await visit.settled();
  expect([orders, coins(), getNewMallCount(), visit.stage.sees('购买成功')]).toEqual([1, 0, [], false]);
});

it('has an app that takes long give nothing to the next reader', async () => {
  let paid = (_isPaid: boolean) => {};
  const payGoods = () => new Promise<boolean>(answer => (paid = answer));
  await enter(false, { platform: 'ios', device: { payGoods } });
  await visit.buy('Oil');
  await visit.changeReader(8);
  paid(true);
  await visit.stage.wait(100);
  await visit.settled();
  expect([coins(), getNewMallCount()]).toEqual([0, []]);
});
