/*
 * Puts an OtherRole on a test stage, lets stage time pass and reads where its picture has got to.
 * Most cases start from a figure that has already entered as speaker, while those about entering
 * build the figure themselves so they can look in between. The open stage sits in one shared
 * variable that must be filled before a role is added to it, and it is closed after each case.
 * Waits are matched to the durations of moves and walking steps, so changing those times shifts
 * what is read.
 */
import { afterEach, expect, it } from 'vitest';
import {
  ACT_TIME,
  CENTER,
  type FigureSettings,
  figure,
  LEFT,
  openTalk,
  pictureOf,
  RIGHT,
  spoken,
  type TalkStage,
} from '../../../../../tests/kit/views/talkStage';
import { Tween } from '../../../root/Tween';
import { NqCommon } from '../../../sal/NqCommon';
import { type FigureStatus, OtherRole } from './OtherRole';

let scene: TalkStage;
afterEach(() => scene.close());

/** A figure that stands on its side and speaks. */
async function standing(side: number, settings: FigureSettings = {}): Promise<OtherRole> {
  scene = await openTalk(settings);
  const role = new OtherRole('c');
  scene.root.addChild(role);
  let stands = false;
  role.talk(spoken('anna', side)).then(() => {
    stands = true;
  });
  await scene.stage.until(() => stands);
  return role;
}

const place = ({ half }: OtherRole) => [half!.x, half!.alpha, half!.scaleX].map(n => Number(n.toFixed(3)));

it.each([
  ['step by step', true, [0.17, 1, 1.066], [0.27, 1, 1.2]],
  ['at once', false, [0.37, 1, 1.333], [0.37, 1, 1.333]],
])('enters %s', async (_how, animated, listening, ready) => {
  scene = await openTalk();
  const role = new OtherRole('c');
  role.needFadeInAni = animated;
  scene.root.addChild(role);
  role.talk(spoken('anna', LEFT));
  // An entry without animation runs through all its poses in one go, so the status may already be
  // past loadComplete at the first look.
  await scene.stage.until(() => role.status === 'loadComplete' || role.status === 'talk');
  const frame = 1000 / 60;
  await scene.stage.wait(ACT_TIME + frame);
  expect(place(role)).toEqual(listening);
  await scene.stage.wait(ACT_TIME + frame);
  expect(place(role)).toEqual(ready);
  await scene.stage.wait(ACT_TIME + frame);
  expect([role.status, place(role)]).toEqual(['talk', [0.37, 1, 1.333]]);
});

it('is lower and larger on the wide screen', async () => {
  // Must be set before the role is built, because its picture scale is chosen once at
  // construction.
  NqCommon.isSpecialShowShowUI = true;
  const role = await standing(RIGHT);
  expect([role.half!.y, role.half!.scaleX]).toEqual([0.6, 1.7]);
});

it.each([
  ['its usual picture where the one of its mood is missing', 'http://a/anna_7_9', 810],
  ['no picture where both are missing', 'http://a/nobody_7_9', 0],
  ['no picture where the story has none', null, 0],
])('enters with %s', async (_what, rolePic, width) => {
  // Only the usual picture exists, so anna_7_9 fails and is replaced by it; when the usual one
  // fails too, the figure enters empty, and the line's promise still resolves.
  scene = await openTalk({}, { files: { anna_0_0: figure('#b56') } });
  const role = new OtherRole('c');
  let stands = false;
  role.talk(spoken('anna', LEFT, { rolePic })).then(() => {
    stands = true;
  });
  await scene.stage.until(() => stands);
  expect(role.half!.width).toBe(width);
});

it('takes over from a move that is still under way', async () => {
  const role = await standing(LEFT);
  role.needFadeInAni = true;
  role.moveToListen();
  await scene.stage.wait(ACT_TIME * 2);
  role.moveToTalk();
  await scene.stage.wait(ACT_TIME / 2);
  // The reader hurries on: the figure listens before it has stepped forward.
  NqCommon.isQuickSkip = true;
  role.moveToListen();
  NqCommon.isQuickSkip = false;
  // Outlasts the interrupted step to the ready pose. When that ends, it puts the picture into the
  // last pose taken, now the listening one, and its outdated move count keeps it from going on to
  // talk.
  await scene.stage.wait(ACT_TIME * 4);
  expect([role.status, place(role)]).toEqual(['listen', [0.17, 1, 1.066]]);
});

it('ends with the next line what the story does to its picture', async () => {
  const role = await standing(LEFT);
  const half = role.half!;
  Object.assign(half, { x: 0.9, alpha: 0.2, myScaleX: 3, mirror: 0 });
  half.rotate(40);
  half.fadeTo(0.5, 500);
  Tween.get(half).to({ x: 0.5 }, 500);
  role.refreshPos();
  // Longer than both 500 ms changes, so one that refreshPos had left running would show in the
  // values below.
  await scene.stage.wait(600);
  expect(place(role)).toEqual([0.37, 1, 1.333]);
  expect([half.rotation, half.mirrorType, half.myScaleX]).toEqual([0, 1, 1]);
  const { opacity } = half.container as unknown as { opacity: number };
  expect(opacity).toBe(1);
});

it.each([
  ['within its time', true, ACT_TIME],
  ['at once', false, 0],
])('leaves %s', async (_how, animated, time) => {
  const role = await standing(LEFT);
  const { half } = role;
  role.needFadeOutAni = animated;
  let isGone = false;
  role.fadeOut().then(() => {
    isGone = true;
  });
  // Without animation the promise must call back within the same turn, before any stage time
  // passes.
  expect(isGone).toBe(time === 0);
  await scene.stage.wait(time * 2);
  expect([isGone, half!._isDispose]).toEqual([true, true]);
});

it.each<[number, FigureStatus, number, number[]]>([
  [LEFT, 'talk', 0, [0.6478, 0.9256, 0.6478, 0.37, 0.0922]],
  [LEFT, 'listen', 0, [0.4015, 0.633, 0.8644, 0.633, 0.4015, 0.17]],
  [RIGHT, 'talk', 0, [0.3522, 0.0744, 0.3522, 0.63, 0.9078]],
  [RIGHT, 'listen', 0, [0.5985, 0.367, 0.1356, 0.367, 0.5985, 0.83]],
  [CENTER, 'talk', 0, [0.2222, 0.5, 0.7778]],
  [CENTER, 'talk', 1, [0.2222, 0.5, 0.7778, 0.5]],
  [CENTER, 'listen', 0, [0.2685, 0.5, 0.7315]],
])('walks from side %i as one who would %s, %i rounds to go', async (side, status, roundsLeft, steps) => {
  const role = await standing(side);
  // The walk takes its start and step length from the status, so a listener's counts from 0.17
  // although the picture still stands at 0.37.
  role.status = status;
  let isBack = false;
  const seen: number[] = [];
  const heights: number[] = [];
  role.moveStepRound(0, roundsLeft).then(() => {
    isBack = true;
  });
  for (const _ of steps) {
    // Half a dip takes 300 ms, so the picture is at its lowest here, 0.5 + 0.04; the other 900 ms
    // complete the 1200 ms step.
    await scene.stage.wait(300);
    heights.push(role.half!.y);
    await scene.stage.wait(900);
    seen.push(role.half!.x);
  }
  // Lets the call queued behind the last step run, which resolves the promise.
  await scene.stage.frames(2);
  expect(isBack).toBe(true);
  expect(seen).toEqual(steps.map(x => expect.closeTo(x, 2)));
  expect(role.half!.x).toBeCloseTo(steps.at(-1)!, 3);
  expect(heights).toEqual(steps.map(() => expect.closeTo(0.54, 2)));
});

it('faces the way it walks, and glides where it floats', async () => {
  const role = await standing(LEFT);
  role.moveStepRound(1, 0);
  const faces: number[] = [];
  for (let step = 0; step < 5; step++) {
    // Turns are queued between steps, so the middle of a step shows a settled direction.
    await scene.stage.wait(600);
    faces.push(role.half!.mirrorType);
    expect(role.half!.y).toBe(0.5);
    await scene.stage.wait(600);
  }
  expect(faces).toEqual([1, 1, 0, 0, 0]);
  // After the last step the figure turns back to the way a speaker on its side faces.
  await scene.stage.wait(100);
  expect(role.half!.mirrorType).toBe(1);
});

it('keeps its picture from line to line, and changes it with the mood', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  const { half } = scene.roles.getHalfByRoleId('anna')!;
  // The role stays the same, so only the source of the existing picture changes; another role
  // would get a new one.
  await scene.tell('anna', LEFT, 'Two', { rolePic: pictureOf('ben') });
  expect(scene.roles.getHalfByRoleId('anna')!.half).toBe(half);
  expect(half!.src).toBe(pictureOf('ben'));
});
