/*
 * Runs the purchase dialogs on a test stage, taps their buttons by label and compares the texts on
 * the stage with the answers that were heard. Each test gets a new stage, a new `BuyTipView` and
 * an empty `heard`, which the callbacks made by `hear` fill in the order of the taps.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { coloredPicture } from '../../../tests/kit/coloredPicture';
import { openWidgetStage, type WidgetStage } from '../../../tests/kit/scenes/widgetStage';
import { STATIC_RES } from '../../engine/resources/STATIC_RES';
import { SceneData } from '../SceneData';
import { BuyTipView } from './BuyTipView';

const PANEL = STATIC_RES.get('BuyTip/autobg.png');
const BUTTONS = ['BuyTip/autojx.png', 'BuyTip/autoks.png'].map(STATIC_RES.get);

let opened: WidgetStage;
let dialogs: BuyTipView;
let heard: string[];
/**
 * `void` drops the new length that `push` returns, so the callback gives back nothing.
 */
const hear = (what: string) => () => void heard.push(what);

beforeEach(async () => {
  const button = coloredPicture('#c00', 280, 84);
  opened = await openWidgetStage({
    files: { [PANEL]: coloredPicture('#fff', 640, 380), [BUTTONS[0]]: button, [BUTTONS[1]]: button },
  });
  heard = [];
  dialogs = new BuyTipView(opened.stage.canvas);
});
afterEach(() => {
  // This setting is shared by all tests in the file; without the reset, the 1 that one of them
  // sets would change the amounts in the next.
  SceneData.inter_plat = 0;
  dialogs.dispose();
  opened.stage.close();
});

async function texts(): Promise<string[]> {
  await opened.stage.frames(3);
  return opened.stage.texts();
}

it('tells how a purchase went, and asks before it, with the buttons that belong to each', async () => {
  const { stage } = opened;
  dialogs.showBuySuccessTip(hear('first'));
  expect(await texts()).toEqual(['购买成功', '确定']);
  await stage.tapText('确定');
  dialogs.showBuySuccessTip(null, '购买失败');
  // `splice(0)` also empties the list, so the last check of this test starts from 'top up'.
  expect([heard.splice(0), await texts()]).toEqual([['first'], ['购买失败', '确定']]);
  await stage.tapText('确定');
  expect(await texts()).toEqual([]);

  dialogs.showBuyMoneyTipView(250, 100, hear('top up'), hear('cancel'));
  const balance = ['账户当前可用', '100朵'];
  expect(await texts()).toEqual(['购买还需消耗', '250朵，鲜花不足', ...balance, '取消', '鲜花充值']);
  await stage.tapText('鲜花充值');
  dialogs.showNeedMoreMoneyView(150, 100, hear('buy'), hear('cancel'));
  expect(await texts()).toEqual(['购买还需消耗', '150朵', ...balance, '取消', '确认购买']);
  await stage.tapText('取消');
  dialogs.showNeedMoreMoneyView(50, 100, hear('buy'), hear('cancel'));
  await texts();
  await stage.tapText('确认购买');
  expect([heard, await texts()]).toEqual([['top up', 'cancel', 'buy'], []]);
});

it('counts in hundredths of a flower on the game platform', async () => {
  SceneData.inter_plat = 1;
  dialogs.showNeedMoreMoneyView(250, 100);
  // 250 / 100 gives 2.5 and 100 / 100 gives 1.
  expect(await texts()).toEqual(expect.arrayContaining(['2.5朵', '1朵']));
});

it('shows one dialog after the other, and none when the scenes have gone', async () => {
  const { stage } = opened;
  // Asks for a dialog from inside an answer, while two others are waiting already; it has to come
  // before both.
  const answerToFirst = () => dialogs.showBuySuccessTip(hear('its end'), 'the end');
  dialogs.showNeedMoreMoneyView(1, 2, answerToFirst);
  dialogs.showBuySuccessTip(hear('second'), 'a second one');
  dialogs.showBuySuccessTip(hear('third'), 'a third one');
  await texts();
  await stage.tapText('确认购买');
  expect(await texts()).toEqual(['the end', '确定']);
  await stage.tapText('确定');
  expect(await texts()).toEqual(['a second one', '确定']);
  // At this point the second dialog is open and the third still waits, and neither 'second' nor
  // 'third' may be heard.
  dialogs.reset();
  expect([await texts(), heard]).toEqual([[], ['its end']]);
  dialogs.showBuySuccessTip();
  expect(await texts()).toEqual(['购买成功', '确定']);
});
