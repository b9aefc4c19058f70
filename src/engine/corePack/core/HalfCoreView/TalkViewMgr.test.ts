/*
 * Plays lines, taps, narrations, exits and saves through the dialogue view, and checks which texts
 * and figures are on the stage and whether the command has ended. A line passes through two
 * states: showComplete once its text is there whole, then finish once a tap or the text itself
 * moves the story on. Many tests act while a fade or the typing is still running, since a late
 * callback of an earlier drawing must not touch the current one.
 */
import { afterEach, expect, it } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import {
  CENTER,
  LEFT,
  MAIN,
  openTalk,
  RIGHT,
  say,
  type TalkStage,
} from '../../../../../tests/kit/views/talkStage';
import { NqCommon } from '../../../sal/NqCommon';

let scene: TalkStage;
afterEach(() => scene.close());

/**
 * Exits that fadeOutRole takes besides the three sides.
 */
const EVERYBODY = 3;
const MAIN_BOX = 4;

// The first tap only asks the speaker for the rest of the text, and showComplete follows some
// frames later. The second finds the line complete and ends the command within the click.
it.each([
  ['beside the main character', LEFT],
  ['in the box', MAIN],
])('types a line %s; a tap shows the rest, the next one goes on', async (_where, status) => {
  scene = await openTalk();
  const line = say('anna', status, 'A line that takes its time to be typed');
  scene.talk.talk(line);
  await scene.stage.wait(900);
  expect(scene.stage.sees('A line')).toBe(true);
  expect(scene.stage.sees(line.text!)).toBe(false);
  scene.talk.click();
  await scene.stage.frames(2);
  expect([scene.stage.sees(line.text!), line.showComplete, line.finish]).toEqual([true, true, false]);
  scene.talk.click();
  expect(line.finish).toBe(true);
});

it('has one box on show at a time', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  await scene.tell('me', MAIN, 'Two');
  expect(scene.stage.texts()).toEqual(['me', 'Two']);
  expect(scene.places()).toEqual({ anna: 0.37 });
  await scene.tell('anna', LEFT, 'Three');
  expect(scene.stage.texts()).toEqual(['anna', 'Three']);
});

// Line two waits for the main box to fade, and line three is drawn meanwhile. When the first fade
// ends, its drawing number is out of date, so it must neither draw line two nor mark line three as
// complete.
it('keeps the next line on show when fast-forward begins while the box fades out', async () => {
  scene = await openTalk();
  await scene.tell('me', MAIN, 'One');
  scene.talk.talk(say('anna', LEFT, 'Two'));
  await scene.stage.frames(3);
  NqCommon.isQuickSkip = true;
  const line = await scene.tell('ben', RIGHT, 'Three');
  NqCommon.isQuickSkip = false;
  await scene.stage.wait(500);
  expect([scene.stage.texts(), line.finish]).toEqual([['ben', 'Three'], false]);
});

it.each([LEFT, MAIN])('goes on by itself where the text says so, from position %i', async status => {
  scene = await openTalk();
  const line = await scene.tell('anna', status, 'Wait#>');
  expect(line.finish).toBe(false);
  await scene.stage.wait(400);
  expect(line.finish).toBe(true);
});

// The new line sets its own callback before the old wait runs out, so comparing commands can't
// tell the two apart. What keeps the old wait from ending the new line is that the box ignores it
// while hidden.
it('goes on by itself no more once the reader has gone on', async () => {
  scene = await openTalk({ show_animation: 1 });
  await scene.tell('anna', LEFT, 'Wait#>');
  scene.talk.click();
  // Enters anew: the box keeps the last text until then.
  const next = say('anna', CENTER, 'Next');
  scene.talk.talk(next);
  await scene.stage.wait(400);
  expect(next.finish).toBe(false);
});

it('makes room for the text of an illustration', async () => {
  scene = await openTalk();
  await scene.tell('me', MAIN, 'One');
  let isClear = false;
  const clear = (text: string) =>
    scene.talk.showCGAside({ text }).then(() => {
      isClear = true;
    });
  // A blank text resolves inside the call, so the flag is checked without waiting, and the line
  // stays on show. A real text resolves only after the main box has faded.
  clear(' ');
  expect([isClear, scene.stage.texts()]).toEqual([true, ['me', 'One']]);
  isClear = false;
  clear('Snow');
  expect(isClear).toBe(false);
  await scene.stage.wait(300);
  expect([isClear, scene.stage.texts()]).toEqual([true, []]);
});

it('tells a line again that a narration has replaced, as in a loop', async () => {
  scene = await openTalk();
  for (let round = 0; round < 2; round++) {
    await scene.tell('anna', LEFT, 'One');
    expect([round, scene.stage.sees('One')]).toEqual([round, true]);
    scene.talk.showCGAside({ text: 'Snow' });
    await scene.stage.wait(300);
  }
});

// Cuts in at 15 moments, from frame 0 to 28, to meet the line while it waits, enters or types.
// Replacing it makes its drawing out of date, so it never counts as complete either.
it.each([
  ['beside the main character', LEFT],
  ['in the box', MAIN],
])('never brings a line %s that a narration has replaced on its way', async (_where, status) => {
  scene = await openTalk();
  for (let frames = 0; frames < 30; frames += 2) {
    const line = say('anna', status, `A line of ${frames}`);
    scene.talk.talk(line);
    await scene.stage.frames(frames);
    scene.talk.showCGAside({ text: 'Snow' });
    await scene.stage.wait(200);
    expect([frames, scene.stage.texts()]).toEqual([frames, []]);
    await scene.stage.wait(800);
    expect([frames, scene.stage.texts(), line.showComplete]).toEqual([frames, [], false]);
    scene.talk.clearAll();
    scene.roles.clear();
  }
});

it.each([
  ['in the box', MAIN],
  ['of a figure', RIGHT],
])('lets a role leave while the line %s stays, without the taps that it asks for', async (_where, status) => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  const line = say('me', status, 'First#=, then');
  scene.talk.talk(line);
  // Checked before each tap, because a tap on a complete line would end it.
  while (!line.showComplete) {
    scene.talk.click();
    await scene.stage.frames(3);
  }
  let isOver = false;
  scene.talk.fadeOutRole(LEFT, true).then(() => {
    isOver = true;
  });
  await scene.stage.wait(300);
  expect(isOver).toBe(true);
  expect(scene.stage.texts()).toEqual(['me', 'First, then']);
  expect(scene.roles.getHalfByRoleId('anna')).toBe(undefined);
});

it.each([
  ['slowly', { isChapterAni: true }, false],
  ['at once', { isChapterAni: false }, true],
])('lets a listener leave %s, as the exit says', async (_how, flags, isGone) => {
  scene = await openTalk({ sideFadeOutAnimation: true });
  await scene.tell('ben', RIGHT, 'One');
  await scene.tell('anna', LEFT, 'Two');
  // Taken before the exit: the places list only anna in both cases, so the picture itself must
  // tell whether it's still fading or already gone.
  const { half } = scene.roles.getHalfByRoleId('ben')!;
  scene.talk.setFadeOutData({ ...flags, status: RIGHT });
  scene.talk.fadeOutRole(RIGHT, true);
  await scene.stage.wait(50);
  expect([scene.places(), half!._isDispose]).toEqual([{ anna: 0.37 }, isGone]);
});

it('does not bring an old line back when the box goes', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  await scene.tell('me', MAIN, 'Two');
  let isOver = false;
  // The exit may come as text, which fadeOutRole parses. With the box empty the figures are drawn
  // again, and anna must stand there without her old line.
  scene.talk.fadeOutRole(String(MAIN_BOX), true).then(() => {
    isOver = true;
  });
  await scene.stage.wait(400);
  expect([isOver, scene.stage.texts(), scene.places()]).toEqual([true, [], { anna: 0.37 }]);
});

// Without a redraw only the data is cleared; anna stays on the stage until the next line is drawn.
it('lets everybody go with the next line when nothing is redrawn', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  scene.talk.fadeOutRole(EVERYBODY);
  expect(scene.talk.save()).toMatchObject({ left: null, box: null });
  expect(scene.places()).toEqual({ anna: 0.37 });
  await scene.tell('ben', RIGHT, 'Two');
  expect(scene.places()).toEqual({ ben: 0.63 });
});

it('puts a saved screen back, whose line the next tap ends', async () => {
  scene = await openTalk();
  await scene.tell('anna', LEFT, 'One');
  await scene.tell('me', MAIN, 'Two');
  const saved = scene.talk.save();
  await scene.tell('cleo', CENTER, 'Three');
  const line = say('me', MAIN, 'Two');
  // restore takes the command to end from the core, not from the saved record.
  Object.assign(scene.core, { current_cmd: line });
  scene.talk.clearAll();
  scene.talk.restore(saved);
  await scene.stage.wait(100);
  expect([scene.places(), scene.stage.texts()]).toEqual([{ anna: 0.37 }, ['me', 'Two']]);
  expect(scene.calls).toEqual(['cg', 'aside']);
  scene.talk.click();
  expect(line.finish).toBe(true);
});

// The first command of the node decides: a choice brings its buttons back, anything else the
// chapter list if there is one. An empty list object still counts, null doesn't. The offer comes
// before the illustration and narration are restored.
it.each([
  ['a choice', { core: [{ code: ScriptCode.SHOW_TEXT_DIFF }] }, 'choice'],
  ['a choice of chapters', { core: [{ code: ScriptCode.SHOW_TEXT }], getAfterChapterList: {} }, 'chapters'],
  ['nothing for a line', { core: [{ code: ScriptCode.SHOW_TEXT }], getAfterChapterList: null }, null],
  ['nothing for a node that is gone', null, null],
])('offers %s again', async (_what, node, offered) => {
  scene = await openTalk();
  scene.nodes.n = node;
  scene.talk.restore({ diff: { sid: 'n', isCurrent: true } });
  expect(scene.calls).toEqual([...(offered ? [offered] : []), 'cg', 'aside']);
});
