/*
 * Puts one chapter back to a saved place in the different ways that the core offers, and checks
 * what runs again and what doesn't. Two measures serve nearly all tests: `ran` lists the codes
 * handed to the dispatcher, and `story()` reads variable 1, to which three nodes add 1, 10 and
 * 100, so that its sum tells which of them have run. Both are made ready before each test: the
 * chapter opens at its choice, which adds the 1, and only then does the recording of codes begin.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { add, chapter, choice, command, jumpTo, line, loop, node } from '../../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../../tests/kit/views/PlainReader';
import { PublicWatch } from '../../../root/PublicWatch';
import { DataStore } from '../../data/DataStore';

const CODES = ScriptCode;
const empty = { code: CODES.SHOW_TEXT, cmd_type_ver: 'addtionEvent', argv: {} };

let reader: PlainReader;

// Sids count through nested nodes too: c-1 is the choice and c-2 the line in its branch, c-3
// `talk`, c-4 the empty line, c-5 the jump, c-6 the scene, c-7 the loop with c-8 inside, and c-9
// the last line.
beforeEach(async () => {
  const nodes = [
    choice({ on: [line('in')] }, add(1, 1)),
    line('talk', add(1, 10), command(CODES.ROLE_FADE_OUT)),
    node(empty, add(1, 100), command(CODES.ROLE_FADE_OUT)),
    node(null, jumpTo([])),
    node(command(CODES.SHOW_SCENE, { sceneCode: 1 })),
    loop(2, [line('round')]),
    line('last'),
  ];
  reader = await openChapter(chapter('c', nodes));
  reader.take();
  // Emptied in place, since the wrapper below and the tests share this one array.
  ran.length = 0;
  const run = reader.core.cmdMgr.run.bind(reader.core.cmdMgr);
  reader.core.cmdMgr.run = (event, isRead) => {
    ran.push(event.code);
    return run(event, isRead);
  };
});

// The store is a single instance: without disposing of it, the sums of one test would be carried
// into the next.
afterEach(() => {
  DataStore.instance.dispose();
  reader.close();
  fakeUpper({ audioMgr: undefined, coreMgrFun: undefined, systemPack: undefined });
  vi.restoreAllMocks();
});

/** The codes of all commands that were handed to the dispatcher. */
const ran: number[] = [];
const story = () => DataStore.instance.getValue(DataStore.VAR, 1);

describe('a saved place', () => {
  it('is its main command, behind what the rebuilt screen shows already', async () => {
    reader.core.refreshCurCmd('c-3');
    expect([reader.core.currentSid, reader.core.current_cmd!.code, ran]).toEqual(['c-3', 100, []]);
    reader.core.stopUpdateSq();
    // Finishing the line by hand lets the story move on to what stands behind it. The exit then
    // runs first, and the sum is still 1: the 10 of this node belongs to what was over before the
    // save.
    reader.core.current_cmd!.finish = true;
    reader.core.startUpdateSq();
    reader.core.stopRun();
    await reader.frames();
    expect([ran[0], story()]).toEqual([CODES.ROLE_FADE_OUT, 1]);
  });

  it('is passed over when nothing of it is left to run', async () => {
    const show = reader.core.getCmd('c-5')!;
    // This node has no main command, so without its `after` list nothing remains that could finish
    // it later.
    show.after = null;
    reader.core.refreshCurCmd('c-5');
    expect(show.finish).toBe(true);
  });

  // Unlike at c-3, nobody has to finish the line here: the exit follows by itself, and the 100
  // isn't added.
  it('runs what follows an empty line', async () => {
    reader.core.refreshCurCmd('c-4');
    reader.core.stopRun();
    await reader.frames();
    expect([ran[0], story()]).toEqual([CODES.ROLE_FADE_OUT, 1]);
  });

  it.each([
    ['an empty line', 'c-4', {}],
    ['a line that had been read', 'c-3', { isLineRead: true }],
  ])('ends %s at once, without a save', async (_case, curSid, more) => {
    const save = vi.fn();
    PublicWatch.instance.observe.watch('autoSave', save);
    await reader.core.restore({ curSid, ...more } as never);
    PublicWatch.instance.observe.removeWatch('autoSave', save);
    expect([reader.core.current_cmd!.finish, save.mock.calls]).toEqual([true, []]);
  });

  // Skipping the first part holds for the restored visit only. The sum must reach 11, and may be
  // higher if the frames carry the story on to c-4.
  it('runs whole when the story comes back to it', async () => {
    reader.core.refreshCurCmd('c-3');
    reader.core.runCmdSq('c-3');
    await reader.frames();
    expect(story()).toBeGreaterThanOrEqual(1 + 10);
  });

  it('goes on with its loops, its music and the restoring flag down', async () => {
    // The check sits inside the fake because the flag is up only while the restoring lasts;
    // afterwards it would be too late to see it.
    const play = vi.fn(() => expect(reader.core.isRestoring).toBe(true));
    fakeUpper({ audioMgr: { stop: vi.fn(), play, fadeout: vi.fn() } });
    // One round is still to come. The line of the saved round is there already and isn't told
    // again, so the tap leads to `round` once more and then to `last`.
    const record = { curSid: 'c-8', whileStack: [{ sid: 'c-7', loopTime: 1 }], bgm: { src: 'm', volume: 1 } };
    await reader.core.restore(record);
    expect(reader.core.isRestoring).toBe(false);
    expect(play).toHaveBeenCalledWith(0, 'm', 1, true, true, 0);
    reader.core.view.tap();
    await reader.frames(5);
    expect(reader.take()).toEqual(['round', 'last']);
  });
});

// Volumes come as fractions or as percentages: 50 becomes 0.5, while 1 means full volume and not
// one percent. For 0 the optional chain also allows that nothing was played at all.
it.each([
  [0.5, 0.5],
  [50, 0.5],
  [1, 1],
  [100, 1],
  [0, undefined],
])('reads a saved volume of %s as %s', async (volume, played) => {
  const play = vi.fn();
  fakeUpper({ audioMgr: { stop: vi.fn(), play, fadeout: vi.fn() } });
  await reader.core.restore({ curSid: 'c-8', bgm: { src: 'm', volume } } as never);
  expect(play.mock.calls[0]?.[2]).toBe(played);
});

describe('a save of an older form', () => {
  it('stands on the main command, and no side command before it runs again', async () => {
    const copy = reader.core.restoreSid('c-3')!;
    expect([copy === reader.core.current_sq, copy.current_cmd!.code, ran]).toEqual([true, 100, []]);
    // The commands before the line are passed over, not removed: the chapter's node still has them
    // for another visit.
    expect(reader.core.getCmd('c-3')!.before).not.toBeNull();
  });

  // Each row gives the node, what the save says of its last command, the command that is then
  // current, and the codes that ran. 116 isn't found under its own code but leads to the 118 of
  // the jump.
  it.each<[string, string, object, number | undefined, number[]]>([
    ["a line isn't shown twice", 'c-3', { cmdCode: 100 }, 100, []],
    ['an exit runs again', 'c-3', { cmdCode: 204 }, 204, [204]],
    ['unless the save says no', 'c-3', { cmdCode: 204, noRunLastCmd: 1 }, 204, []],
    ['a jump stands for its list', 'c-5', { cmdCode: 116 }, 118, [118]],
    ['an unknown command starts the node', 'c-3', { cmdCode: 705 }, undefined, []],
  ])('knows the command that ran: %s', (_name, sid, record, current, expected) => {
    reader.core.restoreSid(sid, record);
    expect([reader.core.current_cmd?.code, ran]).toEqual([current, expected]);
  });

  // The text of c-4 is empty, so the node is started again from there. If its value were counted
  // once more, that command would come before 100.
  it('runs a node of mere side commands again, without its values', async () => {
    reader.core.restoreSid('c-4');
    expect(ran[0]).toBe(100);
  });

  it('starts the chapter over when the node is gone', () => {
    const errorRestoreCmd = vi.fn();
    fakeUpper({ coreMgrFun: { errorRestoreCmd } });
    expect(reader.core.restoreSid('gone')).toBeUndefined();
    expect(errorRestoreCmd).toHaveBeenCalledTimes(1);
    // An empty sid isn't a lost node: the story stands on the chapter's first id.
    reader.core.restoreSid('');
    expect(reader.core.currentSid).toBe('c_firstId');
  });
});

it('runs one command of a node again, and says when there is none', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The first pair names the command to run, the second the place where the story stands
  // afterwards: 204 comes from c-3, yet the current node is c-1.
  expect(reader.core.restoreBySidAndEvtCode('c-3', 204, 'c-1', 105)).toBe(true);
  expect([reader.core.currentSid, ran]).toEqual(['c-1', [204]]);
  // Neither a code that the node lacks nor a node that the chapter lacks throws; each gives false
  // and one warning.
  expect(reader.core.restoreBySidAndEvtCode('c-3', 705, 'c-3', 705)).toBe(false);
  expect(reader.core.restoreBySidAndEvtCode('gone', 204, 'c-1', 105)).toBe(false);
  expect(warn).toHaveBeenCalledTimes(2);
  reader.core.setCurrentSq(reader.core.getCmd('c-5'));
  reader.core.currentSid = 'c-5';
  reader.core.runLastSwitchEvt();
  expect([ran.at(-1), reader.core.current_cmd!.code]).toEqual([118, 118]);
});

it('stands at a choice again without running what comes before it', async () => {
  reader.core.view.choose(0);
  const fork = reader.core.restoreDiffSid('c-1');
  expect([fork === reader.core.current_sq, fork.finish, fork.current_cmd!.code]).toEqual([true, false, 105]);
  await reader.frames();
  // The 1 of the choice is counted only once, from the opening of the chapter. Running c-1 as a
  // whole again would make the sum 112.
  expect([reader.take()[0], story()]).toEqual(['in', 1 + 10 + 100]);
});

describe('system scenes', () => {
  const scene = () => reader.core.getCmd('c-6')!.core![0];

  it('open again as they were, and hand their values to the story', () => {
    const restore = vi.fn();
    const setSceneButtonVisible = vi.fn();
    fakeUpper({
      systemPack: {
        isActive: () => true,
        reset: vi.fn(),
        restore,
        dipatchChangeRootData: vi.fn(),
      },
      coreMgrFun: {
        // Calls back at once, so that the scenes are open by the time `restore_scene` returns.
        loadCultivateData: (done: () => void) => done(),
        setSceneButtonVisible,
        getCurrentCore: () => null,
      },
    });
    reader.core.restore_scene(scene(), ['below', 'above']);
    // The order matters, as the states are a stack: the lower scene has to be opened first.
    expect(restore.mock.calls.map(([state]) => state)).toEqual(['below', 'above']);
    const closed = restore.mock.calls[0][1];
    // Values and paths are paired by their index. The last argument says whether the scene is
    // over: with false the value arrives, but the story keeps waiting.
    closed([7], ['root.int-1'], false);
    expect([DataStore.instance.getVal('root.int-1'), scene().finish]).toEqual([7, false]);
    closed([], [], true);
    expect([scene().finish, setSceneButtonVisible.mock.calls.length]).toEqual([true, 2]);
  });

  it.each([
    [undefined, 1],
    [1, 0],
  ])('start over without saved ones, unless they had ended: %s', async (sceneAfter, opened) => {
    const open = vi.spyOn(reader.core.cmdMgr, 'show_scene').mockImplementation(() => {});
    await reader.core.restore({ curSid: 'c-6', sceneAfter } as never);
    expect(open).toHaveBeenCalledTimes(opened);
    // The story goes on behind a scene that is over.
    expect(reader.core.current_cmd?.finish).toBe(opened === 0);
  });
});
