/*
 * Runs small scripts through interpreters and compares what they say, which `heard` collects in
 * order. `onInitData` starts a script and runs it as far as it gets at once, `onUpdate` stands for
 * one frame, and `answer` ends an open wait. The first tests need one interpreter; the later ones
 * let several call each other, and there the order of their `onUpdate` calls is part of what is
 * tested.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { packageRoot } from '../../../tests/kit/scenes/packageRoot';
import {
  add,
  again,
  answer,
  ask,
  back,
  call,
  fail,
  forgetScripts,
  heard,
  interpreter,
  leave,
  list,
  loop,
  M,
  N,
  type PlainOwner,
  say,
  scriptOwner,
  wait,
  when,
  whenLate,
} from '../../../tests/kit/scenes/scriptOwner';
import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import { SceneData } from '../SceneData';
import type { BaseEventManagerT } from './BaseEventManagerT';

let owner: PlainOwner;

/** What a script says within one frame. */
function run(scripts: ScriptRecord[]): string {
  // No `onUpdate` follows, so a script that needs a second frame would be cut short here.
  interpreter(owner).onInitData(scripts, 0, 'init');
  return heard.join(' ');
}

beforeEach(() => {
  forgetScripts();
  // Set anew before each test, as some push functions of their own. In function 1 the first pass
  // brings M to 4, which is below 8, so `again` starts the next; that brings M to 8, and `back`
  // returns. Called with 21, it gives out 8 and 21.
  SceneData.sceneData = {
    function_lib: [
      {
        func_index: 1,
        alias: 'double',
        params: { in_key: [N], out_key: [M, N] },
        scripts: [
          say('f(#i{this.int-0})'),
          loop('this.int-2', 2, add('this.int-2'), add(M, 4), when(M, 8, [again()]), back()),
        ],
      },
      { func_index: 2, scripts: [when(N, 1, [leave()]), say('never')] },
    ],
  } as never;
  // List 5 returns before its last word, since N is still 0 and so below 9.
  owner = scriptOwner([
    { id: 5, eventsName: 'hello', hello: [say('hello'), when(N, 9, [back()]), say('never')] },
    { id: 6, eventsName: 'slow', slow: [say('slow'), wait(), say('done')] },
  ]);
});

afterEach(() => void vi.restoreAllMocks());

// `loop` and `when` hold while the variable is below the number, and variables begin at 0. For
// `continue`, N becomes 1 and 2, both below 3, so the rest is passed over; at 3 it's said, and the
// loop ends: "3 end".
it.each<[string, ScriptRecord[], string]>([
  ['a loop tests before each pass', [loop(N, 3, say('#i{this.int-0}'), add(N)), say('end')], '0 1 2 end'],
  ['a loop may never begin', [loop(N, 0, say('never')), say('end')], 'end'],
  [
    'a branch',
    [when(N, 1, [say('a')], [say('b')]), when(N, 0, [say('a')], [say('b')]), say('end')],
    'a b end',
  ],
  [
    'branches without events',
    [when(N, 1, [], [say('never')]), when(N, 0, [say('never')]), say('end')],
    'end',
  ],
  [
    'break leaves the innermost loop',
    [loop(N, 3, add(N), loop(N, 9, when(N, 9, [leave(), say('never')])), say('#i{this.int-0}')), say('end')],
    '1 2 3 end',
  ],
  ['break in a last loop', [when(N, 1, [loop(N, 9, leave())]), say('end')], 'end'],
  [
    'continue passes the rest over',
    [loop(N, 3, add(N), when(N, 3, [again()]), say('#i{this.int-0}')), say('end')],
    '3 end',
  ],
  ['a list, and the return from it', [list(5), list(5), say('end')], 'hello hello end'],
  ['a missing list', [list(7), say('end')], 'end'],
  [
    'functions have variables of their own',
    [
      add(N, 21),
      call(1, [N], ['this.int-3', 'this.int-4', 'this.int-5']),
      say('#i{this.int-3} #i{this.int-4} #i{this.int-0}'),
    ],
    'f(21) 8 21 21',
  ],
  ['a missing function', [call(9), say('end')], 'end'],
  ['return outside ends the script', [loop(N, 3, say('a'), back(), say('never')), say('never')], 'a'],
  [
    'what is switched off',
    [{ cmd_event: { ...loop(N, 9, say('never')).cmd_event, invalid: 1 } }, say('end')],
    'end',
  ],
  ['an unknown event', [{ cmd_event: { code: 1, argv: {} } }, say('end')], 'end'],
])('%s', (_rule, scripts, expected) => {
  // Some rows name lists, functions or events that don't exist; reports of them stay out of the
  // test's output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(run(scripts)).toBe(expected);
});

it('an event that fails is passed over, with the block that it opened', () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
  const broken: ScriptRecord = { cmd_event: { code: 6080, argv: { key: N, below: 1 } } };
  const nameless: ScriptRecord = { cmd_event: { code: 6030, argv: undefined as never } };
  // The three events fail in both passes, six times in all, yet three reports are expected. N is
  // still said as 1 and 2, so a failure ends neither the pass nor the loop.
  expect(run([loop(N, 2, add(N), fail(), broken, nameless, say('#i{this.int-0}')), say('end')])).toBe(
    '1 2 end',
  );
  // Its author hears of each once.
  expect(errors).toHaveBeenCalledTimes(3);
});

it('goes on behind a wait with the next frame', () => {
  const ended = vi.fn();
  const manager = interpreter(owner);
  manager.onFinishCallBack(ended);
  manager.onInitData([say('a'), wait(), say('b')], 0, 'init');
  manager.onUpdate();
  expect(heard).toEqual(['a']);
  // The answer alone moves nothing: "b" is said only by the `onUpdate` after it.
  answer();
  expect(heard).toEqual(['a']);
  manager.onUpdate();
  expect(heard).toEqual(['a', 'b']);
  expect(ended).toHaveBeenCalledExactlyOnceWith('init');
});

it('a late answer finds nobody once the scene has gone', () => {
  const manager = interpreter(owner);
  manager.onInitData([wait(), say('never')], 0, 'init');
  owner.isDispose = true;
  answer();
  manager.onUpdate();
  // The answer came, but the owner was disposed before it, so the wait stays locked and the next
  // frame says nothing.
  expect(manager.lockStauts).toBe(true);
  expect(heard).toEqual([]);
});

it('a number that a save brings back is nobody else’s', () => {
  const [restored, next] = [interpreter(owner), interpreter(owner)];
  // Takes the number right after the newest one, which a plain count would hand to the next
  // interpreter as well.
  restored.restore({ saveId: next.$saveId + 1, localStatus: false }, 'init');
  expect(interpreter(owner).$saveId).not.toBe(restored.$saveId);
});

it('runs what happens every frame once a frame', () => {
  const manager = interpreter(owner);
  // The empty init script ends at once, and its end starts the update script. That says "a" before
  // the first frame, and two frames add two more.
  manager.onFinishCallBack(life => life === 'init' && manager.onInitData([say('a')], 0, 'update'));
  manager.onInitData([], 0, 'init');
  expect(heard).toEqual(['a']);
  manager.onUpdate();
  manager.onUpdate();
  expect(heard).toEqual(['a', 'a', 'a']);
});

it('a loop that never waits gives the frame away after 200 passes', () => {
  const manager = interpreter(owner);
  manager.onInitData([loop(N, 1000, add(N)), say('end')], 0, 'init');
  expect(owner._dataManager.getValue(N)).toBe(200);
  let frames = 1;
  // The start makes 200 passes and counts as frame 1, so 1000 are reached in frame 5 and "end" is
  // said in frame 6. The limit of 10 keeps a script that never finishes from hanging the test.
  while (!manager.finish && frames < 10) {
    manager.onUpdate();
    frames++;
  }
  expect([frames, heard]).toEqual([6, ['end']]);
});

describe('a loop that holds a tap up', () => {
  const FLAG = 'this.static_int-3';
  // Long enough for a loop that nothing can end to have been left.
  const frames = 700;

  // The tap's loops have no events, so they can't end themselves. What counts is whether the other
  // script holds an event that could write their variable, even behind a wait that isn't over
  // during the test. Function 3 loops on its own `this.int-5`, which the scene's `add` doesn't
  // reach, while FLAG is shared with function 4.
  it.each<[string, ScriptRecord[], ScriptRecord[], string]>([
    ['is left when nothing can end it', [loop(N, 1)], [wait(1e6)], 'end'],
    ['goes on as long as another script may end it', [loop(N, 1)], [wait(1e6), add(N)], ''],
    ['isn’t ended by a function’s own numbers', [call(3)], [wait(1e6), add('this.int-5')], 'end'],
    ['goes on for what a function may write', [loop(FLAG, 1)], [wait(1e6), call(4)], ''],
  ])('%s', (_what, tap, other, said) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    SceneData.sceneData!.function_lib.push(
      { func_index: 3, scripts: [loop('this.int-5', 1)] },
      { func_index: 4, scripts: [add(FLAG)] },
    );
    packageRoot();
    const [main, taps] = [interpreter(owner), interpreter(owner, 'click')];
    main.onInitData(other, 0, 'init');
    taps.onInitData([...tap, say('end')], 0, 'click');
    // Only the tap gets frames; the other script stays in its wait.
    for (let frame = 0; frame < frames; frame++) taps.onUpdate();
    expect(heard.join()).toBe(said);
  });

  it('counts from its own beginning, however often a list is called', () => {
    const told = vi.spyOn(console, 'error').mockImplementation(() => {});
    const showcase = interpreter(owner, 'public');
    const scene = interpreter(owner);
    // N goes from 0 to -1000 and back in 1000 passes, so each of the 130 calls begins alike.
    // Together that's 130,000 passes, which mustn't be taken for one endless loop. M counts the
    // calls, so the two loops don't disturb each other.
    const count = [add(N, -1000), loop(N, 0, add(N))];
    const buy = ask(() => caller => showcase.callPublickFunc(caller, count));
    scene.onInitData([loop(M, 130, add(M), buy), say('end')], 0, 'click');
    for (let frame = 0; frame < 1000; frame++) {
      scene.onUpdate();
      showcase.onUpdate();
    }
    expect([heard, told.mock.calls]).toEqual([['end'], []]);
  });
});

it('a script that starts itself anew doesn’t hold the frame', () => {
  const manager = interpreter(owner);
  const scripts: ScriptRecord[] = [];
  // The list holds an event that starts the same list, so it has no end. Were each new start run
  // within the frame, `onInitData` or `onUpdate` would never return.
  scripts.push(ask(() => () => manager.onInitData(scripts, 0, 'update_once')));
  manager.onInitData(scripts, 0, 'update_once');
  manager.onUpdate();
  expect(manager.finish).toBe(false);
});

describe('calls between interpreters', () => {
  let shop: BaseEventManagerT;
  // The events are made only when the call happens, and `ask` supplies the interpreter that waits
  // for them.
  const request =
    (events: () => ScriptRecord[], name = '') =>
    () =>
    (caller: BaseEventManagerT) =>
      shop.callPublickFunc(caller, events(), name);

  beforeEach(() => {
    // An owner of its own gives the shop other variables than the callers have.
    shop = interpreter(scriptOwner(), 'public');
  });

  it('the caller waits until the list has ended', () => {
    const scene = interpreter(owner);
    scene.onInitData([ask(request(() => [say('call'), wait(), say('done')])), say('end')], 0, 'click');
    shop.onUpdate();
    answer();
    // The wait is answered, but the shop has had no frame since, so its list hasn't ended and the
    // caller must stay silent.
    scene.onUpdate();
    expect(heard).toEqual(['call']);
    shop.onUpdate();
    scene.onUpdate();
    expect(heard).toEqual(['call', 'done', 'end']);
  });

  it('lists without events hold nobody, in the queue either', () => {
    const callers = [[say('a')], [], [], [say('b')]].map((events, at) => {
      const caller = interpreter(owner);
      caller.onInitData([ask(request(() => events)), say(`end ${at}`)], 0, 'click');
      return caller;
    });
    // One frame works off the whole queue, as no list in it waits. The two empty ones mustn't put
    // "b" off to a later frame.
    shop.onUpdate();
    for (const caller of callers) caller.onUpdate();
    expect(heard).toEqual(['a', 'b', 'end 0', 'end 1', 'end 2', 'end 3']);
    expect(shop.finish).toBe(true);
  });

  it('one call follows another, and names the list that runs', () => {
    const [first, second] = [interpreter(owner), interpreter(owner)];
    first.onInitData([ask(request(() => [wait(), say('a')], 'first')), say('end 1')], 0, 'click');
    second.onInitData([ask(request(() => [say('b'), wait()], 'second')), say('end 2')], 0, 'click');
    shop.onUpdate();
    expect(shop.eventName).toBe('first');
    answer();
    shop.onUpdate();
    expect(shop.eventName).toBe('second');
    // "b" was said in the frame that ended the first list, but the second list still waits, so
    // only "end 1" follows, although the second caller gets its frame first.
    for (const caller of [second, first]) caller.onUpdate();
    expect(heard).toEqual(['a', 'b', 'end 1']);
  });

  it('a redraw interrupts a call inside a function, which goes on with its own variables', () => {
    const scene = interpreter(owner);
    const slow = [call(3, [], [N]), say('#i{this.int-0}')];
    // The function raises its own N to 7 before it asks for the redraw. The redraw reads the
    // shop's N and says 0; afterwards the function says "f" and gives its 7 out to the list that
    // called it.
    SceneData.sceneData!.function_lib.push({
      func_index: 3,
      params: { out_key: [N] },
      scripts: [add(N, 7), ask(() => () => shop.callRedrawFunc([say('redraw #i{this.int-0}')])), say('f')],
    });
    scene.onInitData([ask(request(() => slow, 'slow')), say('end')], 0, 'click');
    shop.onUpdate();
    // The event that redraws calls nobody whom it could wait for.
    shop.setCurrentStackRunPublicState();
    shop.onUpdate();
    expect(heard).toEqual(['redraw 0', 'f', '7']);
    expect(shop.eventName).toBe('slow');
    scene.onUpdate();
    expect(heard.at(-1)).toBe('end');
  });

  it('who is called back by the list that he called answers at once', () => {
    const scene = interpreter(owner);
    // By now the shop waits for the scene, which waits for this very call. Put in the queue behind
    // the shop's running list, it would leave both waiting for good.
    const refresh = ask(request(() => [say('refresh')]));
    const bought = ask(() => caller => {
      scene.callPublickFunc(caller, [say('bought'), refresh, say('thanks')]);
    });
    scene.onInitData([ask(request(() => [bought, say('paid')])), say('end')], 0, 'click');
    // A fixed number of frames: two that wait for each other show up as missing words, not as a
    // test that hangs.
    for (let frame = 0; frame < 5; frame++) {
      scene.onUpdate();
      shop.onUpdate();
    }
    expect(heard).toEqual(['bought', 'refresh', 'thanks', 'paid', 'end']);
  });

  it('a condition that is still open is decided before anything else runs', () => {
    const scene = interpreter(owner);
    shop.onInitData([whenLate(2, [say('yes')]), say('on')], 0, 'click');
    scene.onInitData([ask(request(() => [say('call')])), say('end')], 0, 'click');
    // Both requests arrive while the condition is open, so nothing is said yet. After the answer
    // the redraw goes first, though the call came before it, and the branch that was chosen
    // follows both.
    shop.callRedrawFunc([say('redraw')]);
    answer();
    shop.onUpdate();
    expect(heard).toEqual(['redraw', 'call', 'yes', 'on']);
  });

  it('nobody waits for who has gone', () => {
    const callers = [interpreter(owner), interpreter(owner)];
    for (const caller of callers) {
      caller.onInitData([ask(request(() => [wait()])), say('end')], 0, 'click');
    }
    // Starts the first caller's list, which waits, while the second caller's is still in the
    // queue. Disposing of the shop has to release both.
    shop.onUpdate();
    shop.dispose();
    for (const caller of callers) caller.onUpdate();
    expect(heard).toEqual(['end', 'end']);
  });
});
