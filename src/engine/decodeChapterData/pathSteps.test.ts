import { describe, expect, it } from 'vitest';
import { chapter, choice, line, openStory } from '../../../tests/kit/decodedChapters';
import { CoreType } from '../config/CoreType';
import type { ChildPlot, CorePath, WayChoice } from '../corePack/core/rebuild/readerPath';
import { JUMP_CHAPTER } from './PathPlace';
import { mergedSteps, wayBefore } from './pathSteps';

const chose = (...sids: string[]): WayChoice[] => sids.map(sid => ({ sid, selectIndex: 0 }));
const child = (parentCurSid: string, sids: string[], more: Partial<ChildPlot> = {}): ChildPlot => ({
  way: chose(...sids),
  parentCurSid,
  chapterId: `in-${parentCurSid}`,
  isOver: true,
  ...more,
});

/** Two chapters: the reader chose a, entered a child chapter at x and one more inside, chose b and jumped. */
const inner = child('s', ['t'], { choicesBefore: 1 });
const way: CorePath = [
  {
    chapterId: 'main',
    value: chose('a', 'b', JUMP_CHAPTER),
    childPlot: [
      child('x', ['r', 'u'], { choicesBefore: 1, childPlot: [inner] }),
      child('y', [], { choicesBefore: 1 }),
    ],
  },
  { chapterId: 'next', value: chose('c') },
  null,
];

const names = (path: CorePath) => mergedSteps(path).map(({ sid }) => sid);

describe('the steps of a path', () => {
  it('stand in the order in which the reader took them', () => {
    expect(names(way)).toEqual(['a', 'r', 't', 'u', 'b', JUMP_CHAPTER, 'c']);
    expect(mergedSteps(way)[2]).toMatchObject({ chapterId: 'in-s', entry: 0 });
  });

  it('lead back to each of them, and no further', () => {
    mergedSteps(way).forEach((step, at) => {
      const before = wayBefore(way, at);
      expect(names(before)).toEqual(names(way).slice(0, at));
      expect(before).toHaveLength(step.entry + 1);
    });
    const [main] = wayBefore(way, 2);
    // The reader is in the innermost chapter again.
    expect(main).toMatchObject({ childPlot: [{ isOver: false, childPlot: [{ way: [], isOver: false }] }] });
    expect(main!.childPlot).toHaveLength(1);
  });

  it('of an older save follow the script: a branch comes before what its options lead to', () => {
    openStory(
      chapter('main', CoreType.HALFCORE, [choice('a', [line('x')], [line('z')]), line('y'), choice('b', [])]),
    );
    const old = [{ ...way[0]!, childPlot: [child('x', ['r']), child('y', ['s']), child('b', ['t'])] }];
    expect(names(old)).toEqual(['a', 'r', 's', 'b', 't', JUMP_CHAPTER]);
    expect(names(wayBefore(old, 2))).toEqual(['a', 'r']);
  });
});
