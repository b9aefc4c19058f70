/*
 * Runs StrSplit once on a fresh store for each case, then checks the list it stores and that it
 * finishes within init.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type FreshStore, freshStore } from '../../../../../tests/kit/freshStore';
import type { StoryValue } from '../../data/storyValues';
import { StrSplit } from './StrSplit';

let story: FreshStore;
beforeEach(() => {
  story = freshStore();
});
afterEach(() => vi.unstubAllGlobals());

// The JSON text is cut, so brackets and quotes stay on the outer pieces: [1,2,3] with howmany 2
// gives '[1' and '2'. A howmany of 0 sets no limit.
it.each([
  ['a text, with its quotes', 'a,b,c', {}, ['"a', 'b', 'c"']],
  ['a list, up to so many pieces', [1, 2, 3], { howmany: 2 }, ['[1', '2']],
  ['nothing where the separator is missing', 12, { howmany: 0 }, ['12']],
  ['nothing of a value that isn’t there', 1, { target: 'nowhere' }, []],
])('cuts %s', (_, value, more, pieces) => {
  story.store.setVal('root.list-1', value as StoryValue);
  const argv = { target: 'root.list-1', separator: ',', result: 'root.list-2', ...more };
  const split = new StrSplit({ code: 6049, argv });
  split.init();
  expect([story.store.getVal('root.list-2'), split.finish]).toEqual([pieces, true]);
});
