import { afterEach, beforeEach, expect, it } from 'vitest';
import { addChapters, closeBareStage, openBareStage } from '../../../../../tests/bareStage';
import { add, chapter, choice, equals, jumpTo, line, loop, when } from '../../../../../tests/kit/chapters';
import type { PlainCore } from '../../../../../tests/kit/PlainCore';
import type { Stage } from '../../../../../tests/kit/Stage';
import { GloablData } from '../../../decodeChapterData/GloablData';
import { CoreMgrFun } from '../../CoreMgrFun';
import type { ChapterDetail } from '../../createScript/chapterScript';

const CHILD = 3;

let stage: Stage;

beforeEach(async () => {
  stage = await openBareStage();
});

afterEach(() => closeBareStage(stage));

const core = () => CoreMgrFun.getCurrentCore() as PlainCore;

async function open(...chapters: ChapterDetail[]): Promise<void> {
  addChapters(...chapters);
  for (const each of chapters) GloablData.instance.chapterDetailDic.insert(each.chapter_id, each);
  CoreMgrFun.useCore(CoreMgrFun.getCoreClass(2)!, chapters[0]);
  await stage.wait(100);
}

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
  expect(JSON.parse(core().decodeCoreData!.getWay())[0].childPlot).toHaveLength(1);
});
