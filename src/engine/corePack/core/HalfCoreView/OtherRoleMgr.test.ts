/*
 * The tests play lines and exits on a talk stage and check what is left to see: places, stacking,
 * shade, box texts, bubbles and shakes. Every test opens its own stage and puts it into the shared
 * `scene` first, because the helpers and the closing hook read it. Awaiting `scene.tell` plays a
 * line before the next step, while calls without `await` leave the test free to look at what
 * happens in between. Time is then moved on through `scene.stage`.
 */
import { afterEach, expect, it } from 'vitest';
import {
  ACT_TIME,
  CENTER,
  type FigureSettings,
  LEFT,
  MAIN,
  openTalk,
  RIGHT,
  say,
  spoken,
  type TalkStage,
} from '../../../../../tests/kit/views/talkStage';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { ShakeTool } from '../Shake/ShakeTool';
import type { OtherRole } from './OtherRole';
import type { SpeakerRecord, TalkLine } from './talkRecords';

let scene: TalkStage;
afterEach(() => scene.close());

/**
 * Finds only figures that are still registered. One that leaves is dropped from `halfs` as its
 * exit starts, so tests about exits take hold of its `half` beforehand.
 */
const figure = (role: string): OtherRole => scene.roles.getHalfByRoleId(role)!;
const isShaded = (role: string) => figure(role).half!.shadowMode;

it('lets the last speaker listen, in the shade where chapter or line want it', async () => {
  scene = await openTalk({ sideBlack: true });
  await scene.tell('anna', LEFT, 'One');
  await scene.tell('ben', RIGHT, 'Two');
  await scene.stage.wait(ACT_TIME);
  expect(scene.places()).toEqual({ anna: 0.17, ben: 0.63 });
  expect([figure('anna').zIndex, figure('ben').zIndex]).toEqual([0, 1]);
  expect([isShaded('anna'), isShaded('ben')]).toEqual([true, false]);
  // The line overrules the chapter: without `isUseBlackDefault`, `_shade` goes by `show_black`
  // alone and lights anna again, although `sideBlack` is still on.
  await scene.tell('ben', RIGHT, 'Three', { isUseBlackDefault: false });
  expect(isShaded('anna')).toBe(false);
  // With the main character speaking, no side figure is exempt from the shade, not even ben, who
  // spoke last.
  await scene.tell('me', MAIN, 'Four');
  expect([isShaded('anna'), isShaded('ben')]).toEqual([true, true]);
});

it('has the centre for one figure alone, at once', async () => {
  // The slow exit is switched on to show that the centre ignores it: `fadeOutLeftRight` passes a
  // time of 0.
  scene = await openTalk({ sideFadeOutAnimation: true });
  await scene.tell('anna', LEFT, 'One');
  await scene.tell('ben', RIGHT, 'Two');
  const { half } = figure('anna');
  scene.talk.talk(say('ben', CENTER, 'Three'));
  await scene.stage.frames();
  expect(half!._isDispose).toBe(true);
  expect(scene.places()).toEqual({ ben: 0.5 });
  await scene.tell('anna', RIGHT, 'Four');
  await scene.stage.wait(ACT_TIME);
  // Ben gives up the centre without a line of his own, from 0.5 to a left listener's 0.17.
  expect(scene.places()).toEqual({ ben: 0.17, anna: 0.63 });
});

// `isChapterAni: false` takes the decision from the chapter. In the last case `show_ani` is absent
// as well, which counts as false, so the exit is immediate despite `sideFadeOutAnimation`.
it.each<[string, FigureSettings, Partial<TalkLine>, boolean]>([
  ['at once', {}, {}, false],
  ['slowly in a chapter that wants it', { sideFadeOutAnimation: true }, {}, true],
  ['slowly by the line', {}, { isChapterAni: false, show_ani: true }, true],
  ['at once by the line', { sideFadeOutAnimation: true }, { isChapterAni: false }, false],
])('makes room for another speaker %s', async (_how, settings, flags, isSlow) => {
  scene = await openTalk(settings);
  await scene.tell('anna', LEFT, 'One');
  const { half } = figure('anna');
  scene.talk.talk(say('ben', LEFT, 'Two', flags));
  // Half of ACT_TIME falls inside a slow exit, which tells it from an immediate one.
  await scene.stage.wait(ACT_TIME / 2);
  expect(half!._isDispose).toBe(!isSlow);
  await scene.stage.wait(ACT_TIME * 3);
  expect(half!._isDispose).toBe(true);
  expect(scene.places()).toEqual({ ben: 0.37 });
});

it('shows silhouettes and emotion bubbles, with or without a text', async () => {
  scene = await openTalk();
  const bubble = { bubbleSrc: 'http://a/frame-1.png', bubbleExpIndex: 0, emoijAnimType: 0 };
  await scene.tell('anna', LEFT, 'One');
  expect(scene.roles.halfMsg.visible).toBe(true);
  for (const text of [' ', '#hSecret']) {
    await scene.tell('anna', LEFT, text, bubble);
    expect(scene.roles.halfMsg.visible).toBe(false);
    expect(EmotionFactory.instance.parent).toBe(scene.roles);
  }
  await scene.tell('ben', RIGHT, 'Two', { isBlack: 1 });
  scene.stage.picture('roles/silhouette.png');
  expect(EmotionFactory.instance.parent).toBe(null);
});

it.each([
  ['Secret', ['ben', 'Secret']],
  ['#hSecret', []],
])('shows of the last line what was to be seen when somebody else leaves: %s', async (text, texts) => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  await scene.tell('ben', RIGHT, text);
  // Ben's line hasn't changed, so `_render` doesn't speak it anew: `showAgain` brings its box
  // back, or `hideMsgBox` keeps a hidden one away.
  await scene.talk.fadeOutRole(LEFT, true);
  await scene.stage.frames(2);
  expect([Object.keys(scene.places()), scene.stage.texts()]).toEqual([['ben'], texts]);
});

it.each([
  ['a role', 'ben', RIGHT],
  ['the main character', 'me', MAIN],
])('lets figures go although a narration follows at once, behind a line of %s', async (_who, role, side) => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  await scene.tell(role, side, 'Two');
  // Side 3 means all sides. The exit isn't awaited, so the narration arrives while figures are
  // still leaving.
  scene.talk.fadeOutRole(3, true);
  scene.talk.showCGAside({ text: 'Night.' });
  await scene.stage.wait(2000);
  expect([scene.places(), scene.stage.texts()]).toEqual([{}, []]);
});

it('takes along in a shake whoever comes to stand on its side', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  const tool = ShakeTool.getInstance();
  const request = { sid: 's', type: 0, targetArr: [ShowShakeTargetEnum.LEFT_ROLE] };
  // This makes the manager remember shake `s` for the left side, so later arrivals there can join
  // it.
  tool.dispatch(ShakeTool.SHAKE_EVENT, [request]);
  tool.shakeObj({ sid: 's', time: 1, rate: 1, maxDis: 5, isWait: 0 }, () => {}, true);
  const shaken = () => tool.itemArr[0].targetArr.map(({ node }) => (node as OtherRole).roleId);
  expect(shaken()).toEqual(['anna']);
  await scene.tell('ben', RIGHT, 'Two');
  await scene.tell('cleo', LEFT, 'Three');
  expect(shaken()).toEqual(['cleo']);
  // Moving right takes cleo out of the shake, since `_changeShake` compares the shakes of her old
  // and new side.
  await scene.tell('cleo', RIGHT, 'Four');
  await scene.tell('ben', LEFT, 'Five');
  expect(shaken()).toEqual(['ben']);
});

it('lets a role pace alone and come back to where it was', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  await scene.tell('ben', RIGHT, 'Two');
  await scene.tell('me', MAIN, 'Three');
  let isBack = false;
  scene.roles.move_simple_show(RIGHT, 1, 2, 0).then(() => {
    isBack = true;
  });
  const { half } = figure('ben');
  await scene.stage.wait(1300);
  expect([...scene.roles.halfs.keys()]).toEqual(['ben']);
  expect(scene.stage.texts()).toEqual([]);
  // The far size is 0.8 of the speaker's: 0.8 × 1.333 = 1.0664.
  expect(half!.scaleX).toBeCloseTo(1.0664, 4);
  // Two rounds of six steps at a listener's pace, and one back.
  await scene.stage.wait(11.5 * 1200);
  // So far 1300 + 13800 = 15100 ms have passed, less than 13 steps of 1200 ms, which take 15600.
  // The next wait reaches 16100.
  expect(isBack).toBe(false);
  await scene.stage.wait(1000);
  expect(isBack).toBe(true);
  expect([figure('ben').status, half!.x, half!.scaleX]).toEqual(['talk', 0.63, 1.333]);
  await scene.tell('anna', LEFT, 'Four');
  expect(scene.places()).toEqual({ ben: 0.83, anna: 0.37 });
});

it('has nothing to wait for where nobody stands to pace', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  let isBack = false;
  scene.roles.move_simple_show(RIGHT, 0, 1, 0).then(() => {
    isBack = true;
  });
  // No `await` stands between the call and this check: with no walker the result is there at once,
  // and NPromise runs the callback synchronously, unlike a native promise.
  expect([isBack, figure('anna').simleShow]).toEqual([true, false]);
  expect(scene.talk.save().left).toBe(null);
});

it.each<[string, Partial<SpeakerRecord>, string[]]>([
  ['with its line', { text: 'Hello' }, ['ben', 'Hello']],
  ['with a hidden line', { text: '#hHello' }, []],
  ['after its line', { text: 'Hello', hideMsg: true }, []],
])('puts a saved screen back %s', async (_when, speaker, texts) => {
  scene = await openTalk({ show_animation: 1 });
  // Cleo must be gone afterwards, as `restore` clears the stage before it places the saved
  // figures.
  await scene.tell('cleo', CENTER, 'Before');
  let isBack = false;
  const left = spoken('anna', LEFT, { talkStatus: 'listen' });
  const right = spoken('ben', RIGHT, { name: 'ben', ...speaker });
  scene.roles.restore({ left, right }).then(() => {
    isBack = true;
  });
  // Nobody walks in.
  expect(scene.places()).toEqual({ anna: 0.17, ben: 0.63 });
  await scene.stage.until(() => isBack);
  expect(scene.places()).toEqual({ anna: 0.17, ben: 0.63 });
  // With `hideMsg` set, `restore` finds no speaker and never reaches `changeZOrder`, yet the
  // stacking has to be the same.
  expect([figure('anna').zIndex, figure('ben').zIndex]).toEqual([0, 1]);
  expect(scene.stage.texts()).toEqual(texts);
});
