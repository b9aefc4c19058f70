/*
 * Presses, moves and lifts a finger on a bare stage and reads two things after each wait: whether
 * the ring is seen and whether fast-forward is on. The ring under test is made here and put on the
 * canvas, and it hears of the finger through the notices of `NqCommon`. The times are those of the
 * stage, counted from the press.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import type { Stage } from '../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../tests/kit/views/bareStage';
import { NqCommon } from '../../sal/NqCommon';
import { upper } from '../../upper';
import { CoreMgr } from '../CoreMgr';
import { QuickCircle } from './QuickCircle';

/** Milliseconds from the press to the ring, and from there until it's full. */
const REST = 1000;
/**
 * The arc needs 18 steps of 1000 / 60 ms, about 300 ms, so this is a little more than a full turn.
 */
const FILLING = 320;

let stage: Stage;
let ring: QuickCircle;
/**
 * Stands in for the document: the engine lays its key handlers on it, and the tests call them
 * directly.
 */
const page: { onkeydown?(key: object): void; onkeyup?(key: object): void } = {};

beforeEach(async () => {
  const files = { 'mask.png': coloredPicture('#fff', 20, 20), 'ring.png': coloredPicture('#fff', 100, 40) };
  stage = await openBareStage({ files, windowInfo: { document: page } });
  ring = new QuickCircle();
  CoreMgr.instance.MLCanvas!.addChild(ring);
});

// A system package left behind would keep the next ring from starting, and a ring that isn't
// disposed of would go on listening to the shared observer.
afterEach(() => {
  delete upper.systemPack;
  ring.dispose();
  closeBareStage(stage);
});

const state = () => [ring.visible, NqCommon.isQuickSkip];

describe('a finger that rests on the story', () => {
  it('sees the ring fill, and hurries the story on until it is lifted', async () => {
    await stage.press(500, 900);
    await stage.wait(REST - 100);
    expect(state()).toEqual([false, false]);
    // Now 1100 ms after the press: the ring has begun but isn't full.
    await stage.wait(200);
    expect(state()).toEqual([true, false]);
    await stage.wait(FILLING);
    expect(state()).toEqual([true, true]);
    await stage.release(500, 900);
    expect(state()).toEqual([false, false]);
  });

  it('may change its mind while the ring fills', async () => {
    await stage.press(500, 900);
    await stage.wait(REST + 100);
    await stage.release(500, 900);
    // Long enough for the arc to close if lifting the finger hadn't stopped the timer.
    await stage.wait(FILLING);
    expect(state()).toEqual([false, false]);
  });

  it('takes the ring along', async () => {
    await stage.press(500, 900);
    stage.machine.surfaces[0].point('move', { x: 400, y: 1000 });
    await stage.wait(REST + 100);
    // The ring's place is its upper left corner as a part of the screen; adding the radius of 100
    // gives its centre, which is the finger.
    expect([ring.x * 1080 + 100, ring.y * 1920 + 100]).toEqual([400, 1000]);
  });
});

it('the Z key is a finger in the middle of the screen', async () => {
  page.onkeydown!({ code: 'KeyZ' });
  await stage.wait(REST + FILLING + 100);
  expect(state()).toEqual([true, true]);
  page.onkeyup!({ code: 'KeyZ' });
  expect(state()).toEqual([false, false]);
});

it('a scene of the system package ends it', async () => {
  await stage.press(500, 900);
  await stage.wait(REST + FILLING + 100);
  // The finger is still down: the ring notices the active package in its own update.
  fakeUpper({ systemPack: { isActive: () => true, update() {}, dispose() {} } });
  await stage.frames(2);
  expect(state()).toEqual([false, false]);
});
