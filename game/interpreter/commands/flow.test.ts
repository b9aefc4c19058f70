import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { bareGame } from '../../../tests/kit/game/bareGame';
import { eventsOf, play } from '../../../tests/kit/game/gameStory';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import {
  anyOf,
  chooseButton,
  comment,
  cutTo,
  goTo,
  leaveFor,
  leaveLoop,
  leftOut,
  pause,
  repeatForever,
  repeatWhile,
  toTitle,
  visit,
  when,
} from '../../../works/writer/game/flow';
import { ButtonStyle } from '../../../works/writer/game/records';
import { Story } from '../../../works/writer/game/Story';
import type { GamePart } from '../../../works/writer/game/script';
import { NumberValue, touched } from '../../../works/writer/game/values';
import type { DStory } from '../../data/DStory';
import { rt } from '../../runtime/globals';
import { higher } from '../../runtime/higher';
import { scenes } from '../../runtime/scenes';
import { IFInfo } from '../IndentRecords';
import { IStoryList } from '../IStoryList';

const count = new NumberValue(0);
const way = new NumberValue(1);
/** Adds a digit to the way that the story takes. */
const step = (digit: number): GamePart => [way.times(10), way.add(digit)];
const taken = () => rt.tv.system.vars.getVar(1);

let stage: Stage;
let choice: { index: number; isFinish: () => boolean; setupChoice: ReturnType<typeof vi.fn> };
let boxes: { isRoll: boolean; msgBoxFadeOut: ReturnType<typeof vi.fn> }[];
const stories: Record<string, GamePart> = {};
const other = new Story(7, 'Other');

beforeEach(async () => {
  stage = await openStage();
  choice = { index: -1, isFinish: () => choice.index >= 0, setupChoice: vi.fn() };
  boxes = Array.from({ length: 3 }, () => ({ isRoll: false, msgBoxFadeOut: vi.fn() }));
  const canvas = { ButtonChoice: choice, message: boxes, msgIndex: 0, GamePictrue: [], fadeOut: vi.fn() };
  bareGame(stage, { rt: { serverTime: -1, tv: { canvas } as never, serverAjax: { submitWebLog: vi.fn() } } });
  Object.assign(rt.tv.system, { rwFile: { autoSave: vi.fn() } });
  rt.oaudio = { fadeAll: vi.fn() } as never;
  rt.tv.scene = { kind: 'SGame', update() {}, dispose: vi.fn() };
  stories[other.id] = [step(7), pause(1)];
  rt.tv.data.hasStory = id => id in stories;
  rt.tv.data.getStory = (id, done) => {
    const events = eventsOf(stories[id]) as never;
    done({ ID: Number(id), Name: `story ${id}`, events } as DStory);
  };
  higher.backToMainMenu = vi.fn(() => {
    rt.tv.storyList = new IStoryList();
  });
});
afterEach(() => stage.close());

const frames = (number = 1) => {
  for (let i = 0; i < number; i++) rt.tv.storyList.update();
};

it.each<[string, GamePart, number]>([
  ['a condition that holds', when(count.is(0), step(1), step(2)), 1],
  ['one that does not', when(count.isNot(0), step(1), step(2)), 2],
  ['one without an else', [when(count.above(0), step(1)), step(3)], 3],
  ['one in another', when(count.is(0), [when(count.is(1), step(1), step(2)), step(3)], step(4)), 23],
  ['all of several', when([count.is(0), way.is(5)], step(1), step(2)), 2],
  ['any of several', when(anyOf(count.is(1), way.is(0)), step(1), step(2)), 1],
  ['a loop', [repeatWhile(count.below(3), count.add(1), step(1)), step(2)], 1112],
  ['two loops left at once', [repeatForever(repeatForever(step(1), leaveLoop(2)), step(2)), step(3)], 13],
  ['what is left out', [leftOut(step(1)), step(2)], 2],
  ['a story that the work lacks', [goTo(new Story(9, 'Lost')), visit(new Story(9, 'Lost')), step(4)], 4],
])('%s leads the story', (_, told, expected) => {
  const main = play(told, pause(1));
  frames(2);
  expect(taken()).toBe(expected);
  expect(main.indentStack.filter(block => block instanceof IFInfo)).toEqual([]);
});

it('a loop turns without reading the long story around it again', () => {
  const around = Array.from({ length: 30_000 }, () => comment('Nobody reads this.'));
  const main = play();
  let reads = 0;
  const story = new Proxy(eventsOf(around, repeatWhile(count.below(50), count.add(1)), pause(1), around), {
    get(events, name) {
      if (/^\d+$/.test(String(name))) reads++;
      return Reflect.get(events, name);
    },
  });
  main.loadEvent(story);
  main.jumpToIndex(around.length);
  while (rt.tv.system.vars.getVar(count.index) < 50) frames();
  expect(reads).toBeLessThan(2000);
});

it.each([
  ['pressed', true],
  ['passed', false],
] as const)('a region that is %s is met, and uses up the touch', (how, isPressed) => {
  Object.assign(rt, { onTouchX: 20, onTouchY: 20, onTouchImageClick: isPressed, onTouchDown: true });
  play(when(touched({ x: 10, y: 10, width: 10, height: 10 }, how), step(1), step(2)), pause(1));
  frames();
  expect([taken(), rt.onTouchDown]).toEqual([1, false]);
});

it('a wait takes its frames, hides the lines when it is long, and ends with the reader hurrying on', () => {
  play(pause(0.75), step(1), pause(0.05), step(2), pause(5), step(3));
  frames();
  expect(boxes[0].msgBoxFadeOut).toHaveBeenCalledOnce();
  frames(44);
  expect(taken()).toBe(0);
  frames();
  expect(taken()).toBe(1);
  frames(3);
  expect(taken()).toBe(12);
  rt.onTouchLong = true;
  frames(2);
  expect(taken()).toBe(123);
});

describe('a choice of buttons', () => {
  const button = { style: new ButtonStyle(3, 'b', 'a.png', 'a.png'), x: 10, y: 20 };
  const told = () => play(chooseButton([button, step(1)], [button, step(2)]), step(3), pause(1));

  it('goes on in the option that is picked, reported once, and then behind them all', () => {
    const main = told();
    frames();
    expect(choice.setupChoice.mock.lastCall?.[0][1]).toMatchObject({ index: 3, x: 10, y: 20 });
    expect([main.indentStack.length, taken()]).toEqual([1, 0]);
    choice.index = 0;
    main.event?.finish();
    frames(2);
    expect([taken(), main.indentStack]).toEqual([13, []]);
    expect(rt.serverAjax.submitWebLog).toHaveBeenCalledExactlyOnceWith(
      expect.objectContaining({ op: 51, cindex: 0, ecode: 204, ctext: '图片选项0' }),
    );
  });

  it('without the option that was picked is done', () => {
    told();
    frames();
    choice.index = 5;
    frames(3);
    expect(taken()).toBe(3);
  });
});

describe('another story', () => {
  it('takes the place of this one when its pictures have faded', () => {
    play(step(1), goTo(other, { fade: 0.05 }), step(2));
    frames(4);
    expect(rt.tv.canvas.fadeOut).toHaveBeenCalledWith(3);
    expect(taken()).toBe(1);
    frames(2);
    expect([taken(), rt.tv.inter.storyName]).toEqual([17, 'story 7']);
    expect(rt.serverAjax.submitWebLog).toHaveBeenCalledWith(expect.objectContaining({ op: 4, storyid: 7 }));
  });

  it('may come at once', () => {
    play(step(1), cutTo(other), step(2));
    frames(2);
    expect(taken()).toBe(17);
  });

  it('that was called leads back', () => {
    play(step(1), visit(other), step(2), pause(1));
    frames(2);
    expect([taken(), rt.tv.storyList.length]).toEqual([17, 2]);
    frames(61);
    expect([taken(), rt.tv.storyList.length]).toEqual([172, 1]);
  });

  it('that comes when the reader has gone elsewhere does not run', () => {
    const { getStory } = rt.tv.data;
    const late: (() => void)[] = [];
    rt.tv.data.getStory = (id, done) => void late.push(() => getStory(id, done));
    play(visit(other));
    frames();
    play(step(4), pause(1));
    for (const answer of late) answer();
    frames();
    expect([taken(), rt.tv.storyList.length]).toEqual([4, 1]);
  });

  it('called from a custom screen clears the stage and closes the screen', () => {
    // biome-ignore lint/complexity/useArrowFunction: made with `new`
    scenes.SGame = function () {
      return { kind: 'SGame' };
    } as never;
    const cleared = ['stopShack', 'stopFlash', 'startWeather', 'SCUIJumpfadeOut'] as const;
    for (const name of cleared) rt.tv.canvas[name] = vi.fn() as never;
    const screen = { kind: 'SCUI', update() {}, dispose: vi.fn() };
    rt.tv.scene = screen;
    play(leaveFor(other)).isCui = true;
    frames(2);
    expect(screen.dispose).toHaveBeenCalledOnce();
    expect([rt.tv.scene.kind, taken()]).toEqual(['SGame', 7]);
    for (const name of cleared) expect(rt.tv.canvas[name]).toHaveBeenCalledOnce();
  });
});

it('the way back to the title ends the story, once all has faded', () => {
  const { scene } = rt.tv;
  const main = play(toTitle(0.05), step(1));
  frames(3);
  expect(higher.backToMainMenu).not.toHaveBeenCalled();
  frames(1);
  expect(scene.dispose).toHaveBeenCalledOnce();
  expect(higher.backToMainMenu).toHaveBeenCalledOnce();
  expect([main.isEnd, taken()]).toEqual([true, 0]);
});
