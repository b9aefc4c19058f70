/*
 * Checks the flags, callbacks, frame count and copies of the base command. The events are made
 * directly, mostly without a core, and the tests set flags or count frames by hand as a node and a
 * view would. Auto-play is a static switch shared by the whole program, so it's turned on before
 * each test and off after it, and the fake file map is taken away again.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { NqCommon } from '../../../sal/NqCommon';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

const command = (core?: Partial<BaseCore>) =>
  new BaseEvent({ code: 100, argv: { text: 'Hi', list: [1] } }, core as BaseCore);

beforeEach(() => {
  NqCommon.bAutoPlayStory = true;
});
afterEach(() => {
  NqCommon.bAutoPlayStory = false;
  fakeUpper({ fileMap: undefined });
});

it('tells that it is shown before it finishes, and those who wait for the finish only once', () => {
  const event = command();
  const calls: string[] = [];
  event.setCompleteCallBack(() => calls.push(`single ${event.finish}`));
  event.addCompleteCallBack(() => calls.push('shown'));
  event.addFinishCallBack(() => calls.push(`finish ${event.finish}`));

  // Storing false still marks the command shown, and the callbacks run before the flag is stored.
  // That's why both entries in `calls` read false, also the finish one that follows from storing
  // true.
  event.finish = false;
  expect([event.showComplete, event.finish]).toEqual([true, false]);
  event.finish = true;
  event.setFinish();
  expect(calls).toEqual(['single false', 'shown', 'finish false']);
  // Finish callbacks are dropped after one run, but the two completion callbacks run again here: 3
  // entries become 5.
  event.showComplete = true;
  expect(calls.length).toBe(5);
});

it('marks itself finished in silence when a saved place is put back', () => {
  const event = command();
  const shown = vi.fn();
  event.addCompleteCallBack(shown);
  event.restoreFinish = true;
  expect([event.finish, event.showComplete, shown.mock.calls.length]).toEqual([true, false, 0]);
});

it('a callback that removes itself makes the next one be passed over once', () => {
  const event = command();
  const calls: string[] = [];
  // With first, second, third in the list, removing the first moves the second to place 0 while
  // the loop goes on to place 1, the third. The next pass finds both.
  const first = () => {
    calls.push('first');
    event.removeCompleteCallBack(first);
  };
  event.addCompleteCallBack(first);
  for (const name of ['second', 'third']) event.addCompleteCallBack(() => calls.push(name));
  event.showComplete = true;
  event.showComplete = true;
  expect(calls).toEqual(['first', 'third', 'second', 'third']);
  // Naming none takes the last, "third". `first` is no longer in the list, so the next call takes
  // "second", and the empty list is dropped.
  event.removeCompleteCallBack();
  event.removeCompleteCallBack(first);
  expect(event.completeCallBacks).toBeUndefined();
  event.removeCompleteCallBack();
});

// The count must exceed the limit: 9 * 10 + 60 = 150 gives frame 151, and 80 without text gives
// 81.
it.each([
  ['ten characters, from the first frame on', 10, false, 151],
  ['no text, once it is shown', 0, true, 81],
])('auto-play ends a command of %s', (_, characters, isShown, frames) => {
  const event = command();
  const playUntil = (end: number) => {
    let frame = 0;
    while (!event.finish && frame < end) {
      event.autoSkip(false, characters);
      frame++;
    }
    return frame;
  };
  if (isShown) {
    // These 200 frames count nothing, for without text the count waits until everything is on
    // show.
    playUntil(200);
    event.showComplete = true;
  }
  playUntil(50);
  NqCommon.bAutoPlayStory = false;
  // A pause keeps the count: 50 frames before it and 101 after it make 151.
  playUntil(500);
  NqCommon.bAutoPlayStory = true;
  expect(50 + playUntil(500)).toBe(frames);
});

it('asks for pictures in the size of the mode', () => {
  fakeUpper({ fileMap: { getSrc: (id, mood, size) => `${id}/${mood}/${size}` } });
  const sizes = [1, 2, 3, 4, 5, 6].map(coreType => command({ coreType }).getSrc('fox', 2));
  expect(sizes).toEqual(['f', 'l', 'm', 'f', undefined, undefined].map(size => `fox/2/${size}`));
  expect(command().getSrc('fox', 2)).toBe('fox/2/undefined');
});

it('lists what to fetch, and keeps nothing of an empty address', () => {
  const event = command();
  event.pushAssets('');
  expect(event.assets).toBeUndefined();
  event.pushAssets('a.png');
  event.pushAssets('b.mp3', 'sound');
  expect(event.assets).toEqual([
    { type: 'img', value: 'a.png' },
    { type: 'sound', value: 'b.mp3' },
  ]);
});

it('asks for a save unless it is run again, and gives its record as a copy', () => {
  const noticeAutoSave = vi.fn();
  const event = command({ noticeAutoSave });
  event.setIsRead(true);
  event.noticeAutoSave();
  expect(noticeAutoSave).not.toHaveBeenCalled();
  event.setIsRead(false);
  event.noticeAutoSave();
  expect(noticeAutoSave).toHaveBeenCalledOnce();
  const record = event.save();
  record.argv.list.push(2);
  expect(event.save()).toEqual({ code: 100, argv: { text: 'Hi', list: [1] } });
});
