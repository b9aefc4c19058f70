/*
 * Plays tap effects on a real stage with the shared style configuration, and follows each one from
 * creation to its return to the factory. The tests check timing, frame order, reuse and styles
 * without a sheet.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { coloredPicture } from '../../../../../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../../../../../tests/kit/Stage';
import { LCanvas } from '../../../../root/LCanvas';
import { cms47 } from '../../../file/cms47';
import { GeneralConfig } from '../../../file/GeneralConfig';
import { ClickEffectFactory } from './ClickEffectFactory';

/** A style of 25 frames, and one of 13. */
const FLAMES = 4;
const LIGHTNING = 5;

let stage: Stage;
let root: LCanvas;
let effects: ClickEffectFactory;

beforeEach(async () => {
  // Five frames of 400 and four gaps of 1 make 2004, so the picture covers five rows of five.
  stage = await openStage({ answer: () => coloredPicture('#f80', 2004, 2004) });
  root = new LCanvas('player', 1080, 1920);
  GeneralConfig.instance.initData(cms47);
  effects = new ClickEffectFactory();
});

afterEach(() => {
  effects.destory();
  root.dispose();
  stage.close();
});

function tap(type: number) {
  // The effect gets its parent before it plays, since finishing takes it off that parent.
  const effect = effects.createEffect(type);
  root.addChild(effect);
  effect.play();
  effects.addEffect(effect);
  return effect;
}

it.each([
  { type: FLAMES, lasts: 400 },
  { type: LIGHTNING, lasts: 200 },
])('plays style $type once, in $lasts ms, and shows one frame at a time', async ({ type, lasts }) => {
  effects.init(type);
  const effect = tap(type);
  const shown = new Set<number>();
  for (let time = 0; time < lasts - 20; time += 1000 / 60) {
    await stage.frames();
    shown.add(effect.curIndex);
    expect([effect.width, effect.height]).toEqual([400, 400]);
  }
  // The loop stops 20 ms early, so the effect must still be active here; 60 ms more take it past
  // its end.
  expect(effects.activePool).toEqual([effect]);
  await stage.wait(60);
  expect([effects.activePool, effect.parent]).toEqual([[], null]);
  // A set keeps the order of insertion, so this fails if a frame is skipped or comes too early.
  expect([...shown].every((frame, at) => frame === at)).toBe(true);
});

it('takes the latest effect that has ended for the next tap', async () => {
  effects.init(LIGHTNING);
  const first = tap(LIGHTNING);
  await stage.wait(100);
  const second = tap(LIGHTNING);
  await stage.wait(400);
  // The second effect ended last and lies on top of the pool, so it is taken first.
  expect([tap(LIGHTNING), tap(LIGHTNING)]).toEqual([second, first]);
  effects.endAllEffect();
  expect([effects.activePool, root.childList]).toEqual([[], []]);
});

it('knows the frames of a sheet by row and column', () => {
  const effect = effects.createEffect(FLAMES);
  expect([0, 4, 5, 7].map(at => effect.getRectByIndex(at))).toEqual([
    [0, 0, 400, 400],
    [1604, 0, 400, 400],
    [0, 401, 400, 400],
    [802, 401, 400, 400],
  ]);
});

it.each([0, 99])('has no effect for style %i', type => {
  effects.init(type);
  // Without a sheet the effect gets no data, and its frame handler returns at once.
  expect(effects.isInit).toBe(false);
  expect(() => effects.createEffect(type)).not.toThrow();
});
