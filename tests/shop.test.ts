import { afterEach, beforeEach, expect, it } from 'vitest';
import { ProjectMgr } from '../src/engine/corePack/data/ProjectMgr';
import { SystemInterface } from '../src/engine/corePack/SystemInterface';
import { BuyGoodsEvent } from '../src/systemPack/eventManager/event/BuyGoodsEvent';
import { QueryPurchasedGoods } from '../src/systemPack/eventManager/event/QueryPurchasedGoods';
import { SceneData } from '../src/systemPack/SceneData';
import { SALInterface } from '../src/systemPack/sal/SALInterface';
import { upper } from '../src/systemPack/upper';
import type { Goods } from '../works/writer/goods';
import { Work } from '../works/writer/Work';
import { packageRoot } from './kit/packageRoot';
import { openStage, type Stage } from './kit/Stage';
import { type SceneScript, sceneScript } from './kit/sceneScript';
import { platformFor } from './kit/WorkReader';

const ORDER = 'createBuyOrder';

const work = new Work('The counter');
const stamp = work.sells('stamp', { price: 30 });
const bag = work.sells('bag', { price: 900, brings: [stamp, stamp] });

let stage: Stage;
let script: SceneScript;
/** What the reader was asked and told. */
let dialogs: string[];
/** The replies to this service get lost on their way. */
let lost: string | undefined;

beforeEach(async () => {
  const platform = platformFor(work);
  stage = await openStage({
    answer: request => {
      const reply = platform(request);
      if (lost && request.url.includes(lost)) throw new Error('no connection');
      return reply;
    },
  });
  SALInterface.init((await import('../src/engine/sal/SALInterface')).SALInterface);
  ProjectMgr.wIndex = work.id;
  SystemInterface.instance.dispose();
  script = sceneScript((message, reply) => SystemInterface.instance.getMessage(message, reply));
  SceneData.sceneData = work.systemPackage as typeof SceneData.sceneData;
  script.store.registRootData([], []);
  dialogs = [];
  lost = undefined;
  // A reader who agrees to everything, as long as there is money.
  const agree = (text: string, onTap?: (() => void) | null) => {
    dialogs.push(text);
    onTap?.();
  };
  packageRoot({
    buyTipView: {
      showBuySuccessTip: (onTap, text = 'bought') => agree(text, onTap),
      showNeedMoreMoneyView: (cost, balance, onTap) => agree(`${cost} of ${balance}`, onTap),
      showBuyMoneyTipView: (cost, balance, _onTopUp, onCancel) =>
        agree(`${cost}, but only ${balance}`, onCancel),
    },
  });
});
afterEach(() => {
  stage.close();
  upper.mainManager = undefined;
  SceneData.sceneData = undefined;
});

async function buy(goods: Goods): Promise<unknown> {
  const good_num = { c_type: 5, c_value: 1 };
  script.run([BuyGoodsEvent, { good_info: goods.path, good_num, ret: 'this.int-0' }]);
  await stage.wait(10_000);
  return script.store.getValue('this.int-0');
}

async function owned(): Promise<unknown> {
  script.run([QueryPurchasedGoods, { goods_info: 'this.list-0' }]);
  await stage.frames(2);
  return script.store.getValue('this.list-0');
}

it('sells goods: first for what is set apart for the work, then for the reader’s other flowers', async () => {
  expect([await buy(stamp), await buy(stamp)]).toEqual([1, 1]);
  expect(dialogs.splice(0)).toEqual(['1000 of 100000', 'bought', '3000 of 99000', 'bought']);
  await buy(bag);
  await buy(bag);
  expect(dialogs).toEqual(['90000 of 96000', 'bought', '90000, but only 6000']);
  // Each bag holds two stamps.
  expect(await owned()).toEqual([
    { id: 'stamp', int1: 4 },
    { id: 'bag', int1: 1 },
  ]);
});

it('a lost reply costs nobody anything', async () => {
  lost = ORDER;
  expect([await buy(stamp), dialogs.splice(0)]).toEqual([1, ['1000 of 100000', 'bought']]);
  expect(await owned()).toEqual([{ id: 'stamp', int1: 1 }]);
});
