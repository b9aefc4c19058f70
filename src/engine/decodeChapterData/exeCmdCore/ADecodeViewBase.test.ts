import { describe, expect, it } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import {
  background,
  breakOut,
  chapter,
  choice,
  command,
  image,
  jumpList,
  line,
  lines,
  loop,
  music,
  openStory,
} from '../../../../tests/kit/decodedChapters';
import { CoreType } from '../../config/CoreType';
import type { BustTalkRecord } from '../../corePack/core/BustCoreView/bustTalk';
import type { CommandRecord, NodeEntry } from '../../corePack/createScript/chapterScript';
import { GloablData } from '../GloablData';
import type { ADecodeViewBase } from './ADecodeViewBase';

/** A decoder that has walked to the first choice of a chapter. */
function walk(nodes: NodeEntry[], mode = CoreType.BUSTCORE): ADecodeViewBase {
  return begin(openStory(chapter('c', mode, nodes)), 'c');
}

function begin(store: GloablData, chapterId: string): ADecodeViewBase {
  const decoder = store.getAnalySisActuatorById(chapterId)!;
  decoder.start();
  return decoder;
}

/** The reader takes an option. */
function choose(decoder: ADecodeViewBase, sid: string, option: number, kind?: string): void {
  decoder.changeStatus(1);
  decoder.next(sid, option, kind);
  decoder.changeStatus(0);
}

const idsOf = (records: (CommandRecord | null)[] = []) =>
  records.map(record => record?.argv.res_id ?? record?.argv.id);

/** What a reader sees at a node, in a few words. */
function screenAt(decoder: ADecodeViewBase, sid: string) {
  const record = decoder.restore(sid)!;
  const talk = record.renderData as CommandRecord[] | BustTalkRecord;
  const said = 'said' in talk ? talk.said : talk;
  return {
    bg: record.bg?.argv.res_id,
    music: idsOf(record.bgm),
    images: idsOf(record.imgCmds),
    talk: said.map(each => each.sid),
  };
}

const choose2 = () => choice('q', [line('x1'), line('x2')], [line('y1')]);

describe('the walk', () => {
  it('stops at an open choice and goes on with the option taken', () => {
    const decoder = walk([line('a'), choose2(), line('n')]);
    expect([...decoder.frames.keys()]).toEqual(['c_firstId', 'a', 'q']);
    expect(decoder).toMatchObject({ curStopSid: 'q', lastSid: null });

    decoder.next('q', 1);
    expect([...decoder.frames.keys()].slice(3)).toEqual(['y1', 'n']);
    expect(decoder.links.getValue('y1')!.selection).toBe('q');
    expect(decoder).toMatchObject({ curStopSid: null, lastSid: 'n', wayKey: [] });
  });

  it('goes on after a loop that is not entered, and after a break that stands before another branch', () => {
    const passed = walk([choice('q', [loop('w', line('a'))]), line('n')]);
    passed.next('q', 0);
    passed.next('w', -1);
    expect(passed.lastSid).toBe('n');

    const left = walk([loop('w', choice('q', [breakOut('out')], [line('b')]), choice('r', [])), line('n')]);
    left.next('w', 0);
    left.next('q', 0);
    expect([...left.frames.keys()].slice(-2)).toEqual(['out', 'n']);
  });

  it('waits at a jump list only when the reader chooses there', () => {
    const free = { is_free_select: 1 };
    const decoder = walk([
      line('if', jumpList(['x', 'y'])),
      line('free', jumpList(['x', 'y'], free), image('i')),
      line('n'),
    ]);
    expect(decoder.curStopSid).toBe('free');
    // Nobody recorded a choice, so the story must have gone on.
    expect(decoder.setWayToSid()).toBe(true);
    expect(screenAt(decoder, 'n').images).toEqual(['i']);
    expect(decoder.setWayToSid()).toBe(false);
  });

  it('starts at a known node, which becomes a key frame, and else at the first', () => {
    const decoder = walk(lines('a', 5));
    const fresh = GloablData.instance.getAnalySisActuatorById('c')!;
    fresh.start('a3');
    expect([...fresh.frames.keys()]).toEqual(['a3', 'a4', 'a5']);
    expect(fresh.checkKeyFrame('a3')).toEqual({ isShow: false });
    expect([fresh.checkShowFrame('a3'), fresh.checkKeyFrame('a4'), fresh.checkKeyFrame('?')]).toEqual([
      false,
      false,
      false,
    ]);
    decoder.start('unknown');
    expect(decoder.lastSid).toBe('a5');
  });

  it('forgets at a restart what lies beyond the node', () => {
    const decoder = walk([
      line('a', background('early'), image('i')),
      line('b', image('j')),
      line('n', background('late')),
    ]);
    decoder.reStart('b');
    expect(GloablData.instance.oldStartId).toBe('b');
    expect(screenAt(decoder, 'b')).toEqual({ bg: 'early', music: [], images: ['i', 'j'], talk: ['b'] });
  });
});

describe('the screen at a node', () => {
  const nodes = [
    line('a', background('hall'), music('song'), image('lamp'), image('haze', 1)),
    line('b', music('rain', 1), image('cat'), command(ScriptCode.SHAKE_VIEW)),
    line('c', background('garden'), command(ScriptCode.SET_VAR), command(ScriptCode.PLAY_SE_VL)),
    choose2(),
    line('n', background('night'), image('moon'), music('owl')),
  ];
  const expected = {
    a: { bg: 'hall', music: ['song'], images: ['lamp', 'haze'], talk: ['a'] },
    b: { bg: 'hall', music: ['song', 'rain'], images: ['lamp', 'haze', 'cat'], talk: ['b'] },
    c: { bg: 'garden', music: ['song', 'rain'], images: ['lamp', 'cat'], talk: ['c'] },
    n: { bg: 'night', music: ['owl', 'rain'], images: ['lamp', 'cat', 'moon'], talk: ['n'] },
  };

  it('is the same however often and in whatever order it is asked for', () => {
    const decoder = walk(nodes);
    const asked = ['c', 'a', 'b', 'c', 'a'] as const;
    for (const sid of asked) expect(screenAt(decoder, sid)).toEqual(expected[sid]);
    // The walk goes on from its own screen, not from the one asked for last.
    decoder.next('q', 0);
    expect(screenAt(decoder, 'n')).toEqual(expected.n);
    expect(screenAt(decoder, 'b')).toEqual(expected.b);
  });

  it('comes with the side commands since the key frame, for views to run again', () => {
    const codes = walk(nodes)
      .restore('c')!
      .cmds.map(({ code, sid }) => `${sid} ${code}`);
    expect(codes).toEqual(['a 2001', 'a 2001', 'b 501', 'b 2001', 'c 120']);
  });

  it('is found beyond the open choice when the path knows the way', () => {
    const way = [{ chapterId: 'c', value: [{ sid: 'q', selectIndex: 1 }] }];
    expect(walk(nodes).restore('n', way)).toMatchObject({ sid: 'n' });
    expect(walk(nodes).restore('n')).toMatchObject({ sid: 'c_firstId' });
    expect(walk(nodes).restore('n', [...way, null])).toMatchObject({ sid: 'c_firstId' });
  });

  it('lets a role leave with the node after its exit, also when that was the key frame', () => {
    const exit = command(ScriptCode.ROLE_FADE_OUT, { status: 0 });
    const silence = { ...line('n'), cmd_event: command(ScriptCode.COMMENT) };
    const decoder = walk([line('a', exit), silence], CoreType.HALFCORE);
    expect(decoder.restore('a')!.renderData).toMatchObject({ left: { text: 'a' } });
    expect(decoder.restore('n')!.renderData).toBeUndefined();
  });

  it('goes back with the reader into a loop', () => {
    const decoder = walk([loop('w', choice('q', [line('a')])), line('n', background('end'), image('i'))]);
    choose(decoder, 'w', 0, 'while');
    choose(decoder, 'q', 0);
    choose(decoder, 'w', 0, 'while');
    expect(screenAt(decoder, 'q')).toEqual({ bg: undefined, music: [], images: [], talk: ['q'] });
    choose(decoder, 'w', -1, 'while');
    expect(screenAt(decoder, 'n').images).toEqual(['i']);
    expect(decoder.wayKey).toEqual([
      { chapterId: 'c', value: [{ sid: 'w', selectIndex: -1, diffType: 'while' }] },
    ]);
  });

  it('is told near key frames', () => {
    const decoder = walk([...lines('a', 30), choose2()]);
    const sids = ['a5', 'a25', 'q'].flatMap(sid => [
      decoder.getNearNode(sid)?.sid,
      decoder.getNearShowNode(sid)?.sid,
    ]);
    expect(sids).toEqual(['a1', 'a1', 'a21', 'a21', 'q', 'a21']);
    expect(decoder.getNearNode('x1')).toBeNull();
  });
});

describe('the path', () => {
  it('takes back what followed a choice when that is made anew', () => {
    const decoder = walk([choose2(), choice('r', [], [])]);
    choose(decoder, 'q', 1);
    choose(decoder, 'r', 1);
    choose(decoder, 'q', 1);
    expect(GloablData.instance._wayKey).toHaveLength(1);
    expect(JSON.parse(decoder.getWay())[0].value).toHaveLength(2);
    choose(decoder, 'q', 0);
    expect(GloablData.instance._wayKey).toEqual([{ chapterId: 'c', value: [{ sid: 'q', selectIndex: 0 }] }]);
  });

  it('keeps a slot open for the chapter that a jump leads to', () => {
    const store = openStory(
      chapter('c', CoreType.BUSTCORE, [line('a')]),
      chapter('d', CoreType.CHATCORE, [choose2()]),
    );
    const first = begin(store, 'c');
    first.setWay('jumpChapter', 'a');
    expect(first.getWay()).toBe('[{"chapterId":"c","value":[{"sid":"jumpChapter","selectIndex":"a"}]},null]');
    expect(first.getLastKey()).toBeNull();

    choose(begin(store, 'd'), 'q', 0);
    expect(store._wayKey!.map(entry => entry?.chapterId)).toEqual(['c', 'd']);
    first.restoreWay(store._wayKey!.slice(0, 1));
    expect(first.getLastKey()).toBe('a');
  });

  it('has an entry for a chapter without a jump, also where an older save kept its choices with the one before', () => {
    const nodes = [choice('r', [line('u')]), choice('s', []), line('n')];
    const store = openStory(
      chapter('c', CoreType.BUSTCORE, [choose2()]),
      chapter('d', CoreType.BUSTCORE, nodes),
    );
    const [q, r, s] = ['q', 'r', 's'].map(sid => ({ sid, selectIndex: 0 }));
    const older = [{ chapterId: 'c', value: [q, r] }];
    store._wayKey = older;
    const decoder = begin(store, 'd');
    expect(decoder.restore('u')).toMatchObject({ sid: 'u' });
    choose(decoder, 's', 0);
    expect(store._wayKey).toEqual([...older, { chapterId: 'd', value: [r, s] }]);
    expect(begin(store, 'd').restore('n')).toMatchObject({ sid: 'n' });
  });

  it('leads a fresh decoder to where the reader was', () => {
    const nodes = [choose2(), choice('r', [line('u')], [line('v')]), choice('s', [])];
    const decoder = walk(nodes);
    choose(decoder, 'q', 0);
    choose(decoder, 'r', 1);
    const fresh = begin(GloablData.instance, 'c');
    fresh.restoreByWay();
    expect(fresh.curStopSid).toBe('s');
    expect(fresh.frames.has('v')).toBe(true);
  });
});

describe('the rounds of a loop', () => {
  const silence = (sid: string) => ({ ...line(sid), cmd_event: null });
  const body = [silence('a'), choice('q', [line('x', image('cat'))], [line('y', background('night'))])];
  const nodes = [line('s'), loop('w', ...body), silence('n'), ...lines('m', 50)];

  /** What a save of the reader's path shows. */
  function loaded(decoder: ADecodeViewBase, sid: string) {
    const fresh = begin(GloablData.instance, 'c');
    fresh.restoreWay(JSON.parse(decoder.getWay()));
    return screenAt(fresh, sid);
  }

  it('begin on the screen that the last one has left, also after a load', () => {
    const decoder = walk(nodes);
    choose(decoder, 'w', 0, 'while');
    expect(screenAt(decoder, 'a').talk).toEqual(['s']);
    choose(decoder, 'q', 1);
    decoder.beginRound('w', 'y');
    const second = { bg: 'night', music: [], images: [], talk: ['y'] };
    expect([screenAt(decoder, 'a'), loaded(decoder, 'a')]).toEqual([second, second]);
    choose(decoder, 'q', 0);
    decoder.leaveLoop('w');
    const after = { ...second, images: ['cat'], talk: ['x'] };
    expect([screenAt(decoder, 'n'), loaded(decoder, 'n')]).toEqual([after, after]);
    // The reader comes back to the loop.
    choose(decoder, 'w', 0, 'while');
    expect(loaded(decoder, 'a').talk).toEqual(['s']);
  });

  it('are as good as one another for saves that tell only the choices', () => {
    walk(nodes);
    const value = [{ sid: 'w', selectIndex: 0, diffType: 'while' }];
    const fresh = begin(GloablData.instance, 'c');
    fresh.restoreWay([{ chapterId: 'c', value }]);
    expect(screenAt(fresh, 'a').talk).toEqual(['s']);
  });

  it('lengthen neither the path nor the walk, however many there are', () => {
    const decoder = walk(nodes);
    choose(decoder, 'w', 0, 'while');
    const lengths = Array.from({ length: 300 }, () => {
      choose(decoder, 'q', 0);
      decoder.tell('x', { coins: 3 });
      decoder.beginRound('w', 'x');
      return decoder.getWay().length;
    });
    expect(lengths.at(-1)).toBe(lengths[0]);
    expect(decoder.frames.has('n')).toBe(false);
    // The reader may go back into the last chapter, but no further.
    decoder.setWay('jumpChapter', 'x');
    const next = begin(GloablData.instance, 'c');
    expect(next.getWay()).toContain('round');
    next.setWay('jumpChapter', 'x');
    expect(begin(GloablData.instance, 'c').getWay()).not.toContain('round');
  });

  it('go on after a loop inside as that one has been left this time', () => {
    const inner = loop('v', choice('q', [line('x', background('x'))], [line('y', background('y'))]));
    const decoder = walk([loop('w', silence('a'), inner, choice('r', []))]);
    choose(decoder, 'w', 0, 'while');
    for (const option of [0, 1]) {
      choose(decoder, 'v', 0, 'while');
      choose(decoder, 'q', option);
      decoder.leaveLoop('v');
      choose(decoder, 'r', 0);
      decoder.beginRound('w', 'r');
    }
    expect(loaded(decoder, 'a').bg).toBe('y');
  });

  it('begin with what a child chapter has left', () => {
    const jump = line('j', jumpList(['side'], { is_plotIndependent: 1 }));
    const parent = chapter('c', CoreType.BUSTCORE, [loop('w', silence('a'), jump), silence('n')]);
    const side = chapter('side', CoreType.BUSTCORE, [choice('q', [line('x')], [line('y')])], 3);
    const decoder = begin(openStory(parent, side), 'c');
    choose(decoder, 'w', 0, 'while');
    decoder.saveChildChapterData({ sid: 'j', isIndependent: 1, chapterId: 'side' });
    const child = decoder.getChildDecodeViewBase('j')!;
    child.restoreWay(JSON.parse(decoder.getWay()));
    choose(child, 'q', 1);
    child.getParentDecodeViewBase()!.beginRound('w', 'j');
    expect(loaded(decoder, 'a').talk).toEqual(['y']);
  });
});

describe('a child chapter', () => {
  const CHILD = 3;
  const enterFrom = (sid: string, isIndependent: number) =>
    line(sid, jumpList(['side'], { is_plotIndependent: isIndependent }));
  const side = (...nodes: NodeEntry[]) => chapter('side', CoreType.BUSTCORE, nodes, CHILD);

  function enter(parent: ADecodeViewBase, isIndependent = 1): ADecodeViewBase {
    parent.saveChildChapterData({ sid: 'j', isIndependent, chapterId: 'side' });
    return parent.getChildDecodeViewBase('j')!;
  }

  it.each([
    { goesOn: 1, mode: CoreType.BUSTCORE, after: { bg: 'cave', talk: ['s'] } },
    { goesOn: 1, mode: CoreType.BOOKCORE, after: { bg: 'cave', talk: ['a', 'j'] } },
    { goesOn: 0, mode: CoreType.BUSTCORE, after: { bg: 'hall', talk: ['j'] } },
  ])(
    'leaves its screen to a parent that it goes on from ($goesOn, mode $mode)',
    ({ goesOn, mode, after }) => {
      const silence = { ...line('n'), cmd_event: null };
      const parent = chapter('c', mode, [line('a', background('hall')), enterFrom('j', goesOn), silence]);
      const decoder = begin(openStory(parent, side(line('s', background('cave')))), 'c');
      expect(decoder.checkKeyFrame('n')).toBeTruthy();
      // Its conditions may not hold: until the reader goes there, nothing comes of it.
      expect(screenAt(decoder, 'n')).toMatchObject({ bg: 'hall' });
      const child = enter(decoder, goesOn);
      expect(child).toMatchObject({ lastSid: 's' });
      expect(screenAt(child.getParentDecodeViewBase()!, 'n')).toMatchObject(after);
    },
  );

  it('keeps its choices with the jump by which it was entered', () => {
    const store = openStory(
      chapter('c', CoreType.BUSTCORE, [enterFrom('j', 1), choice('r', [])]),
      side(choose2(), choice('t', [])),
    );
    const parent = begin(store, 'c');
    const child = enter(parent);
    child.restoreWay(store._wayKey);
    choose(child, 'q', 1);
    const way = [{ sid: 'q', selectIndex: 1 }];
    const plot = { parentCurSid: 'j', isIndependent: 1, chapterId: 'side', choicesBefore: 0, isOver: false };
    expect(store._wayKey).toEqual([{ chapterId: 'c', value: [], childPlot: [{ ...plot, way }] }]);

    expect(begin(store, 'c').getChildDecodeViewBase('j')!.curStopSid).toBe('t');
    choose(child.getParentDecodeViewBase()!, 'r', 0);
    expect(store._wayKey![0]!.value).toEqual([{ sid: 'r', selectIndex: 0 }]);

    enter(parent);
    expect(store._wayKey![0]!.childPlot).toEqual([{ ...plot, choicesBefore: 1, way: null }]);
  });

  it('chosen from several gets its decoder when it is entered, with the screen of that node', () => {
    const jump = line('j', background('hall'), jumpList(['side', 'x'], { is_plotIndependent: 1 }));
    const store = openStory(
      chapter('c', CoreType.BUSTCORE, [jump, line('n', background('late'))]),
      side({ ...line('s'), cmd_event: null }),
    );
    const decoder = begin(store, 'c');
    expect(decoder.getChildDecodeViewBase('j')).toBeNull();
    expect(screenAt(enter(decoder), 's')).toMatchObject({ bg: 'hall', talk: ['j'] });
  });

  it('read on its own records its choices like any chapter', () => {
    const store = openStory(side(choose2()));
    choose(begin(store, 'side'), 'q', 0);
    expect(store._wayKey).toEqual([{ chapterId: 'side', value: [{ sid: 'q', selectIndex: 0 }] }]);
  });

  it('is released together with its parent', () => {
    const store = openStory(chapter('c', CoreType.BUSTCORE, [enterFrom('j', 1)]), side(line('s')));
    const parent = begin(store, 'c');
    const child = enter(parent);
    child.dispose();
    expect([parent.frames.size, child.frames.size, parent.childPlotData.size]).toEqual([0, 0, 0]);
    expect(child.parentPlotDecodeViewBase).toBeNull();
  });
});
