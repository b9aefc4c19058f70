/*
 * Drives the sound commands against a fake audio manager and checks two results: the arguments
 * that reach `play` or `fadeStop`, and the flags that let the story go on. Music and effects go
 * through the dispatcher, while a line's request for its voice calls `playVoice` directly. The two
 * spies are shared by all cases, so they are cleared before each one, and again inside a case that
 * counts calls twice.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { commandOf, dispatcherOf, endStory, quietStory } from '../../../../../tests/kit/views/dispatcher';
import { NqCommon } from '../../../sal/NqCommon';
import type { PlayVoiceVl } from '../cmdEvent/PlayVoiceVl';
import { playVoice } from './sounds';

const { PLAY_BGM_VL, PLAY_SE_VL, PLAY_VOICE_VL } = ScriptCode;

const play = vi.fn();
const fadeStop = vi.fn();

beforeEach(() => {
  quietStory();
  play.mockClear();
  fadeStop.mockClear();
  fakeUpper({ audioMgr: { play, fadeStop, stop: vi.fn(), fadeout: vi.fn() } });
});
afterEach(endStory);

/**
 * Both addresses are set, so the expected source shows which one a command reads. The volume is
 * divided by 100 on its way to the audio manager: 50 arrives as 0.5.
 */
const sound = (code: number, status: unknown, time = 0) =>
  commandOf(code, {}, { status, time, vol: 50, bgm_url: 'song.mp3', sound_url: 'door.mp3' });

// Only a status that parses to 0 stops a channel. An empty text and a missing status both give
// NaN, so they play.
it.each([
  ['music goes on and loops', PLAY_BGM_VL, '', 0, [0, 'song.mp3', 0.5, true, false, 0]],
  ['music fades in', PLAY_BGM_VL, 1, 2000, [0, 'song.mp3', 0.5, true, false, 2000]],
  ['an effect starts anew', PLAY_SE_VL, undefined, 0, [4, 'door.mp3', 0.5, false, true, 0]],
])('%s', (_name, code, status, time, expected) => {
  const command = sound(code, status, time);
  dispatcherOf().run(command);
  expect(play.mock.calls).toEqual([expected]);
  expect(command.finish).toBe(true);
});

it('stops a channel at status 0, as a number or a text, and never waits for the fade', () => {
  const mgr = dispatcherOf();
  const commands = [sound(PLAY_BGM_VL, 0, 2000), sound(PLAY_SE_VL, '0')];
  for (const command of commands) mgr.run(command);
  expect(fadeStop.mock.calls).toEqual([
    [0, 2000],
    [4, 0],
  ]);
  expect(commands.every(({ finish }) => finish)).toBe(true);
});

it('leaves the sound alone in the live preview and while the story is replayed', () => {
  for (const flag of ['isRealPreview', 'isBackStoreView'] as const) {
    NqCommon[flag] = true;
    for (const code of [PLAY_BGM_VL, PLAY_SE_VL]) dispatcherOf().run(sound(code, 0));
    // Put back inside the loop, so that the second pass tests its own flag alone.
    NqCommon[flag] = false;
  }
  expect([play.mock.calls, fadeStop.mock.calls]).toEqual([[], []]);
});

/**
 * The default is built anew for each call, so a released `play_finish` can't leak into the next
 * voice.
 */
const voiceOf = (voice_url = 'voice.mp3') =>
  commandOf(PLAY_VOICE_VL, {}, { voice_url, vol: 80, play_finish: { finish: false } });

/** The line asks for its voice; answers whether a sound was started and whether the line may end. */
function speak(voice = voiceOf()): [isHeard: boolean, isReleased: boolean] {
  playVoice(dispatcherOf(), voice as unknown as PlayVoiceVl, true);
  expect(voice.finish).toBe(true);
  // Counts earlier calls too, so `play` must be cleared before a second `speak` whose answer
  // matters.
  return [play.mock.calls.length > 0, voice.play_finish.finish];
}

it('lets a line go on as soon as its voice has begun, in auto-play when it has ended', () => {
  expect(speak()).toEqual([true, true]);
  play.mockClear();
  NqCommon.bAutoPlayStory = true;
  const voice = voiceOf();
  expect(speak(voice)).toEqual([true, false]);
  // The eighth argument of `play` is the callback for the end of the voice. Outside auto-play and
  // recordings it is null, because the line was released before the sound began.
  const ended = play.mock.calls[0][7];
  ended();
  expect(voice.play_finish.finish).toBe(true);
});

it('holds no line without a sound: no voice, fast-forward, or the replay of the story', () => {
  expect(speak(voiceOf(''))).toEqual([false, true]);
  NqCommon.isQuickSkip = true;
  expect(speak()).toEqual([false, true]);
  // Fast-forward is tested first in `playVoice` and would hide the branch for the replay.
  NqCommon.isQuickSkip = false;
  NqCommon.isBackStoreView = true;
  expect(speak()).toEqual([false, true]);
});

it('plays a voice of the node only while a save is put back', () => {
  const mgr = dispatcherOf();
  mgr.run(voiceOf());
  expect(play).not.toHaveBeenCalled();
  // The second argument marks a command that is run to put a save back; without it the node leaves
  // its voice to the line.
  mgr.run(voiceOf(), true);
  expect(play).toHaveBeenCalledTimes(1);
});
