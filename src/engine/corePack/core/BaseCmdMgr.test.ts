/*
 * Drives `BaseCmdMgr` with stub views and checks what becomes of each command: run, queued,
 * dropped, or finished without the view. `dispatcherOf` yields a manager that takes commands at
 * once, while the queue tests build their own around its `viewMgr` and call `active()` themselves.
 * Results are read from the command's `finish`, from spies, or from `outcomeOf`, which sorts a
 * code by the calls it provokes. The later tests switch flags on the shared `NqCommon`, so their
 * order within a test matters.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import { commandOf, dispatcherOf, endStory, quietStory } from '../../../../tests/kit/views/dispatcher';
import { NqCommon } from '../../sal/NqCommon';
import { BaseCmdMgr } from './BaseCmdMgr';
import type { BaseEvent } from './cmdEvent/BaseEvent';
import { ShowAside } from './cmdEvent/ShowAside';

// vitest takes a function returned from this hook as a cleanup, so `void` discards whatever
// `quietStory` returns.
beforeEach(() => void quietStory());
afterEach(endStory);

const { SHOW_ASIDE, SET_VAR } = ScriptCode;

const asideOf = (text: string) => commandOf(SHOW_ASIDE, { text });

it('keeps commands and saves in order until the core is ready', async () => {
  const seen: string[] = [];
  const { viewMgr } = dispatcherOf({
    show_aside: aside => {
      seen.push((aside as unknown as { text: string }).text);
      // The callback runs while the queue is being emptied, so `mgr` is already assigned. The
      // length check lets the first aside alone add another, which must line up behind "second"
      // instead of overtaking it.
      if (seen.length === 1) mgr.run(asideOf('called by the first'));
    },
  });
  viewMgr.restore = record => {
    seen.push(`save ${record}`);
    // A view that answers nothing counts as success: the promise below resolves to true.
    return undefined;
  };
  const mgr = new BaseCmdMgr(viewMgr);

  mgr.run(asideOf('first'));
  const restored = mgr.restore('A');
  mgr.run(asideOf('second'));
  expect(seen).toEqual([]);
  mgr.active();
  expect(seen).toEqual(['first', 'save A', 'second', 'called by the first']);
  expect(await restored).toBe(true);
  mgr.run(asideOf('later'));
  expect(seen.at(-1)).toBe('later');
});

it('answers a save with what the view answers, late and failed answers too', async () => {
  const mgr = dispatcherOf();
  mgr.viewMgr.restore = () => Promise.resolve(false);
  expect(await mgr.restore()).toBe(false);
  mgr.viewMgr.restore = () => Promise.reject(new Error('no such node'));
  await expect(mgr.restore()).rejects.toThrow('no such node');
});

it('lets a save fail that the view can not read, and goes on with what has waited behind it', async () => {
  const { viewMgr } = dispatcherOf();
  // Throws at once instead of returning a rejected promise; the caller must still get a rejection,
  // and the queue must not stall on it.
  viewMgr.restore = () => {
    throw new Error('not a save');
  };
  const mgr = new BaseCmdMgr(viewMgr);
  const restored = mgr.restore();
  const comment = commandOf(ScriptCode.COMMENT);
  mgr.run(comment);
  mgr.active();
  await expect(restored).rejects.toThrow('not a save');
  expect([comment.finish, mgr.status]).toEqual([true, true]);
});

it('drops commands once it is stopped or disposed, and takes the pending voice with it', () => {
  const stopped = dispatcherOf();
  stopped.stopRun();
  const disposed = dispatcherOf({ show_text: vi.fn() });
  const voice = { voice_url: 'a.mp3', play_finish: { finish: false } };
  const line = commandOf(ScriptCode.SHOW_TEXT, { text: 'a' }, { voiceEvent: voice, voiceEventFinish: {} });
  disposed.run(line);
  disposed.dispose();

  for (const mgr of [stopped, disposed]) {
    const command = commandOf(ScriptCode.COMMENT);
    mgr.run(command);
    expect(command.finish).toBe(false);
  }
  // Gives a timer that outlived `dispose` the chance to fire; the voice must stay unfinished even
  // then.
  vi.advanceTimersByTime(1000);
  expect(voice.play_finish.finish).toBe(false);
});

type Outcome = 'finished' | 'started' | 'stepped';

/**
 * `finish` is checked first, so a command that was started and also ended counts as finished.
 * Otherwise the number of calls decides: one is "started", two is "stepped". Undefined means that
 * nothing happened and the story would hang.
 */
function outcomeOf(code: number, core = {}): Outcome | undefined {
  const calls: string[] = [];
  const command = commandOf(code, {}, { init: () => calls.push('init'), update: () => calls.push('update') });
  dispatcherOf({}, core).run(command as BaseEvent);
  if (command.finish) return 'finished';
  return calls.length === 2 ? 'stepped' : calls.length === 1 ? 'started' : undefined;
}

const images = [2001, 2002, 2003, 2004, 2005, 2006, 2007];
const values = [120, 121, 6043, 6044, 6045, 6046, 6047, 6048, 6049, 6050];

it('never lets a command hold the story that the mode knows nothing of', () => {
  // Duplicates collapse, so a list with a single outcome proves that all its codes behave alike;
  // one deviating code would add a second entry.
  const outcomes = (codes: number[]) => [...new Set(codes.map(code => outcomeOf(code)))];
  const shown = [-1, 100, 105, 110, 111, 112, 201, 202, 204, 501, 502, 504, 503, 505, 666, 701, 1002, 6020];
  expect(outcomes([...shown, ...images])).toEqual(['finished']);
  expect(outcomes([...values, 130, 131, 132, 702, 704, 1001, 6030])).toEqual(['started']);
  expect(outcomes([705, 706])).toEqual(['stepped']);
});

it('lets the live preview set the values, but not the money', () => {
  NqCommon.isRealPreview = true;
  expect([...new Set([...values, 704].map(code => outcomeOf(code)))]).toEqual(['finished']);
  expect(outcomeOf(ScriptCode.SET_MONEY)).toBe('started');
});

it('waits for no time and no gesture where the screen is only rebuilt', () => {
  NqCommon.isRealView = true;
  expect(outcomeOf(702)).toBe('finished');
  // Must be reset before the second half, or 702 would finish because of this flag and say nothing
  // about `isAtOnce`.
  NqCommon.isRealView = false;
  const core = { isAtOnce: true };
  expect([outcomeOf(702, core), outcomeOf(704, core)]).toEqual(['started', 'finished']);
});

it('ends a command that fails as it starts, names it in the log, and goes on', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const failure = new Error('no such picture');
  const fail = () => {
    throw failure;
  };
  const mgr = dispatcherOf({ show_aside: fail, add_image: fail });
  const aside = new ShowAside({ code: SHOW_ASIDE, argv: { text: 'x' } });
  aside.sid = 'n';
  aside.voiceEventFinish = { finish: false };
  const image = commandOf(ScriptCode.ADD_IMAGE);
  // This callback throws as well, yet the complete callback must still be called exactly once.
  image.addFinishCallBack(fail);
  const shown = vi.fn();
  image.addCompleteCallBack(shown);
  for (const command of [aside, image]) mgr.run(command);
  expect([aside.finish, image.finish, shown.mock.calls.length]).toEqual([true, true, 1]);
  // The aside ran first, so the first log entry is its own, with code, node and error.
  expect(error.mock.calls[0]).toEqual([`Command ${SHOW_ASIDE} of node n has failed: ${failure}`]);
  error.mockRestore();
});

it('gives a command to the view under its name', () => {
  const set_var = vi.fn();
  const mirror_image = vi.fn();
  const mgr = dispatcherOf({ set_var, mirror_image, role_fade_out: () => 'leaves' });
  const change = commandOf(SET_VAR);
  mgr.run(change);
  mgr.run(commandOf(ScriptCode.MIRROR_IMAGE));
  expect(set_var).toHaveBeenCalledWith(change);
  expect(mirror_image).toHaveBeenCalledTimes(1);
  // What the view's method returns is handed back by `run`.
  expect(mgr.run(commandOf(ScriptCode.ROLE_FADE_OUT))).toBe('leaves');
});
