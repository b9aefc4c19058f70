/*
 * Plays parent and child chapters together on a bare stage, from the jump to the return. open
 * registers the chapters and starts the first; a change of chapter starts the core class that the
 * next one's expression asks for. The tests then let time pass, make choices, and read the lines,
 * the path or the record handed to returnTo.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { add, chapter, choice, equals, jumpTo, line, loop, when } from '../../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import type { Stage } from '../../../../../tests/kit/Stage';
import { addChapters, closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import type { PlainCore } from '../../../../../tests/kit/views/PlainCore';
import { GloablData } from '../../../decodeChapterData/GloablData';
import { CoreMgr } from '../../CoreMgr';
import { CoreMgrFun } from '../../CoreMgrFun';
import { CoreObserver } from '../../CoreObserver';
import type { ChapterDetail } from '../../createScript/chapterScript';
import type { StoredRecord } from '../../SaveLoad/SaveRecord';

const CHILD = 3;

let stage: Stage;

beforeEach(async () => {
  stage = await openBareStage();
});

afterEach(() => {
  CoreMgr.instance.forgetReading();
  closeBareStage(stage);
});

/**
 * Looked up anew at each use, as a child of another mode replaces the core.
 */
const core = () => CoreMgrFun.getCurrentCore() as PlainCore;

async function open(...chapters: ChapterDetail[]): Promise<void> {
  addChapters(...chapters);
  for (const each of chapters) GloablData.instance.chapterDetailDic.insert(each.chapter_id, each);
  const start = (detail: ChapterDetail) =>
    CoreMgrFun.useCore(CoreMgrFun.getCoreClass(detail.chapter_expression.s_id)!, detail);
  // A jump can lead only to chapters that were given to open.
  CoreObserver.instance.watchChapterChange(id => start(chapters.find(each => each.chapter_id === id)!));
  start(chapters[0]);
  await stage.wait(100);
}

// Each round adds 1 to value 1 before the jump. The child finds 1 in the first round and tells
// 'first', then 2 and tells 'again'. The choice at the end, p-5, keeps the parent open for the
// checks.
it('plays a linked child chapter within its parent, once for each round of the loop around it', async () => {
  await open(
    chapter('p', [
      loop(2, [line('in', add(1, 1)), line('jump', jumpTo(['child'], { is_plotIndependent: 1 }))]),
      line('after'),
      choice({ on: [] }),
    ]),
    chapter('child', [when([equals(1, 1)], [line('first')], [line('again')]), line('child')], {
      type: CHILD,
    }),
  );
  await stage.wait(1000);
  expect(core().view.lines).toEqual([
    ...['in', 'jump', 'first', 'child'],
    ...['in', 'jump', 'again', 'child'],
    'after',
  ]);
  expect([core().chapterId, core().currentSid]).toEqual(['p', 'p-5']);
  // Both rounds share one entry in the path.
  expect(JSON.parse(core().decodeCoreData!.getWay())[0].childPlot).toHaveLength(1);
});

it('plays a child chapter of another mode in a core of its own, and comes back with the loops', async () => {
  // Never settles, so the test stops at the record and no parent is built.
  const returnTo = vi.fn((_record: StoredRecord) => new Promise(() => {}));
  fakeUpper({ saveLoad: { autoSave() {}, returnTo } });
  await open(
    chapter('p', [loop(5, [line('jump', jumpTo(['other', 'child'], { is_free_select: 1 })), line('after')])]),
    chapter('other', []),
    chapter('child', [choice({ on: [line('child')] })], { type: CHILD, mode: 1 }),
  );
  await stage.wait(500);
  // Index 1 is 'child'; the path must hold this choice as the parent's.
  core().view.choose(1);
  await stage.wait(2000);
  expect([core().chapterId, core().coreType]).toEqual(['child', 1]);
  core().view.choose(0);
  await stage.wait(500);
  // Of 5 rounds the first is under way, so 4 are left. The line after the jump, p-3, is still
  // inside the loop, so coming back uses up no round.
  expect(returnTo).toHaveBeenCalledWith(
    expect.objectContaining({ chapterId: 'p', curSid: 'p-3', whileStack: [{ sid: 'p-1', loopTime: 4 }] }),
    CoreMgrFun.getGameView(),
  );
  // The child's own choice stands in its plot, apart from the parent's entries.
  const [{ value, childPlot }] = JSON.parse(returnTo.mock.calls[0][0].way!);
  expect([value, childPlot[0].way]).toEqual([
    [
      { sid: 'p-1', selectIndex: 0, diffType: 'while' },
      { sid: 'p-2', selectIndex: 1 },
    ],
    [{ sid: 'child-1', selectIndex: 0 }],
  ]);
  fakeUpper({ saveLoad: undefined });
});
