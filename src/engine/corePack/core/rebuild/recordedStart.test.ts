/*
 * Plays small chapters while a fake recorder stands in for `upper.videoMgr`, and checks where
 * clips begin and end. The recorder answers at once and logs the node that is current at each
 * call. Its fields are the switches of a test: `isActive` lets the story begin, `branch` and
 * `next` tell whether anything is left to be filmed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { chapter, choice, line, loop } from '../../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../../tests/kit/views/PlainReader';
import { NqCommon } from '../../../sal/NqCommon';
import { NqModel } from '../../NqModel';

let reader: PlainReader;
const recorder = {
  isActive: false,
  branch: 'c-3' as string | number,
  next: 0,
  log: [] as string[],
  getCurNodeSid: () => recorder.branch,
  getStartSid: () => 'c-1',
  getEndSid: () => 'c-2',
  getSeleceIndex: () => recorder.next,
  recordStart: (done: () => void) => {
    recorder.log.push(`start ${reader.core.currentSid}`);
    done();
  },
  recordEnd: (done: () => void) => {
    recorder.log.push(`end ${reader.core.currentSid}`);
    done();
  },
};

beforeEach(() => {
  NqCommon.model = NqModel.RECORD;
  fakeUpper({ videoMgr: recorder });
  Object.assign(recorder, { isActive: false, branch: 'c-3', next: 0, log: [] });
});

afterEach(() => {
  reader.close();
  NqCommon.model = NqModel.NORMAL;
  fakeUpper({ videoMgr: undefined });
});

const open = async (nodes = [line('a'), line('b'), choice({ on: [] })]) => {
  reader = await openChapter(chapter('c', nodes));
};

it('waits at the first node for the recorder, and cuts the clips at the ends of the segment', async () => {
  await open();
  await reader.frames(2);
  expect(reader.take()).toEqual([]);
  recorder.isActive = true;
  await reader.frames(2);
  // The clip ends when the story leaves c-2, but the log says c-3: `standStill` makes the next
  // node the current one before `leaveNode` asks the recorder.
  expect([reader.take(), recorder.log]).toEqual([
    ['a', 'b'],
    ['start c-1', 'end c-3'],
  ]);
});

it('ends the chapter when no branch is left to be filmed', async () => {
  await open();
  reader.core.chapterFinish = vi.fn();
  // Both must be -1. With a branch, or with another index, `leaveNode` would go on to c-3 instead
  // of ending the chapter.
  Object.assign(recorder, { isActive: true, branch: -1, next: -1 });
  await reader.frames(2);
  expect(reader.core.chapterFinish).toHaveBeenCalledTimes(1);
});

it('counts the rounds of a loop', async () => {
  await open([loop(2, [line('a')]), choice({ on: [] })]);
  recorder.isActive = true;
  await reader.frames(9);
  expect([reader.take(), reader.core.currentSid]).toEqual([['a', 'a'], 'c-3']);
});

it('starts no clip at the choice that ends its own segment', async () => {
  await open();
  const starts = (sid: string, branch: string, end: string) =>
    reader.core.checkVideoIsNeedRecode(sid, branch, 'c-1', end);
  // The node has to be set as well as passed by its sid, because the kind of its main command is
  // read from `current_sq`.
  reader.core.setCurrentSq(reader.core.getCmd('c-3'));
  expect(starts('c-3', 'c-3', 'c-3')).toBe(false);
  reader.core.setCurrentSq(reader.core.getCmd('c-2'));
  // A line that is both branch and end does start a clip, unlike the choice above. In the other
  // two cases branch and sid differ, so only the start c-1 counts: c-1 matches it, c-2 doesn't.
  expect([starts('c-2', 'c-2', 'c-2'), starts('c-1', 'c-2', 'c-2'), starts('c-2', 'c-1', 'c-2')]).toEqual([
    true,
    true,
    false,
  ]);
});
