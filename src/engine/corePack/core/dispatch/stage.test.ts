/*
 * Runs stage commands through a dispatcher whose view gets the handlers that a case hands in, and
 * reads `finish` to learn whether the story would wait. A handler that is a bare spy never ends
 * its command, so a finished command was ended by the dispatching code itself. Flags of
 * `NqCommon`, the command registry and `upper` are shared state, which is why cases set them up
 * first and some put them back.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { commandOf, dispatcherOf, endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { CoreType } from '../../../config/CoreType';
import { NqCommon } from '../../../sal/NqCommon';
import { NPromise } from '../../../utils/NPromise';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import { commandRegistry } from '../cmdEvent/commandRegistry';

const { CHANGE_BG, CHANGE_FG, SIMPLE_SHOW, EX_SPRITE, SHAKE_VIEW, ROLES_CARD_VIEW } = ScriptCode;

// `void` drops what `quietStory` returns, because vitest would call a function returned from this
// hook as a cleanup.
beforeEach(() => void quietStory());
afterEach(endStory);

describe('a background', () => {
  it('is read anew by the live preview when it is a file of the author', () => {
    NqCommon.isRealPreview = true;
    const file = commandOf(CHANGE_BG, {}, { bgSrc: 'file:///a.png' });
    // The handler has to exist: without `change_bg` the command ends before its address is
    // touched. The suffix is `?=` and the wall time, which reads 1000000 here.
    dispatcherOf({ change_bg: () => {} }).run(file);
    expect(file.bgSrc).toBe('file:///a.png?=1000000');
  });
});

describe('a foreground that fades out', () => {
  /** Nodes by id: whether they only carry side commands, and the status of their background command. */
  type Nodes = Record<string, [isAddition: boolean, status?: number]>;

  // Runs a foreground that belongs to node `n` and answers whether the story still waits for it.
  const waits = (nodes: Nodes, status = 0) => {
    const nodeOf = (sid: string) =>
      nodes[sid] && {
        getIsAddtionEvent: () => nodes[sid][0],
        // No status means that the node has no background command, which is different from one
        // with status 0, a background that goes.
        getEventByCode: () => (nodes[sid][1] === undefined ? null : { status: nodes[sid][1] }),
      };
    const change_fg = vi.fn();
    const foreground = commandOf(CHANGE_FG, {}, { status });
    // The following node is `next` whatever id is asked for; if the table lacks it, the result is
    // undefined, as at the end of a chapter.
    dispatcherOf({ change_fg }, { getCmd: nodeOf, getNextCmd: () => nodeOf('next') }).run(foreground);
    // The view fades the foreground in every case; what differs is whether somebody waits for it.
    expect(change_fg).toHaveBeenCalledTimes(1);
    return !foreground.finish;
  };

  // In the fourth case `n` carries side commands, so `next` is asked instead; it is of the same
  // kind and its background has status 0, so the foreground ends at once. In the last case the
  // status 0 of `n` itself doesn't count, since a node of side commands is judged by its successor
  // and there is none.
  it.each<[string, boolean, Nodes]>([
    ['waits by itself', true, { n: [false] }],
    ['waits beside a new background', true, { n: [false, 1] }],
    ['goes at once with the background of its node', false, { n: [false, 0] }],
    [
      'goes at once with the background of the next node of side commands',
      false,
      { n: [true], next: [true, 0] },
    ],
    ['waits before an ordinary node', true, { n: [true], next: [false, 0] }],
    ['waits at the end of the chapter', true, { n: [true, 0] }],
  ])('%s', (_name, expected, nodes) => expect(waits(nodes)).toBe(expected));

  // The same node lets a foreground of status 0 go at once, so the status of the foreground
  // decides here.
  it('waits when it comes in', () => expect(waits({ n: [false, 0] }, 1)).toBe(true));
});

describe('a performance', () => {
  it('begins when narrations have gone, and a preset ends with the last of its performances', async () => {
    const calls: string[] = [];
    let faded: (() => void) | undefined;
    const ends: (() => void)[] = [];
    const mgr = dispatcherOf({
      fade_message: done => {
        calls.push('fade');
        faded = done;
      },
      ex_sprite: () => {
        calls.push('play');
        return new NPromise(resolve => ends.push(resolve));
      },
    });
    const exSpriteEvents = [commandOf(EX_SPRITE), commandOf(EX_SPRITE)];
    const preset = commandOf(SIMPLE_SHOW, {}, { initData: () => Promise.resolve(), exSpriteEvents });
    mgr.run(preset);
    // `playPreset` starts its performances in a `then` callback, so one turn of the microtask
    // queue must pass before the first fade is asked for.
    await Promise.resolve();
    expect(calls).toEqual(['fade', 'fade']);
    faded!();
    faded!();
    ends[0]();
    expect([calls.length, preset.finish]).toEqual([4, false]);
    ends[1]();
    expect(preset.finish).toBe(true);
  });

  it('does not hold the story when it can not be made or nobody sees it', async () => {
    const mgr = dispatcherOf({ ex_sprite: vi.fn() });
    const run = async (initData: () => Promise<void>) => {
      // Without `exSpriteEvents` the list counts as empty, and a preset with nothing to play has
      // to end by itself, as no performance will end it.
      const preset = commandOf(SIMPLE_SHOW, {}, { initData });
      mgr.run(preset);
      await Promise.resolve();
      return preset.finish;
    };
    expect(await run(() => Promise.reject(new Error('no picture')))).toBe(true);
    expect(await run(() => Promise.resolve())).toBe(true);
    NqCommon.isRealView = true;
    // This promise never settles, so the preset can only have ended before its data was waited
    // for.
    expect(await run(() => new Promise(() => {}))).toBe(true);
  });
});

it('shakes nothing in skip-read, nor in a small view of an earlier moment', () => {
  const shake_view = vi.fn();
  const shake = (core = {}) => {
    const event = commandOf(SHAKE_VIEW);
    dispatcherOf({ shake_view }, core).run(event);
    return event.finish;
  };
  // The spy never ends the first shake, so the story waits for it. The second ends without
  // reaching the view, which is why the count below is still 1.
  expect([shake(), shake({ isStory: false })]).toEqual([false, true]);
  NqCommon.isSkipRead = true;
  expect([shake(), shake_view.mock.calls.length]).toEqual([true, 1]);
});

it('waits for a role card and for the value bar', () => {
  const ends: (() => void)[] = [];
  fakeUpper({ rolesCardView: { initJSON: vi.fn(), showCard: (_card, done) => ends.push(done) } });
  // `isOpenPlay` must be true, otherwise the switch ends at once and there is nothing to wait for.
  // The same holds for a missing role card view.
  const bar = { isOpenPlay: true, fadeIn: vi.fn((_isEvent, done) => ends.push(done)), fadeOut: vi.fn() };
  fakeUpper({ dataProgressMgr: bar });
  const mgr = dispatcherOf();
  const commands = [
    commandOf(ROLES_CARD_VIEW, { show_type: 1 }, { roleInfo: {} }),
    commandOf(ScriptCode.VAR_SUSPENSION_SWITCH, {}, { status: true }),
  ];
  for (const command of commands) mgr.run(command);
  expect(commands.map(({ finish }) => finish)).toEqual([false, false]);
  for (const end of ends) end();
  expect(commands.map(({ finish }) => finish)).toEqual([true, true]);
  mgr.run(commandOf(ScriptCode.VAR_SUSPENSION_SWITCH, {}, { status: false }));
  expect(bar.fadeOut).toHaveBeenCalledTimes(1);
});

it('sets background, foreground and scene button for the live preview', () => {
  const made: [number, unknown][] = [];
  // Takes the place of the registered command classes, so that each command made for the preview
  // leaves its code and arguments in `made`. Its own `status` of true is what reaches
  // `isShowSceneButton`, although the arguments carry undefined.
  class Made {
    status = true;
    constructor({ code, argv }: BaseEvent) {
      made.push([code, argv]);
    }
  }
  const codes = [CHANGE_BG, CHANGE_FG, ScriptCode.SCENE_SUSPENSION_SWITCH];
  // The registry is shared, so the earlier classes are kept and put back. A code that had none is
  // deleted again instead of being set to undefined.
  const before = codes.map(code => commandRegistry.get(code));
  for (const code of codes) commandRegistry.set(code, Made as never);
  const mgr = dispatcherOf({}, { coreType: CoreType.HALFCORE });
  // Without `screen` in the record, background and foreground are made from the ids; with it, only
  // the scene button would be.
  const record = { data: { bgId: 'hill', fgId: 'fog' } };
  mgr.restoreRealData(record);
  codes.forEach((code, at) => {
    if (before[at]) commandRegistry.set(code, before[at]);
    else commandRegistry.delete(code);
  });
  expect(made).toEqual([
    [CHANGE_BG, { res_id: 'hill', status: 1, animation: 0 }],
    [CHANGE_FG, { res_id: 'fog' }],
    [ScriptCode.SCENE_SUSPENSION_SWITCH, { status: undefined }],
  ]);
  expect(NqCommon.isShowSceneButton).toBe(true);
  expect(mgr.viewMgr.restoreRealData).toHaveBeenCalledWith(record);
  NqCommon.isShowSceneButton = false;
});
