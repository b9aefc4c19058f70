/*
 * Buys goods at a counter scene and follows what the player sees: the prices in the dialogs, the
 * stock on the counter, and the result that the scene is told. Every test opens the counter afresh
 * through openCounter, which leaves the reader in the scene, and then goes from tap to tap, each
 * waiting for the texts it should bring. The amounts build on the purchases before them, so the
 * order of taps matters.
 */
import { afterEach, expect, it } from 'vitest';
import { when } from '../works/writer/flow';
import { ownedGoods } from '../works/writer/goods';
import { closeScene } from '../works/writer/Scene';
import { openScene } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { label } from '../works/writer/widgets';
import { openWork, type WorkOptions, type WorkReader } from './kit/WorkReader';

let reader: WorkReader;

afterEach(() => reader.close());

/** A counter that sells stamps, alone and in bags of two. */
async function openCounter(options?: WorkOptions): Promise<void> {
  const work = new Work('The counter');
  const stamps = work.number('stamps');
  const street = work.chapter('Street');
  const stamp = work.sells('stamp', { price: 30, adds: [[stamps, 1]] });
  const bag = work.sells('bag', { price: 900, brings: [stamp, stamp] });
  const counter = work.scene('Counter');
  const result = counter.number();
  const owned = counter.list();
  const thanks = label('', { x: 100, y: 900 });
  // Stands behind buy in the list of what a tap does, since it reads the result that buy leaves: 1
  // brings the thanks, another value is shown as it is, such as -1 after 取消.
  const told = [when(result.is(1), [thanks.write('Thank you.')], [thanks.write(`Result ${result}`)])];
  counter.shows(
    label(`${stamps} stamps`, { x: 100, y: 100 }),
    label('A stamp', { x: 100, y: 300, tapped: [stamp.buy(result), ...told] }),
    label('A bag', { x: 100, y: 400, tapped: [bag.buy(result), ...told] }),
    label('Count', { x: 100, y: 500, tapped: [ownedGoods(owned), thanks.write(`${owned}`)] }),
    label('Goodbye', { x: 100, y: 600, tapped: [closeScene()] }),
    thanks,
  );
  street.tells(stamps.set(0), 'Post.', openScene(counter), `${stamps} stamps.`);
  reader = await openWork(work, { isOnWorkPage: true, ...options });
  await reader.tap();
  await reader.until(() => reader.stage.sees('Goodbye'));
}

async function tap(text: string, ...expected: string[]): Promise<void> {
  await reader.stage.tapText(text);
  // All the texts must be on the screen at the same moment; seeing them one after another is not
  // enough.
  await reader.stage.until(() => expected.every(each => reader.stage.sees(each)));
}

it('sells goods: first for what is set apart for the work, then for the reader’s other flowers', async () => {
  await openCounter();
  await tap('A stamp', '1000朵', '100000朵');
  await tap('取消', 'Result -1', '0 stamps');
  await tap('A stamp', '确认购买');
  await tap('确认购买', '购买成功', '1 stamps');
  await tap('确定', 'Thank you.');
  // The stamp took 1000 of the 100000 other flowers, which leaves 99000 for a bag of 90000.
  await tap('A bag', '90000朵', '99000朵');
  // The bag brings the stamp twice, and each adds 1: 1 + 2 = 3.
  await tap('确认购买', '购买成功', '3 stamps');
  await tap('确定', 'Thank you.');
  // Now 99000 - 90000 = 9000 are left, too few for a second bag, so a recharge is offered instead.
  await tap('A bag', '鲜花充值', '9000朵');
  await tap('取消', 'Result -1');
  await tap('Count', '[{"id":"stamp","int1":3},{"id":"bag","int1":1}]');
  await tap('Goodbye', '3 stamps.');
});

it('a lost reply costs nobody anything', async () => {
  let orders = 0;
  await openCounter({
    losesReply: url => {
      const isOrder = url.includes('createBuyOrder');
      if (isOrder) orders++;
      return isOrder;
    },
  });
  await tap('A stamp', '确认购买');
  await tap('确认购买', '购买成功', '1 stamps');
  // The purchase went through although its reply was lost, and no second order was sent for it.
  expect(orders).toBe(1);
});
