/*
 * Runs the shared comic bubble on a simulated stage, from the request through picture loading and
 * the frame's growth to the emoji's entry. Each test puts the bubble on a fresh scene node through
 * `show`, lets stage time or frames pass, and reads the result from the factory's public fields.
 * Because the factory and the fast-forward flag are global, they are reset after each test.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { LCanvas } from '../../../root/LCanvas';
import { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { ShakeTool } from '../Shake/ShakeTool';
import type { BubbleModel } from './EmotionConfig';
import { type BubbleRequest, EmotionFactory } from './EmotionFactory';

let stage: Stage;
let root: LCanvas;
let scene: LSprite;

beforeEach(async () => {
  const frames = [1, 2, 3, 4].map(at => [`frame-${at}.png`, coloredPicture('#fff', 340, 300)]);
  const files = { ...Object.fromEntries(frames), 'joy.png': coloredPicture('#fc3', 200, 200) };
  stage = await openStage({ files });
  root = new LCanvas('player', 1080, 1920);
  scene = new LSprite();
  root.addChild(scene);
});

afterEach(() => {
  // The flag is static and would make the tweens of later tests finish early. Disposing of the
  // factory also drops the shared instance, so the next test builds a new one with no remembered
  // request.
  NqCommon.isQuickSkip = false;
  EmotionFactory.instance.dispose();
  root.dispose();
  stage.close();
});

const joy: BubbleRequest = {
  bubbleSrc: 'http://a/joy.png',
  bubbleExpIndex: 0,
  emoijAnimType: 0,
  status: 0,
  roleId: '7',
};

/**
 * Each call builds a new request object, so a repeated bubble is recognised by comparing fields,
 * not by identity.
 */
const show = (changes: BubbleRequest = {}, model: BubbleModel = 'half', isRestore = false) =>
  EmotionFactory.instance.init(scene, { ...joy, ...changes }, model, isRestore);

/** Whether frame and emoji are on show. */
const seen = () => {
  // Both sprites are null before the first bubble and after a clear, which counts as hidden.
  const { kuangSp, emoijSp } = EmotionFactory.instance;
  return [kuangSp?.visible ?? false, emoijSp?.visible ?? false];
};

it('grows beside the speaker, and then the emoji comes', async () => {
  show();
  // At 200 ms the frame is still within its 300 ms growth. The emoji is made visible by the
  // callback that follows, which has run by 400 ms.
  await stage.wait(200);
  expect(seen()).toEqual([true, false]);
  await stage.wait(200);
  const { instance } = EmotionFactory;
  expect(seen()).toEqual([true, true]);
  // The height is 300 of 1920 design pixels above the middle: 0.5 - 0.15625 = 0.34375.
  expect([instance.x, instance.y]).toEqual([expect.closeTo(0.53667, 4), 0.34375]);
  // The mirrored frame doesn't mirror its emoji.
  expect([instance.kuangSp!.scaleX, instance.emoijSp!.scaleX]).toEqual([-1, -1]);
});

it.each([
  ['the same line again', {}, false, true],
  ['the same with numbers as texts', { status: '0', bubbleExpIndex: '0' }, false, true],
  ['another frame', { bubbleExpIndex: 1 }, false, false],
  ['another speaker', { roleId: '8' }, false, false],
  ['a saved screen', {}, true, false],
])('stays as it is for %s: %s', async (_name, changes, isRestore, stays) => {
  show();
  await stage.wait(500);
  const bubble = EmotionFactory.instance.kuangSp;
  show(changes, 'half', isRestore);
  expect(EmotionFactory.instance.kuangSp === bubble).toBe(stays);
});

it('goes with a line that has none', async () => {
  show();
  await stage.wait(100);
  show({ bubbleSrc: '' });
  await stage.wait(500);
  expect([seen(), EmotionFactory.instance.parent, scene.childList]).toEqual([[false, false], null, []]);
});

// The bust model has no place for status 1, so the animation returns before the frame is made
// visible. With a missing picture the count of two loads never reaches zero, so the animation
// doesn't start.
it.each<[string, BubbleRequest, BubbleModel]>([
  ['a bust in the middle', { status: 1 }, 'bust'],
  ['a picture that is missing', { bubbleSrc: 'http://a/gone.png' }, 'half'],
])('shows nothing for %s', async (_name, changes, model) => {
  show(changes, model);
  await stage.wait(800);
  expect(seen()).toEqual([false, false]);
});

// Types 0 to 3 end at the place's scale, here -1 by 1. Type 9 matches no entry, so the emoji keeps
// the plain scale of 1 it got when the frame had grown.
it.each([
  { type: 0, scaleX: -1, scaleY: 1 },
  { type: 1, scaleX: -1, scaleY: 1 },
  { type: 2, scaleX: -1, scaleY: 1 },
  { type: 3, scaleX: -1, scaleY: 1 },
  { type: 9, scaleX: 1, scaleY: 1 },
])('fast-forward shows entry $type at its end', async ({ type, scaleX, scaleY }) => {
  show({ emoijAnimType: type });
  await stage.frames(2);
  NqCommon.isQuickSkip = true;
  await stage.frames(3);
  const emoji = EmotionFactory.instance.emoijSp!;
  expect([emoji.visible, emoji.alpha, emoji.scaleX, emoji.scaleY]).toEqual([true, 1, scaleX, scaleY]);
});

it('shakes with the text only', () => {
  const shakes = ShakeTool.getInstance();
  const { TEXT, THIS_TEXT, BACKGROUND } = ShowShakeTargetEnum;
  // Reading the getter creates the factory, whose constructor starts listening for shakes.
  void EmotionFactory.instance;
  const joins = (...targetArr: number[]) => {
    shakes.dispatch(ShakeTool.SHAKE_EVENT, [{ sid: 'n', type: 0, targetArr }]);
    const isIn = shakes.itemArr.some(({ targetArr }) => targetArr.length > 0);
    // Stopping empties the targets, so one call's result can't leak into the next.
    shakes.stop();
    return isIn;
  };
  expect([joins(TEXT), joins(THIS_TEXT), joins(BACKGROUND)]).toEqual([true, true, false]);
  EmotionFactory.instance.dispose();
  expect(joins(TEXT)).toBe(false);
});
