/*
 * Checks how the dispatcher offers choices and branches on conditions, using fake views and a fake
 * recorder. Titles are filled from the variable store on each run, a finished choice never reaches
 * the view, and in record mode the recorder's index replaces the condition.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { commandOf, dispatcherOf, endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { NqCommon } from '../../../sal/NqCommon';
import { DataStore } from '../../data/DataStore';
import { NqModel } from '../../NqModel';

const { SHOW_TEXT_DIFF, COMPARE_IF } = ScriptCode;

let store: DataStore;
beforeEach(() => {
  ({ store } = quietStory());
});
afterEach(endStory);

it('offers a choice with the values of each time, and leaves the script as it is', () => {
  const offered: string[] = [];
  const mgr = dispatcherOf({ show_text_diff: ({ data }) => void offered.push(data[0].title!) });
  const options = [{ title: 'Pay #V[1]', sequence_list: [] }];
  const choice = commandOf(SHOW_TEXT_DIFF, { data: options });
  // Runs the same command twice, as a loop would. The second title can only become 'Pay 9' if the
  // first run left `#V[1]` in the script's own options.
  for (const price of [5, 9]) {
    store.setValue(DataStore.VAR, 1, price);
    mgr.run(choice);
  }
  expect([offered, options[0].title]).toEqual([['Pay 5', 'Pay 9'], 'Pay #V[1]']);
});

it('offers nothing that was chosen before', () => {
  const show_text_diff = vi.fn();
  const choice = commandOf(SHOW_TEXT_DIFF, { data: [] });
  // `offerChoice` returns on this flag before it looks at the view.
  choice.finish = true;
  dispatcherOf({ show_text_diff }).run(choice);
  expect(show_text_diff).not.toHaveBeenCalled();
});

it('takes the way that the recorder names, and ends the chapter after the last one', () => {
  NqCommon.model = NqModel.RECORD;
  const calls: string[] = [];
  const getSeleceIndex = vi.fn();
  fakeUpper({ videoMgr: { getSeleceIndex } });
  const core = { chapterFinish: () => calls.push('end') };
  fakeUpper({ coreMgrFun: { getCurrentCore: () => core } });
  const ways = { jumpIf: () => calls.push('if'), jumpElse: () => calls.push('else') };
  // Way 0 takes `jumpIf`, 1 takes `jumpElse`, and -1 finishes the chapter, hence the order else,
  // if, end.
  for (const way of [1, 0, -1]) {
    getSeleceIndex.mockReturnValue(way);
    dispatcherOf().run(commandOf(COMPARE_IF, {}, ways));
  }
  expect(calls).toEqual(['else', 'if', 'end']);
  expect(getSeleceIndex).toHaveBeenCalledWith({ sid: 'n', canChoose: [0, 1] });
});
