/*
 * Checks when a text that is read at leisure ends: by a tap, by auto-play or by fast-forward, and
 * not before its voice has released it. `textOf` builds a text with a small core that counts the
 * requests for an auto-save, `withVoice` ties a voice to it, and `framesOf` drives `update` until
 * the end. The modes are switches on `NqCommon` that a test sets before it runs the frames.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { CoreType } from '../../../config/CoreType';
import { NqCommon } from '../../../sal/NqCommon';
import type { BaseCore } from '../BaseCore';
import { EventCenter } from '../BustCoreView/EventCenter';
import { PlayVoiceVl } from './PlayVoiceVl';
import { ShowAside } from './ShowAside';
import { ShowCG } from './ShowCG';
import { ShowText } from './ShowText';
import { ShowTextMiddle } from './ShowTextMiddle';
import type { VoicedEvent } from './VoicedEvent';

beforeEach(() => {
  quietStory();
});
afterEach(() => {
  // The switch belongs to the class and not to a test: left on, it could hurry the texts of the
  // next one.
  NqCommon.isQuickSkip = false;
  endStory();
});

const TEXTS = { ShowText, ShowTextMiddle, ShowAside, ShowCG };
const ALL = Object.entries(TEXTS);

/**
 * The text becomes the core's current command, because narrations and illustrations end without a
 * notice when it isn't; the last test takes it away for that.
 */
function textOf(Text: (typeof TEXTS)[keyof typeof TEXTS], text = 'ten chars.', coreType = 1) {
  const core = { coreType, current_cmd: null as unknown, noticeAutoSave: vi.fn() };
  const event: VoicedEvent = new Text({ code: 100, argv: { text } }, core as unknown as BaseCore);
  core.current_cmd = event;
  return { event, core };
}

/**
 * Text and voice share one `play_finish` record, so a release on the voice is seen by the text at
 * once. Without it the text would keep `NO_VOICE`, which is already finished and holds nothing
 * back.
 */
function withVoice(event: VoicedEvent): PlayVoiceVl {
  const voice = new PlayVoiceVl({ code: 303, argv: { url: 'a.mp3' } });
  event.voiceEvent = voice;
  event.voiceEventFinish = voice.play_finish;
  return voice;
}

/** Frames until the text ends; 5000 for one that doesn't. */
function framesOf(event: VoicedEvent): number {
  // The update that ends the text is counted too. The limit lies well above the longest count
  // expected here, 2761.
  let frames = 0;
  while (!event.finish && frames < 5000) {
    event.update();
    frames++;
  }
  return frames;
}

it.each(ALL)('%s can be ended only when its voice releases it, in every round of a loop', (_, Text) => {
  const { event, core } = textOf(Text);
  const voice = withVoice(event);
  for (let round = 1; round <= 2; round++) {
    voice.finish = false;
    event.finish = false;
    // The voice still holds the text, so this end is only remembered in `tempFinsh`; `update`
    // tries it again until the record is released.
    event.finish = true;
    event.update();
    expect([event.finish, core.noticeAutoSave.mock.calls.length]).toEqual([false, round - 1]);

    voice.play_finish.finish = true;
    event.update();
    expect([event.finish, core.noticeAutoSave.mock.calls.length]).toEqual([true, round]);
  }
});

it.each(ALL)('%s ends with its voice under auto-play, however short it is', (_, Text) => {
  NqCommon.bAutoPlayStory = true;
  const { event } = textOf(Text, 'Hi');
  const voice = withVoice(event);
  event.showComplete = true;
  // By its length alone, a text of two characters would be over long before frame 1000.
  for (let frame = 0; frame < 1000; frame++) event.update();
  expect(event.finish).toBe(false);
  voice.play_finish.finish = true;
  expect(framesOf(event)).toBe(1);
});

// Seven rows fit 61 frames plus 9 for each character: 10 characters give 151, and 100 in a chat
// give 961. By the same sum 781 stands for 80 characters, 673 for 68 and 2761 for 300, which is
// where the count of a longer text stops. The empty illustration and the bubble take 81 instead.
it.each([
  ['a line by its length', ShowText, 'ten chars.', CoreType.CHATCORE, 151],
  ['a long line of a half-body scene', ShowText, 'x'.repeat(100), CoreType.HALFCORE, 781],
  ['a long line of a bust scene', ShowText, 'x'.repeat(100), CoreType.BUSTCORE, 673],
  ['a long line of a chat', ShowText, 'x'.repeat(100), CoreType.CHATCORE, 961],
  ['a line without its codes', ShowText, '#c[1,2,3]ten#w[3] chars.', CoreType.CHATCORE, 151],
  ['a long narration', ShowAside, 'x'.repeat(400), CoreType.HALFCORE, 2761],
  ['a narration of three blanks', ShowAside, '   ', CoreType.HALFCORE, 88],
  ['an illustration without a text', ShowCG, '', CoreType.HALFCORE, 81],
  ['a bubble like any other', ShowTextMiddle, 'x'.repeat(100), CoreType.CHATCORE, 81],
])('auto-play ends %s', (_, Text, text, mode, frames) => {
  NqCommon.bAutoPlayStory = true;
  const { event } = textOf(Text, text, mode);
  event.showComplete = true;
  expect(framesOf(event)).toBe(frames);
});

it('auto-play gives a line all its time again in the next round of a loop', () => {
  NqCommon.bAutoPlayStory = true;
  const { event } = textOf(ShowText);
  // 130 of the 151 frames are used up before the line ends and is opened again; a count carried
  // over would end it after 21 more.
  for (let frame = 0; frame < 130; frame++) event.update();
  event.finish = true;
  event.finish = false;
  expect(framesOf(event)).toBe(151);
});

it.each(ALL)('%s stays for two frames more in fast-forward, and tells so once', (_, Text) => {
  const { event } = textOf(Text);
  const hurried = vi.fn();
  event.observer.watch('eventquick', hurried);
  EventCenter.addEventListener('eventquick', hurried);
  NqCommon.isQuickSkip = true;
  // The first of these frames sends the notice, but `skipTime` stands still until the text is
  // shown whole.
  for (let frame = 0; frame < 10; frame++) event.update();
  expect(event.finish).toBe(false);
  event.showComplete = true;
  expect(framesOf(event)).toBe(3);
  // One call comes from the text's own observer and one from `EventCenter`.
  expect(hurried).toHaveBeenCalledTimes(2);
  EventCenter.removeEventListener('eventquick', hurried);

  NqCommon.isSkipRead = true;
  const { event: read } = textOf(Text);
  read.showComplete = true;
  expect(framesOf(read)).toBe(1);
});

it('while a save is put back, fast-forward leaves lines alone', () => {
  NqCommon.isQuickSkip = true;
  const ended = ALL.map(([name, Text]) => {
    const { event } = textOf(Text);
    event.core.isRestoring = true;
    event.showComplete = true;
    return [name, framesOf(event) === 3];
  });
  // Three frames are the usual end in fast-forward; only `ShowText` doesn't end there during a
  // restore.
  expect(Object.fromEntries(ended)).toEqual({
    ShowText: false,
    ShowTextMiddle: true,
    ShowAside: true,
    ShowCG: true,
  });
});

it('narrations and illustrations that the story has left end in silence', () => {
  const told = ALL.map(([name, Text]) => {
    const { event, core } = textOf(Text);
    const finished = vi.fn();
    event.observer.watch('eventfinish', finished);
    core.current_cmd = null;
    event.finish = true;
    return [name, [core.noticeAutoSave.mock.calls.length, finished.mock.calls.length]];
  });
  // In each pair the requests for an auto-save come first, then the "eventfinish" notices.
  expect(Object.fromEntries(told)).toEqual({
    ShowText: [1, 1],
    ShowTextMiddle: [1, 0],
    ShowAside: [0, 0],
    ShowCG: [0, 0],
  });
});
