/*
 * Plays a CAnimation with three actions on a stage of 100 by 100 pixels and reads from the picture
 * how far each has come. Every action moves a white dot in a row of its own, one pixel a frame, so
 * a dot's x is the frame that shows. The tests compare positions before and after some frames: a
 * difference equal to the frames means playing, 0 means standing still.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { coloredPicture } from '../../tests/kit/coloredPicture';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { PartAnimation } from '../../works/writer/game/Animation';
import { DAnimation } from '../data/DAnimation';
import { OByteReader } from '../data/OByteReader';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { CAnimation } from './CAnimation';

const PATH = 'Graphics/Oafs/Dots.oaf2';
const FRAMES = 20;

let stage: Stage;
let data: DAnimation;

/** Each action moves a dot along a line of its own, a pixel a frame. */
beforeEach(async () => {
  const dot = coloredPicture('#fff', 1, 10);
  stage = await openStage({ width: 100, height: 100, files: { 'dot.png': dot } });
  bareGame(stage, { files: { 'graphics/oafs/dot.png': 'dot.png' } });
  const line = (y: number) => Array.from({ length: FRAMES }, (_, x) => [{ picture: 'dot.png', x, y }]);
  const actions = { walk: line(0), wave: line(20), talk: line(40) };
  const { content } = new PartAnimation('Dots', { width: 100, height: 100, actions });
  data = new DAnimation(new OByteReader(content.slice().buffer as ArrayBuffer));
  // Stored under the lower-case path, while the tests load it by PATH with its capitals.
  rt.tv.oaf2Data.set(PATH.toLowerCase(), data);
});
afterEach(() => stage.close());

async function show(actions: string[], speaker = '', isRestore = false): Promise<CAnimation> {
  const animation = new CAnimation(100, 100);
  animation.loadData(PATH, actions, speaker, isRestore);
  host.SAL_addElement(rt.g, animation.element);
  await stage.frames(2);
  return animation;
}

/** Where the dots of the three actions are; -1 for none. */
function dots(): number[] {
  const pixels = stage.pixels();
  // Reads the first colour byte in the middle of each dot, which is 10 pixels high: rows 5, 25 and
  // 45 for dots that begin at 0, 20 and 40.
  return [5, 25, 45].map(y => Array.from({ length: FRAMES }).findIndex((_, x) => pixels[(y * 100 + x) * 4]));
}

async function steps(frames = 5): Promise<number[]> {
  const before = dots();
  await stage.frames(frames);
  return dots().map((at, action) => at - before[action]);
}

it('plays once, again and again, or with its speaker', async () => {
  rt.tv.system.string.setVar(0, 'Mira');
  // The speaker is given as a text code for the string variable set above, so the name has to be
  // resolved before 'Mira' matches it.
  const animation = await show(['0,0', '1,1', '2,2'], '\\t[1]');
  expect(await steps()).toEqual([5, 5, 0]);
  animation.setAnimationType('Mira', 1);
  animation.runFollowNameAnimation('Mira');
  animation.runFollowNameAnimation('Somebody');
  expect(await steps()).toEqual([5, 5, 5]);
  await stage.frames(FRAMES);
  // The first has ended after its 20 frames, the other two repeat. A single frame is measured, so
  // that no dot jumps back to the start in between.
  expect(await steps(1)).toEqual([0, 1, 1]);
  animation.setAnimationType('Mira', 0);
  await stage.frames(FRAMES);
  expect(dots()[2]).toBe(FRAMES - 1);
  // The third is still saved as 2, since setAnimationType changes the host's element and not the
  // list.
  expect(animation.getSaveType().map(({ actType }) => actType)).toEqual([0, 1, 2]);
});

it('keeps what goes on when it gets other actions', async () => {
  const animation = await show(['0,1', '1,0'], 'Mira');
  const before = dots()[1];
  animation.buildAnimation(['1,2', '2,1'], 'Mira');
  await stage.frames(3);
  // Action 0 was dropped; action 1 now follows Mira and waits where it was.
  expect([dots()[0], dots()[1]]).toEqual([-1, before]);
  expect([animation.actionList, animation.typeList]).toEqual([
    [1, 2],
    [2, 1],
  ]);
  // Whoever waited for a speaker goes on without one.
  animation.buildAnimation(['1,1', '2,1'], 'Mira');
  expect(await steps(3)).toEqual([0, 3, 3]);
});

it('waits for its speaker after a load, and shows nothing without actions or data', async () => {
  await show(['2,2'], 'Mira', true);
  expect(await steps()).toEqual([0, 0, 0]);
  // Without actions loadData returns before it sets the path.
  expect((await show([])).path).toBe('');
  rt.tv.oaf2Data.clear();
  expect((await show(['0,1'])).path).toBe('');
});
