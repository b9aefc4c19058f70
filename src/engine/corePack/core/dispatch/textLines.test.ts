/*
 * Runs text commands through the dispatcher and checks what the view is given: text and speaker's
 * name with values filled in from a data store. It also checks what goes into the backlog and when
 * a text releases the voice attached to it. Values come from the story's store unless the
 * command's core brings one of its own. The voice cases count on faked timers, as a dialogue's
 * voice begins with a delay.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { commandOf, dispatcherOf, endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { BaseDataStore } from '../../data/BaseDataStore';
import { DataStore } from '../../data/DataStore';
import { ReplayViewData } from '../../data/ReplayViewData';

const { SHOW_TEXT, SHOW_TEXT_MIDDLE, SHOW_CG, SHOW_ASIDE, CHAT_HISTORY } = ScriptCode;

let store: DataStore;
beforeEach(() => {
  ({ store } = quietStory());
});
afterEach(endStory);

const backlog = () => ReplayViewData.instance.replayList.map(({ text }) => text);

/** A text whose voice, if it has one, hasn't begun. */
function voiced(code: number, text: string, more = {}) {
  // One object is shared by the voice, as `play_finish`, and by the text, as `voiceEventFinish`.
  // What the voice sets is thus seen by the text without any further call.
  const hold = { finish: false };
  const voiceEvent = commandOf(
    ScriptCode.PLAY_VOICE_VL,
    {},
    { voice_url: 'a.mp3', vol: 80, play_finish: hold },
  );
  return commandOf(code, { text }, { text: '', voiceEvent, voiceEventFinish: hold, ...more });
}

it('shows each kind of text with its values, and keeps it in the backlog unless a save is put back', () => {
  store.setValue(DataStore.VAR, 1, 7);
  const shown: string[] = [];
  const show = (event: unknown) => void shown.push((event as { text: string }).text);
  const mgr = dispatcherOf({ show_text: show, show_text_middle: show, show_cg: show, show_aside: show });
  for (const code of [SHOW_TEXT, SHOW_TEXT_MIDDLE, SHOW_CG, SHOW_ASIDE]) {
    // The code is part of the text, so the result shows that each kind reached the view in turn.
    // `#V[1]` is read from the store and becomes 7.
    mgr.run(commandOf(code, { text: `#V[1] foxes, ${code}` }));
    // Run as part of putting a save back: the view gets this text, but the backlog below holds
    // just the four others.
    mgr.run(commandOf(code, { text: 'read' }), true);
  }
  const texts = ['7 foxes, 100', '7 foxes, 111', '7 foxes, 110', '7 foxes, 112'];
  expect(shown).toEqual(texts.flatMap(text => [text, 'read']));
  expect(backlog()).toEqual(texts);
});

it('shows the values of the moment that a preview stands for', () => {
  const buttonDataStore = new BaseDataStore();
  buttonDataStore.restore({ data_ver: 2, dataVar: { 1: 3 } });
  // The core brings its own store, in which variable 1 is 3, and that store is asked instead of
  // the story's.
  const line = commandOf(SHOW_TEXT, { text: '#V[1]' }, { text: '', core: { buttonDataStore } });
  dispatcherOf({ show_text: () => {} }).run(line);
  expect(line.text).toBe('3');
});

it('cuts a long name, and fills in a name anew each time', () => {
  const mgr = dispatcherOf({ show_text: () => {} });
  // Filled in, the name is longer than 15 characters and is cut there: "The great " takes 10,
  // "fox" 3, and " o" the last 2. The first run overwrites `roleImageName` with this result, so
  // the second can find room for "owl" only because the coded name was kept aside.
  const line = commandOf(SHOW_TEXT, { text: 'Hi' }, { roleImageName: 'The great #q[1] of the north' });
  const names = ['fox', 'owl'].map(name => {
    store.setValue(DataStore.QUERYSTR, 1, name);
    mgr.run(line);
    return line.roleImageName;
  });
  expect(names).toEqual(['The great fox o', 'The great owl o']);
});

it('gives a chat its earlier messages with their values', () => {
  const addHistory = vi.fn();
  store.setValue(DataStore.VAR, 1, 7);
  const message = commandOf(CHAT_HISTORY, { text: '#V[1]' }, { text: '' });
  dispatcherOf({ addHistory }).run(message);
  // The text started out empty, so the 7 comes from the script's arguments, filled in before the
  // view gets the message.
  expect(addHistory.mock.calls[0][0].text).toBe('7');
});

describe('the voice of a text', () => {
  const handlers = {
    show_text: () => {},
    show_text_middle: () => {},
    show_aside: () => {},
    clear_diff: vi.fn(),
  };

  it('starts with the text, but after the speech box of a dialogue has come in', () => {
    const play = vi.fn();
    fakeUpper({ audioMgr: { play, stop: vi.fn(), fadeStop: vi.fn(), fadeout: vi.fn() } });
    const mgr = dispatcherOf(handlers);
    // An aside has no speech box to wait for, so its voice is asked for within the same call.
    mgr.run(voiced(SHOW_ASIDE, 'now'));
    expect(play).toHaveBeenCalledTimes(1);
    const line = voiced(SHOW_TEXT, 'later');
    mgr.run(line);
    // A dialogue's voice begins 500 ms after its text. At 499 the count is still 1, from the
    // aside, and the line is still held; one more millisecond starts the voice, which releases the
    // line because auto-play is off.
    vi.advanceTimersByTime(499);
    expect([play.mock.calls.length, line.voiceEventFinish.finish]).toEqual([1, false]);
    vi.advanceTimersByTime(1);
    expect([play.mock.calls.length, line.voiceEventFinish.finish]).toEqual([2, true]);
  });

  it('holds no blank text, but the side commands of an empty line', () => {
    const mgr = dispatcherOf(handlers);
    const blank = voiced(SHOW_TEXT, ' ');
    const carrier = voiced(SHOW_TEXT, '', { isNullShow: true });
    mgr.run(blank);
    mgr.run(carrier);
    // A blank text gives its voice up and is released, whereas the empty line marked `isNullShow`
    // keeps its hold, so what waits on that object goes on waiting.
    expect([blank.voiceEventFinish.finish, carrier.voiceEventFinish.finish]).toEqual([true, false]);
    // An empty line only takes an open choice away.
    expect(handlers.clear_diff).toHaveBeenCalledWith(carrier, false);
    // The empty line itself ends at once although its hold is still closed, and neither text
    // leaves an entry in the backlog.
    expect([carrier.finish, backlog()]).toEqual([true, []]);
  });
});
