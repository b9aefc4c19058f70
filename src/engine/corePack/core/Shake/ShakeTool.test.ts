/*
 * Checks how shakes run, from their start through the shared tool to the callback at their end.
 * Targets are registered under a node's id, and a shake with the same id then moves them while the
 * stage lets time pass. The tests read the shown position, which includes the shake, and compare
 * it with the place that the target was given. Because the tool is a single instance, it is reset
 * around each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { LDisplayObject } from '../../../root/LDisplayObject';
import { NqCommon } from '../../../sal/NqCommon';
import { ShakeTool } from './ShakeTool';

/**
 * Half of the 1080 by 1920 design screen, so a design pixel is half a pixel here.
 */
const WIDTH = 540;
const HEIGHT = 960;

let stage: Stage;
const tool = ShakeTool.getInstance();
const ended = vi.fn();

beforeEach(async () => {
  stage = await openStage({ width: WIDTH, height: HEIGHT });
  tool.init();
  tool.initWait();
});

afterEach(() => {
  NqCommon.isQuickSkip = false;
  tool.init();
  ended.mockClear();
  stage.close();
});

const shakeOf = (changes = {}) => ({ sid: 'n', time: 1, rate: 1, maxDis: 5, isWait: 1, ...changes });

function nodeAt(x: number, y: number): LDisplayObject {
  const node = new LDisplayObject();
  node.x = x;
  node.y = y;
  return node;
}

// Level 1 is ten moves a second: 1 s gives 10 moves out and 10 back, 2000 ms. Level 9 is capped at
// 60 moves a second, which leaves the length alone. For 0.25 s, 2.5 moves round to 3 each way,
// hence 600 ms instead of 500.
it.each([
  { time: 1, rate: 1, lasts: 2000 },
  { time: 0.5, rate: 3, lasts: 1000 },
  { time: 1, rate: 9, lasts: 2000 },
  { time: 0.25, rate: 1, lasts: 600 },
])(
  'a shake of $time s at level $rate lasts $lasts ms and leaves all in its place',
  async ({ time, rate, lasts }) => {
    const node = nodeAt(0.3, 0.4);
    tool.addTarget(node, 'n');
    tool.shakeObj(shakeOf({ time, rate }), ended);
    await stage.wait(lasts - 50);
    expect([tool.isWait, ended.mock.calls.length]).toEqual([true, 0]);
    await stage.wait(100);
    expect(ended).toHaveBeenCalledTimes(1);
    expect([node.relayX, node.relayY]).toEqual([expect.closeTo(0.3, 9), expect.closeTo(0.4, 9)]);
  },
);

it.each([
  { direct: 0, moves: [true, true] },
  { direct: 1, moves: [false, true] },
  { direct: 2, moves: [true, false] },
])('goes as far as its level in direction $direct', async ({ direct, moves }) => {
  const nodes = [nodeAt(0.5, 0.5), nodeAt(0.5, 0.5)];
  tool.addTarget(nodes, 'n');
  tool.shakeObj(shakeOf({ direct }), ended);
  for (let i = 0; i < 8; i++) {
    await stage.wait(100);
    const [x, y] = [Math.abs(nodes[0].relayX - 0.5) * WIDTH, Math.abs(nodes[0].relayY - 0.5) * HEIGHT];
    // At level 1 a move comes every 100 ms, so even rounds see a jump and odd ones the way back.
    const isOut = i % 2 === 0;
    for (const [pixels, goes] of [[x, moves[0]] as const, [y, moves[1]] as const]) {
      // 4 to 10 design pixels on a screen of half the size.
      if (isOut && goes) expect(pixels).toBeGreaterThanOrEqual(2);
      else expect(pixels).toBeCloseTo(0);
      expect(pixels).toBeLessThanOrEqual(5);
    }
    expect([nodes[1].relayX, nodes[1].relayY]).toEqual([nodes[0].relayX, nodes[0].relayY]);
  }
});

it('lets a target that is moved, joins or leaves meanwhile end where it belongs', async () => {
  const [moved, late, gone] = [nodeAt(0.1, 0.1), nodeAt(0.2, 0.2), nodeAt(0.3, 0.3)];
  tool.addTarget([moved, gone], 'n');
  tool.shakeObj(shakeOf(), ended);
  await stage.wait(100);
  // Set while the target is off its place: the way back must take off only the shake's own
  // distance.
  moved.x = 0.5;
  tool.addTarget(late, 'n');
  tool.removeShakeByTarget(gone);
  expect(gone.relayX).toBeCloseTo(0.3, 9);
  // After five moves the targets are out again, so the stop itself has to bring them back.
  await stage.wait(400);
  tool.stop('n');
  expect([moved, late, gone].map(({ relayX }) => relayX.toFixed(6))).toEqual([
    '0.500000',
    '0.200000',
    '0.300000',
  ]);
});

it.each([0, '0', ''])('the story goes on at once when the shake is set to %j', async isWait => {
  tool.shakeObj(shakeOf({ isWait }), ended);
  expect([ended.mock.calls.length, tool.isWait]).toEqual([1, false]);
  await stage.wait(2100);
  // The callback came once at the start and comes again when the shake ends after 2000 ms.
  expect(ended).toHaveBeenCalledTimes(2);
});

// A missing rate or a time that is no number makes the count of moves NaN, which never falls to
// zero, so counting alone would not end such a shake.
it.each([{ rate: undefined }, { rate: 0 }, { rate: -1 }, { time: 'soon' }])(
  'a shake with %j is over before it begins',
  async settings => {
    const node = nodeAt(0.5, 0.5);
    tool.addTarget(node, 'n');
    tool.shakeObj(shakeOf(settings) as ReturnType<typeof shakeOf>, ended);
    await stage.wait(500);
    expect([ended.mock.calls.length, tool.isWait, node.relayX, tool.itemArr]).toEqual([1, false, 0.5, []]);
  },
);

it('an endless shake holds nobody, is saved, rests in fast-forward and goes on', async () => {
  const node = nodeAt(0.5, 0.5);
  // Six samples, one per move, cover both jumps and rests; a single position means that the target
  // holds still.
  const isOff = async () => {
    const places = new Set<number>();
    for (let i = 0; i < 6; i++) {
      await stage.wait(100);
      places.add(node.relayX);
    }
    return places.size > 1;
  };
  tool.addTarget(node, 'n');
  tool.shakeObj(shakeOf({ time: -1 }), ended, true);
  expect([tool.isWait, tool.saveData]).toEqual([false, ['n']]);
  expect(await isOff()).toBe(true);
  NqCommon.isQuickSkip = true;
  expect(await isOff()).toBe(false);
  NqCommon.isQuickSkip = false;
  expect(await isOff()).toBe(true);
  tool.stop();
  expect([node.relayX, tool.saveData]).toEqual([expect.closeTo(0.5, 9), null]);
});

it('fast-forward ends a shake at once', () => {
  tool.shakeObj(shakeOf(), ended);
  // No time passes before the check, so the end can't wait for the next move.
  NqCommon.isQuickSkip = true;
  expect([ended.mock.calls.length, tool.itemArr]).toEqual([1, []]);
});

it('a shake that follows from the end of another one of its node keeps running', async () => {
  // The first shake must leave the list before its callback runs, or its removal could take the
  // new one of the same id along.
  tool.shakeObj(shakeOf(), () => tool.shakeObj(shakeOf({ time: -1 }), ended, true));
  await stage.wait(2500);
  expect([tool.itemArr.length, tool.saveData]).toEqual([1, ['n']]);
});
