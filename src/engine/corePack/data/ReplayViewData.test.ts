/*
 * Exercises the backlog with commands built by lineBy or commandOf. Each test starts with a fresh
 * backlog and a quiet story, whose store supplies the values that texts refer to. Shown lines and
 * pulled-in chat messages go in separately and come back joined, so the expected lists pin down
 * order, numbering and what is left out.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { commandOf, endStory, quietStory } from '../../../../tests/kit/views/dispatcher';
import { DataStore } from './DataStore';
import { ReplayViewData } from './ReplayViewData';
import { UploadExData } from './UploadExData';

const { SHOW_TEXT, SHOW_ASIDE } = ScriptCode;

let backlog: ReplayViewData;
let store: DataStore;
beforeEach(() => {
  ({ store } = quietStory());
  backlog = new ReplayViewData();
});
afterEach(endStory);

const lineBy = (roleImageName: string, argv = {}, core = { chapterId: 'c' }) =>
  commandOf(SHOW_TEXT, argv, { roleImageName, core });

it('keeps the last fifty lines with what they need to be shown again', () => {
  const argv = { text: 'raw #V[1]', role_id: 'fox', image_id: 'fox_l', mood_id: 3 };
  for (let at = 0; at < 52; at++) backlog.addReplayItem(`line ${at}`, lineBy('Fox', argv));
  expect([backlog.replayList.length, backlog.replayList[0].text]).toEqual([50, 'line 2']);
  expect(backlog.replayList[49]).toEqual({
    text: 'line 51',
    roleName: 'Fox',
    evt: { code: SHOW_TEXT, argv: { text: 'raw #V[1]', role_id: 'fox', image_id: 'fox_l' } },
    chapterId: 'c',
    number: 52,
  });
});

it('neither keeps nor counts a blank line', () => {
  // The word count sits in a shared instance, so it is compared with its earlier value instead of
  // zero.
  const before = UploadExData.instance.readWordNum;
  for (const text of [undefined, '', ' \n']) backlog.addReplayItem(text, lineBy('Fox'));
  expect([backlog.replayList, UploadExData.instance.readWordNum]).toEqual([[], before]);
});

it('puts earlier messages first, but for those that the reader was told in their own chapter', () => {
  store.setValue(DataStore.VAR, 1, 7);
  const says = (text: string, chapterId = 'chat') => lineBy('Fox', { text }, { chapterId });
  backlog.addReplayItem('Bye', says('Bye', 'before'));
  backlog.addReplayItem('Hello', says('Hello'));
  // Each call puts its message in front, which leaves Day 7, Bye, Hello, Bye. The told Bye from
  // another chapter cancels one message, the newest Bye; the told Hello belongs to the chat's own
  // chapter and cancels nothing.
  for (const text of ['Bye', 'Hello', 'Bye', 'Day #V[1]']) backlog.addHistory(text, says(text), 'chat');
  const texts = () => backlog.getAllData().map(({ text }) => text);
  expect(texts()).toEqual(['Day 7', 'Bye', 'Hello', 'Bye', 'Hello']);
  backlog.clearAllReplayInfo();
  expect(texts()).toEqual([]);
});

it('names the speaker of the last line, only of a dialogue, by the role when the line has no name', () => {
  const getImageNameByImageBeanId = (role: string, bean: string) => `#b[on]${role} ${bean}#b[off]`;
  fakeUpper({ roleList: { getImageNameByImageBeanId } });
  const last = () => [backlog.lastNameWord.name, backlog.lastNameWord.word];
  expect(last()).toEqual(['', '']);
  backlog.addReplayItem('a', lineBy('Fox'));
  expect(last()).toEqual(['Fox', 'a']);
  // An empty name falls through to the role list, and the effect codes around its answer have to
  // be gone.
  backlog.addReplayItem('b', lineBy('', { role_id: 'owl', image_bean_id: 'old' }));
  expect(last()).toEqual(['owl old', 'b']);
  backlog.addReplayItem('c', commandOf(SHOW_ASIDE, {}, { roleImageName: 'Fox' }));
  expect(last()).toEqual(['', 'c']);
});
