/*
 * Plays small chapters through a plain reader and counts how often the ending tip is announced. A
 * choice opens each chapter, so the watcher is in place before the node with the jump list is
 * reached. Choosing then runs into that node, whose list is tested, and a tap moves on to what
 * follows.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import {
  chapter,
  choice,
  command,
  equals,
  jumpTo,
  line,
  type Node,
  node,
} from '../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../tests/kit/views/PlainReader';
import { PublicWatch } from '../../root/PublicWatch';
import { DataStore } from '../data/DataStore';

const ENDING = 2;

let reader: PlainReader;
const tip = vi.fn();

beforeEach(() => {
  tip.mockClear();
  fakeUpper({
    chapterInfoList: {
      // Only `end` counts as an ending; `gone` has no chapter information at all.
      getChapterInfo: (id: string) =>
        id === 'gone'
          ? null
          : { chapterType: id === 'end' ? ENDING : 1, expression: { s_id: 2 }, expressionId: 2 },
      getChapterEventById: () => [],
    },
  });
});

afterEach(() => {
  // The observer is shared, so a watcher left behind would also count the tips of later tests.
  PublicWatch.instance.observe.removeWatch('changeJumpEndChapterTip', tip);
  DataStore.instance.dispose();
  reader.close();
  fakeUpper({ chapterInfoList: undefined });
});

const tipped = (chapters: string[], isTipped = true) =>
  jumpTo(chapters, { is_show_end_chapter_tips: isTipped, is_free_select: 1 });

/**
 * The target is still the ending, so only the condition that doesn't hold can keep the tip away.
 */
const failing = (() => {
  const list = tipped(['end']);
  list.argv.data[0].conditions = [equals(1, 5)];
  return list;
})();

/** An empty line, as the authoring tool writes it to carry side commands. */
const carrier = (...side: Parameters<typeof node>[1][]): Node =>
  node({ ...command(ScriptCode.SHOW_TEXT), cmd_type_ver: 'addtionEvent' }, ...side);

it.each<[string, Node[], number]>([
  ['a jump list that can lead to an ending', [line('x', tipped(['a', 'end']))], 1],
  ['the same list in a node of its own', [line('x'), carrier(tipped(['end']))], 1],
  ['a list without the tip', [line('x', tipped(['end'], false))], 0],
  ['a list that leads to no ending', [line('x', tipped(['a', 'gone']))], 0],
  ['an ending whose conditions fail', [line('x', failing)], 0],
])('warns of an ending ahead or not: %s', async (_name, nodes, times) => {
  reader = await openChapter(chapter('c', [choice({ on: [] }), ...nodes]));
  PublicWatch.instance.observe.watch('changeJumpEndChapterTip', tip);
  reader.core.view.isPatient = true;
  reader.core.view.choose(0);
  await reader.frames(3);
  // Null shows that no test is pending: either it has finished within the three frames, or the
  // list led to no ending and none was started.
  expect([tip.mock.calls, reader.core._varCompareArr]).toEqual([times ? [[true]] : [], null]);
  // The node behind must not test the list again.
  reader.core.view.tap();
  await reader.frames(3);
  expect(tip.mock.calls.filter(([shown]) => shown)).toHaveLength(times);
});
