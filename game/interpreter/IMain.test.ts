/*
 * Runs stories frame by frame and checks which events are carried out when, where saves lead back
 * to, and how open blocks are left. Small commands write into `log`, and `go` decides whether a
 * waiting one may finish, so a test steers the interpreter from outside. Stories are plain lists
 * of events by number, answered at once. Before a test, `begin` makes a new interpreter and a new
 * list of stories and jumps to story 1.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { DEvent1, type DStory, type StoryEvent } from '../data/DStory';
import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import { DLogic } from '../saves/FrameInfo';
import type { Command } from './Command';
import { IEventMaker } from './IEventMaker';
import { IMain } from './IMain';
import { BranchInfo, IFInfo, LoopInfo } from './IndentRecords';
import { IStoryList } from './IStoryList';
import { registerCommands } from './registerCommands';
import { savedEvent } from './savedPlace';

/** Commands of these tests: one that is done at once, one that waits a frame and then for `go`, one that calls a story. */
const SAY = 1;
const WAIT = 2;
const CALL = 251;

let stage: Stage;
let log: string[];
let go: boolean;

/**
 * Events made this way lie outside blocks, at indent 0; `at` is for tests in which the depth
 * matters.
 */
const event = (code: number, ...argv: string[]): StoryEvent => new DEvent1(code, 0, argv);
const at = (indent: number, code: number): StoryEvent => new DEvent1(code, indent, []);
const stories: Record<number, StoryEvent[]> = {
  1: [event(SAY, 'a'), event(999), event(SAY, 'b'), event(WAIT), event(CALL, '2'), event(SAY, 'back')],
  2: [event(SAY, 'sub'), event(WAIT)],
  3: [],
};

beforeEach(async () => {
  stage = await openStage();
  bareGame(stage);
  log = [];
  go = false;
  // The order counts: the player's commands are registered first, and the three of these tests
  // then replace whatever has the same codes. Other codes keep their real commands.
  IEventMaker.clear();
  registerCommands();
  const commands: Record<number, (event: StoryEvent) => Command> = {
    // `void` drops the number that push returns, so init answers nothing and the next event can
    // run in the same frame.
    [SAY]: ({ Argv }) => ({ init: () => void log.push(Argv[0]), finish: () => true }),
    // True from init ends the step; `finish` is asked from the next frame on, and an update that
    // still has to wait leaves a dot.
    [WAIT]: () => ({ init: () => true, finish: () => go, update: () => log.push('.') }),
    [CALL]: ({ Argv }) => ({
      init: () => {
        const called = new IMain();
        // The called story joins the list once its events are there. From then on it runs before
        // the one that called it, which stays at this command.
        called.jumpStory(Argv[0], () => rt.tv.storyList.addStory(called));
        return true;
      },
      finish: () => true,
    }),
  };
  for (const [code, make] of Object.entries(commands)) {
    // biome-ignore lint/complexity/useArrowFunction: made with `new`
    IEventMaker.set(Number(code), function (event: StoryEvent) {
      // When a function called with `new` returns an object, that object is the result. The
      // interpreter thus gets the command made here.
      return make(event);
    } as never);
  }
  const data = {
    hasStory: (id: number) => id in stories,
    getStory: (id: number, done: (story: Partial<DStory>) => void) =>
      done({ ID: Number(id), Name: `story ${id}`, events: stories[id] as never }),
  };
  Object.assign(rt.tv.data, data);
  // Ending the last story leads to the main menu; the mock lets a test count that.
  higher.backToMainMenu = vi.fn();
  begin();
});
afterEach(() => {
  IEventMaker.clear();
  stage.close();
});

function begin(id = 1): void {
  rt.tv.inter = new IMain();
  rt.tv.storyList = new IStoryList();
  // The list has to know the main story before the jump, since frames are driven through the list
  // and not through the interpreter itself.
  rt.tv.storyList.addStory(rt.tv.inter);
  rt.tv.inter.jumpStory(id);
}
const frame = () => rt.tv.storyList.update();

it('a frame runs up to the first command that waits; a called story runs in between', () => {
  // Code 999 has no command and is passed over, so "a" and "b" run in one frame, up to the command
  // that waits.
  frame();
  expect(log).toEqual(['a', 'b']);
  frame();
  expect(log.splice(0)).toEqual(['a', 'b', '.']);
  go = true;
  // The waiting command finishes and the call runs in the same frame. Story 2 is on the list now
  // but hasn't told anything yet.
  frame();
  expect(log.splice(0)).toEqual([]);
  expect(rt.tv.storyList.length).toBe(2);
  go = false;
  frame();
  frame();
  expect(log.splice(0)).toEqual(['sub', '.']);
  go = true;
  // One frame ends story 2, goes on behind the call, tells "back" and reaches the end of story 1,
  // hence the single way to the menu.
  frame();
  expect(log).toEqual(['back']);
  expect(higher.backToMainMenu).toHaveBeenCalledOnce();
});

it('a save leads back into the called story, and on behind its call', () => {
  // Two frames lead through the wait to the call; with `go` off again, the third stops at the wait
  // inside story 2. The save is taken there.
  go = true;
  frame();
  frame();
  go = false;
  frame();
  expect(log).toContain('sub');
  const saved = new DLogic();
  rt.allDepth = 0;
  rt.tv.storyList.saveData();
  rt.tv.inter.saveData(saved);
  rt.tv.storyList.loadData();
  expect(rt.tv.inter.subStory).toBeNull();

  // An empty story runs now, so whatever is told from here on comes out of the save.
  begin(3);
  log = [];
  // Through JSON and back, as the records of a stored save are plain objects without their
  // classes.
  rt.tv.inter.loadCloudData(JSON.parse(JSON.stringify(saved)));
  rt.tv.storyList.loadData();
  expect(rt.tv.storyList.length).toBe(2);
  go = true;
  frame();
  frame();
  // "sub" isn't told again: story 2 goes on at its wait, and story 1 behind the call.
  expect(log).toEqual(['back']);
});

it('a save between two events begins with the second', () => {
  rt.tv.inter.PosAdd();
  rt.tv.inter.jumpToIndex(2);
  const saved = new DLogic();
  rt.tv.inter.saveData(saved);
  expect(saved.Pos).toBe(2);
  // No event is at work between two events, so the saved position names the one to come: index 2,
  // which says "b".
  expect(rt.tv.inter.getCurEvent()).toBeNull();
});

it('a save that follows a load leads to the same events, with several calls or menus in a row', () => {
  const MENU = 214;
  // `stories` isn't reset between tests; the next test that uses number 4 sets it anew.
  stories[4] = [event(MENU), event(MENU), event(CALL, '2'), event(CALL, '2'), event(SAY, 'last')];
  // Loads and saves again without a frame between. With equal events side by side, the position
  // mustn't slip on to the neighbour: 1 stays 1, and 2 stays 2 with its called story.
  const again = (story: DLogic) => {
    const saved = new DLogic();
    rt.tv.inter.loadCloudData(story);
    rt.tv.inter.saveData(saved);
    return [saved.Pos, saved.IsHaveSub];
  };
  const sub = Object.assign(new DLogic(), { StoryId: 2, Pos: 1 });
  expect(again(Object.assign(new DLogic(), { StoryId: 4, Pos: 1 }))).toEqual([1, 0]);
  const calling = Object.assign(new DLogic(), { StoryId: 4, Pos: 2, IsHaveSub: 1, SubStory: sub });
  expect(again(calling)).toEqual([2, 1]);
});

it('what has come in place of a call or a screen is told from its beginning', () => {
  const MENU = 214;
  const story = [event(CALL, '2'), event(CALL, '3'), event(SAY, 'last'), event(MENU, '0'), event(SAY, 'out')];
  // The save also remembers the event that stood at its position, so that a changed story can be
  // noticed on loading.
  const saved = (Pos: number, more: Partial<DLogic>) =>
    Object.assign(new DLogic(), { StoryId: 4, Pos, Event: savedEvent(story, Pos), ...more });
  // The story as it is after a change: the first call is gone, and the menu has another argument.
  stories[4] = [...story.slice(1, 3), event(MENU, '1'), ...story.slice(4)];
  const { inter } = rt.tv;
  inter.loadCloudData(saved(0, { IsHaveSub: 1, SubStory: Object.assign(new DLogic(), { StoryId: 2 }) }));
  inter.PosAdd();
  // Call "3" now stands where call "2" was saved. The step forward stays at 0, so the new call is
  // carried out instead of being taken for done.
  expect(inter.pos).toBe(0);
  inter.loadCloudData(saved(3, { Screen: 0 }));
  expect(inter.takeScreen()).toBeNull();
});

it('a called story goes on when the one that has called it is gone, and then leads back to the one below', () => {
  const saved = (StoryId: number, Pos: number, SubStory?: DLogic) =>
    Object.assign(new DLogic(), { StoryId, Pos, ...(SubStory && { SubStory, IsHaveSub: 1 }) });
  go = true;
  // Three stories deep, and number 99 in the middle doesn't exist. Story 2 has to run all the
  // same, and then lead back behind the call at index 4 of story 1.
  rt.tv.inter.loadCloudData(saved(1, 4, saved(99, 0, saved(2, 0))));
  rt.tv.storyList.loadData();
  for (let frames = 0; frames < 3; frames++) frame();
  expect(log).toEqual(['sub', 'back']);
});

it('a save taken at the call itself, before the story has come, calls it again', () => {
  // The position is that of the call, but no called story is recorded, so the call can't count as
  // done.
  const saved = Object.assign(new DLogic(), { StoryId: 1, Pos: 4 });
  rt.tv.inter.loadCloudData(saved);
  frame();
  expect(rt.tv.storyList.length).toBe(2);
});

it('of several stories asked for the last one runs, whichever comes first', () => {
  const answers: (() => void)[] = [];
  const { getStory } = rt.tv.data;
  rt.tv.data.getStory = (id, done) => void answers.push(() => getStory(id, done));
  const done = vi.fn();
  rt.tv.inter.jumpStory(1, done);
  rt.tv.inter.jumpStory(2, done);
  // Story 2 answers first and story 1 last. The late answer is dropped together with its callback,
  // hence one call of `done`.
  for (const answer of answers.reverse()) answer();
  expect([rt.tv.inter.storyId, done.mock.calls.length]).toEqual([2, 1]);
});

it('a loop in which nothing waits leaves the frame', () => {
  const loop = new IMain();
  IEventMaker.set(
    SAY,
    class {
      init() {
        // Jumps back to itself whenever it runs and never waits. If update didn't leave by itself,
        // the test would hang here.
        loop.jumpToIndex(0);
      }
      finish = () => true;
    } as never,
  );
  loop.loadEvent([event(SAY)]);
  loop.update();
  expect(loop.isFinish()).toBe(false);
});

describe('open blocks', () => {
  const blocks = [new IFInfo(9), new BranchInfo([3, 6], 8), new LoopInfo(1, 7), new IFInfo(9)];

  it('go with the one around them, and leave when none of their kind is open', () => {
    const main = new IMain();
    // A copy, because looking for a block takes records off the stack and other tests use the same
    // list.
    main.indentStack = [...blocks];
    // From the top, the inner "if" and the loop are dropped, then the branch is found and taken
    // off as well. The outer "if" remains, until the vain search for a loop drops that too.
    expect(main.auxFetchBranchinfo()).toBe(blocks[1]);
    expect(main.indentStack).toEqual([blocks[0]]);
    expect(main.auxFetchLoopinfo()).toBeNull();
    expect(main.indentStack).toEqual([]);
  });

  it('come back from a save once each', () => {
    rt.tv.inter.indentStack = [...blocks];
    const saved = new DLogic();
    rt.tv.inter.saveData(saved);
    // A kind, its numbers and a bar after each: the branch is kind 2 with 2 options, at 3 and 6,
    // and ends at 8.
    expect(saved.IndentStack).toMatchObject({ 0: '0|9|', 1: '2|2|3|6|8|', 2: '1|1|7|', length: 4 });
    rt.tv.inter.loadCloudData(saved);
    // The first and the last block are equal, and the earlier one is left out.
    expect(rt.tv.inter.indentStack).toEqual([blocks[1], blocks[2], blocks[3]]);
  });

  it('an option that ends leads past the others', () => {
    const main = new IMain();
    main.loadEvent([at(0, 204), at(1, 212), at(2, 103), at(1, 212), at(2, 104), at(0, 205), at(0, 102)]);
    main.indentStack = [new BranchInfo([2, 4], 6)];
    main.pos = 2;
    main.PosAdd();
    // Behind index 2 comes the next option, at 3. It's skipped: the story goes on at 5, past both
    // options, and the branch is closed.
    expect([main.pos, main.indentStack.length]).toEqual([5, 0]);
    main.pos = 0;
    main.jumpToBranchIndex(212, 0, 1);
    expect(main.pos).toBe(3);
    // There is no sixth option, so the position stays where it was.
    main.jumpToBranchIndex(212, 0, 5);
    expect(main.pos).toBe(3);
  });
});
