/*
 * Walks small plots through the tree as a recording would: take branches until a way ends, ask
 * which forks are done, then go on from the last node with something left. An empty list of
 * branches marks an ending. The tests share one tree with the helper that follows a way, so the
 * order of calls matters.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PlotTree } from './PlotTree';
import { NONE, type PlotNode } from './plotNode';

/** Nodes by their numbers, with the numbers to which their branches lead. */
const plotOf = (branches: Record<number, (number | string)[]>): PlotNode[] =>
  Object.entries(branches).map(([no, targets]) => ({
    no,
    s_id: `fork ${no}`,
    chapter_id: '1',
    sub_branch: targets.map(choice_jump_no => ({ choice_jump_no })),
    sroty_info: { story_name: `第 ${no} 段`, start_s_id: '', end_s_id: '' },
  }));

let tree: PlotTree;

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  tree = new PlotTree();
});

afterEach(() => vi.restoreAllMocks());

/** Goes on until a way ends. Answers the nodes that were filmed. */
function follow(): string[] {
  const films: string[] = [];
  while (true) {
    const sid = tree.getCurNodeSid()!;
    // The ending is checked first because getDiffSelectIndex moves the tree: at a node without
    // branches it would answer 0 and stay there, and the loop would go on forever.
    if (tree.hasNextNode() === 0 || tree.getDiffSelectIndex({ sid, canChoose: [0] }) === NONE) return films;
    films.push(String(tree.getCurNode()!.no));
  }
}

it.each([
  ['the deepest branch that is left comes next', { 1: [2, 3], 2: [4, 5], 3: [], 4: [], 5: [] }, '1 2 4 5 3'],
  ['branches to nothing are passed over', { 1: [2, NONE, 9, 3], 2: [NONE, 4], 3: [], 4: [] }, '1 2 4 3'],
  ['a branch to what has been recorded is passed over', { 1: [2, 3, 4], 2: [4], 3: [], 4: [] }, '1 2 4 3'],
  ['one node alone', { 1: [] }, '1'],
])('%s', (_name, branches, order) => {
  tree.init([null, ...plotOf(branches)], 1);
  const films = ['1', ...follow()];
  for (tree.getNeedDelectDiff(); !tree.finish; tree.getNeedDelectDiff()) films.push(...follow());
  expect(films.join(' ')).toBe(order);
});

it('names the forks that are done, oldest first', () => {
  tree.init(plotOf({ 1: [2, 3], 2: [4], 3: [], 4: [5, 6], 5: [], 6: [] }), 1);
  follow();
  expect(tree.getNeedDelectDiff()).toEqual([]);
  follow();
  // Node 2 is left as well, but with its single way it isn't named. Node 1 still has its branch to
  // 3.
  expect([tree.getNeedDelectDiff(), tree.getCurNodeSid()]).toEqual([['fork 4'], 'fork 1']);
});

it('takes another open option each time when the story comes back to a place that the plot doesn’t know', () => {
  tree.init(plotOf({ 1: [2], 2: [] }), 1);
  const pass = (sid: string) => tree.getDiffSelectIndex({ sid, canChoose: [1, 2] });
  // The third pass at "loop" has two before it: 2 % 2 = 0, so canChoose[0], which is 1. "other"
  // has its own count.
  expect([pass('loop'), pass('loop'), pass('other'), pass('loop')]).toEqual([0, 2, 0, 1]);
  // Unknown places don't move the tree; passing the known fork clears their counts.
  expect([tree.getCurNodeSid(), pass('fork 1'), pass('loop')]).toEqual(['fork 1', 0, 0]);
});

it('makes names of films that can be names of files', () => {
  const [node] = plotOf({ 1: [] });
  node.sroty_info.story_name = ' 第一章:“雪/夜”？（上）\t50%-a_b+\u3000<c>…';
  tree.init([node], '1');
  expect(tree.currentVideoName).toBe('第一章“雪夜”上50%-a_b+c');
});
