import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { EventCode } from '../../../codec/EventCode';
import {
  add,
  addLate,
  again,
  answer,
  ask,
  back,
  call,
  forgetScripts,
  heard,
  interpreter,
  list,
  loop,
  M,
  N,
  type PlainOwner,
  record,
  say,
  scriptOwner,
  wait,
  when,
  whenLate,
} from '../../../tests/kit/scenes/scriptOwner';
import type { ScriptRecord } from '../../engine/corePack/file/systemDocument';
import { SceneData } from '../SceneData';
import { BaseEventManagerT } from './BaseEventManagerT';
import { Counter } from './Counter';
import { ShowScene } from './event/ShowScene';
import { PublicEventManager } from './PublicEventManager';

/** A scene whose tap calls a showcase's list, which calls back. */
interface Shop {
  owner: PlainOwner;
  tap: BaseEventManagerT;
  showcase: PublicEventManager;
}
let shop: Shop;

const LISTS = [
  {
    id: 1,
    eventsName: 'tap',
    tap: [
      say('tap'),
      wait(),
      loop(N, 3, add(N), list(2), say('pass #i{this.int-0}')),
      ask(() => caller => shop.showcase.callPublicEventListById(caller, 3)),
      say('bought #i{this.int-1}'),
    ],
  },
  {
    id: 2,
    eventsName: 'inner',
    inner: [
      when(N, 2, [wait(), say('first')], [call(1, [N], [M]), wait(), say('f = #i{this.int-1}')]),
      back(),
    ],
  },
  {
    id: 3,
    eventsName: 'buy',
    buy: [say('buy'), whenLate(2, [say('cheap')]), addLate(M), loop(N, 5, add(N), wait()), say('paid')],
  },
];

const FUNCTION = {
  func_index: 1,
  params: { in_key: [N], out_key: [M] },
  scripts: [
    loop(M, 3, add(M), when(M, 2, [again()]), wait(), say('in f #i{this.int-0} #i{this.int-1}')),
    add(M, 7),
  ],
};

function open(): Shop {
  const owner = scriptOwner(LISTS);
  const tap = interpreter(owner, 'click');
  const showcase = new PublicEventManager();
  showcase.type = 'public';
  showcase.init(owner);
  showcase.setEventLib(LISTS);
  return { owner, tap, showcase };
}

function frame(): void {
  shop.tap.onUpdate();
  shop.showcase.onUpdate();
}

/** Everything as the story's saves would keep it, and as a load of them gives it back. */
function load(): void {
  const { owner, tap, showcase } = shop;
  const text = JSON.stringify({
    data: owner._dataManager.getSaveData(),
    tap: tap.save(),
    showcase: showcase.save(),
  });
  for (const each of [tap, showcase]) each.dispose();
  const said = [...heard];
  shop = open();
  heard.push(...said);
  const saves = JSON.parse(text);
  shop.owner._dataManager.restoreData(saves.data);
  for (const [manager, saved] of [
    [shop.tap, saves.tap],
    [shop.showcase, saves.showcase],
  ]) {
    if (!saved) continue;
    manager.eventName = saved.name;
    manager.restore(saved, 'click');
  }
  BaseEventManagerT.restoreAllEventManagerParentMgr();
}

/** Lets a script take one step a frame. */
class OneStep extends Counter {
  override add(): void {
    this.lock();
  }
}

beforeEach(() => {
  forgetScripts();
  SceneData.sceneData = { function_lib: [FUNCTION] } as never;
});

afterEach(() => void vi.restoreAllMocks());

it('a script goes on after a load as it would have without, wherever it stood', () => {
  /** What is said, and the frames that it takes, when there are loads before some of them. */
  const story = (hasLoad: (frame: number) => boolean): [string, number] => {
    shop = open();
    shop.tap.eventName = 'tap';
    shop.tap.onInitData(LISTS[0].tap as ScriptRecord[], 0, 'click');
    let frames = 0;
    for (; frames < 999 && !shop.tap.finish; frames++) {
      if (hasLoad(frames)) load();
      answer();
      frame();
    }
    return [heard.join(', '), frames];
  };
  vi.spyOn(Counter, 'instance', 'get').mockReturnValue(new OneStep());
  const [told, frames] = story(() => false);
  expect(told).toBe(
    'tap, first, pass 1, in f 2 2, in f 2 3, f = 10, pass 2, in f 3 2, in f 3 3, f = 10, pass 3, buy, cheap, paid, bought 11',
  );
  for (let at = 0; at < frames; at++) expect(story(frame => frame === at)[0]).toBe(told);
  expect(story(frame => frame % 3 === 0)[0]).toBe(told);
});

describe('saves of older players', () => {
  const opening = record(EventCode.SHOW_SCENE);
  const place = { index: 0, indent: 0, name: '', stackInfo: { isRunPublicFunc: false } };

  it.each([
    ['at an open scene', {}, true, [opening, say('end')], true, []],
    ['at a wait', { rest: 100 }, true, [wait(), say('end')], false, ['end']],
    [
      'at a question behind a scene',
      { index: 1, type: 'compare_if' },
      true,
      [opening, whenLate(2, [say('yes')])],
      false,
      ['yes'],
    ],
    ['at a wait, where a scene opens now', { rest: 100 }, true, [opening, say('end')], false, ['end']],
    ['behind a scene that has closed', {}, false, [opening, say('end')], false, ['end']],
  ])('go on %s', (_where, own, localStatus, scripts, isAwaited, said) => {
    const owner = scriptOwner([], [{ code: EventCode.SHOW_SCENE, evt: ShowScene }]);
    owner.sceneManager.restoreShowSceneCallback = vi.fn();
    const manager = interpreter(owner);
    manager.restore({ saveId: 1, localStatus, indentStack: [{ ...place, ...own }] }, 'init', scripts);
    for (let frame = 0; frame < 3; frame++) {
      manager.onUpdate();
      answer();
    }
    expect([vi.mocked(owner.sceneManager.restoreShowSceneCallback).mock.calls.length, heard]).toEqual([
      Number(isAwaited),
      said,
    ]);
  });
});

describe('when the work has changed since', () => {
  const position = { index: 7, indent: 0, name: '', stackInfo: { isRunPublicFunc: false } };
  const block = { ...position, index: 1, type: 'while' };

  it.each([
    ['awake', [position], true, 'awake'],
    ['init', [position], true, 'init'],
    ['update', [position], false, 'a b b b c'],
    ['click', [position], true, ''],
    // The loop is there, but no longer as long
    ['init', [block, position], true, 'b b c init'],
    // There was another loop
    ['init', [{ ...block, index: 0 }, position], true, 'b b c init'],
  ])('%s scripts that stood at %j', (life, indentStack, isOver, said) => {
    const owner = scriptOwner();
    const manager = interpreter(owner, life === 'click' ? 'click' : 'main');
    manager.onFinishCallBack(ended => heard.push(ended));
    const scripts = [say('a'), loop(N, 3, say('b'), add(N)), say('c')];
    if (life !== 'update') owner._dataManager.setValue(N, indentStack.length > 1 ? 1 : 0);
    manager.restore({ saveId: 1, localStatus: false, indentStack }, life, scripts);
    manager.onUpdate();
    expect([manager.finish, heard.join(' ')]).toEqual([isOver, said]);
  });
});
