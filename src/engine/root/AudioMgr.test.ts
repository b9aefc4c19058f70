/*
 * Plays sounds through a real `AudioMgr` on a staged machine and compares what is heard, as file
 * names with volumes, after a stretch of staged time. A heard volume is the sound's own volume
 * times the channel's level, which is the product of two percentages: 80 * 80 / 10000 = 0.64. The
 * manager listens to `NqCommon` and `PublicWatch`, which outlive a test, so settings and watchers
 * have to be cleared away after each one. Waits of 50 ms give the manager's 33 ms update time to
 * switch a channel to its next sound.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { NqCommon } from '../sal/NqCommon';
import { AudioMgr } from './AudioMgr';
import { PublicWatch } from './PublicWatch';

const { BGM1, VOICE1, VOICE2, SE1 } = AudioMgr;
/** What the volumes of a new reader make of a sound at full volume. */
const USUAL = 0.64;

let stage: Stage;
let audio: AudioMgr;

// The stage has to be open before the manager is made, and `startPlayInitMusic` ends the time in
// which `play` only queues its calls. The numbers are the lengths of the sounds in milliseconds.
beforeEach(async () => {
  stage = await openStage({ sounds: { 'song.mp3': 60_000, 'other.mp3': 60_000, 'hello.mp3': 5000 } });
  audio = new AudioMgr();
  audio.startPlayInitMusic();
});

// Each manager registers its watchers when it is made and never takes them back. Left in place,
// the managers of earlier tests would go on answering notices, and changed settings would shift
// the volumes that the next test expects.
afterEach(() => {
  NqCommon.observer.removeAllWatch();
  PublicWatch.instance.observe.removeAllWatch();
  Object.assign(NqCommon, { volume: 80, musicVolume: 80, isRealPreview: false, isBackStoreView: false });
  NqCommon.muteMusic = false;
  fakeUpper({ fileMap: undefined });
  stage.close();
});

/** What the reader hears, as file names with their volumes. */
const heard = () => stage.machine.sound.heard;

const hide = (hidden: boolean) => PublicWatch.instance.observe.notice('visiblechangelistener', hidden);

// A level has to be louder than 0.05 to be heard: 20 * 25 / 10000 is exactly 0.05 and counts as
// silence, while 22 * 25 / 10000 = 0.055 passes and, at a sound volume of 0.5, gives 0.0275.
it.each([
  ['the volumes of a new reader', {}, false, ['song.mp3 0.32']],
  ['a level that is too low', { volume: 20, musicVolume: 25 }, false, []],
  ['a level that is just heard', { volume: 22, musicVolume: 25 }, false, ['song.mp3 0.0275']],
  ['no music', {}, true, []],
])('follows %s while it plays', async (_name, settings, mute, expected) => {
  audio.play(BGM1, 'http://a/song.mp3', 0.5, true);
  Object.assign(NqCommon, settings);
  NqCommon.muteMusic = mute;
  await stage.frames(2);
  expect(heard()).toEqual(expected);
  // No frame passes between this and the last check, so a changed setting must reach a channel
  // that is already playing at once.
  Object.assign(NqCommon, { volume: 80, musicVolume: 80 });
  NqCommon.muteMusic = false;
  expect(heard()).toEqual(['song.mp3 0.32']);
});

it('keeps what is asked for before there is a stage, unless it is cleared', async () => {
  // This manager gets no `startPlayInitMusic` yet, so its calls wait in a queue. `clear` without a
  // channel empties that queue, which drops the song; the bell is queued afterwards and survives.
  const early = new AudioMgr();
  early.play(BGM1, 'http://a/song.mp3', 1, true);
  early.clear();
  early.play(SE1, '//a/bell.mp3', 1);
  await stage.frames(2);
  expect(heard()).toEqual([]);
  early.startPlayInitMusic();
  await stage.frames(2);
  expect(stage.machine.sound.playing.map(({ url }) => url)).toEqual(['https://a/bell.mp3']);
});

it('lets a track go on that is asked for again, and switches to the newest of several others', async () => {
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  await stage.frames(2);
  const [song] = stage.machine.sound.playing;
  // The same address on the same channel doesn't start over; only the new volume is taken on, 0.5
  // * 0.64 = 0.32.
  audio.play(BGM1, 'http://a/song.mp3', 0.5, true);
  expect(stage.machine.sound.playing).toEqual([song]);
  expect(heard()).toEqual(['song.mp3 0.32']);

  // Both calls come before the next update. The song is current when it is asked for again, so the
  // request for the other piece in between must be forgotten.
  audio.play(BGM1, 'http://a/hello.mp3', 1, true);
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  await stage.wait(50);
  expect(heard()).toEqual([`song.mp3 ${USUAL}`]);

  audio.play(BGM1, 'http://a/hello.mp3', 1, true);
  audio.play(BGM1, 'http://a/other.mp3', 1, true);
  await stage.wait(50);
  expect(heard()).toEqual([`other.mp3 ${USUAL}`]);
});

it('fades in ten steps, and stops what has faded out', async () => {
  audio.play(BGM1, 'http://a/song.mp3', 1, true, false, 1000);
  // Ten steps in 1000 ms take 100 ms each. After 520 ms five of them are done, which makes half of
  // 0.64; the extra 20 ms keep the check clear of the moment of the step itself.
  await stage.wait(520);
  expect(heard()).toEqual(['song.mp3 0.32']);
  await stage.wait(500);
  expect(heard()).toEqual([`song.mp3 ${USUAL}`]);

  audio.fadeStop(BGM1, 2000);
  await stage.wait(1020);
  expect(heard()).toEqual(['song.mp3 0.32']);
  await stage.wait(1000);
  expect([stage.machine.sound.playing, audio.getAudioSrc(BGM1)]).toEqual([[], null]);
});

// The second track is still waiting for its switch when the channel is stopped. `stop` must drop
// it too, or the next update would start it.
it('plays nothing after a track was changed and stopped at once', async () => {
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  audio.play(BGM1, 'http://a/other.mp3', 1, true);
  audio.stop(BGM1);
  await stage.wait(50);
  expect([heard(), audio.getAudioSrc(BGM1)]).toEqual([[], null]);
});

it('rests while the app is hidden; then the music comes back, and a line no longer waits for its voice', async () => {
  const ended = vi.fn();
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  audio.play(VOICE1, 'http://a/hello.mp3', 1, false, true, 0, null, ended);
  await stage.wait(500);
  hide(true);
  expect(heard()).toEqual([]);
  // Longer than the 4.5 seconds that the voice has left: a paused voice doesn't run out, so its
  // callback stays silent. On return the music is resumed, but the voice is ended, which calls
  // back exactly once.
  await stage.wait(9000);
  expect(ended).not.toHaveBeenCalled();

  hide(false);
  await stage.wait(150);
  expect(heard()).toEqual([`song.mp3 ${USUAL}`]);
  expect(ended).toHaveBeenCalledTimes(1);
});

// Only a frame lies between the start and the hiding, so whatever the start still has to do must
// not undo the pause.
it('stays silent when the app is hidden just after a sound has begun', async () => {
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  await stage.frames();
  hide(true);
  await stage.wait(500);
  expect(heard()).toEqual([]);
});

// Fast-forward ends only `VOICE1` and `SE1`; the sound on `VOICE2` plays on. The second notice
// finds the voice already over and must not call back again.
it('cuts voice and effect when fast-forward begins, and tells those who wait for them', async () => {
  const ended = vi.fn();
  audio.play(VOICE1, 'http://a/hello.mp3', 1, false, true, 0, null, ended);
  audio.play(VOICE2, 'http://a/other.mp3', 1);
  audio.play(SE1, 'http://a/song.mp3', 1);
  await stage.frames(2);
  NqCommon.observer.notice('quickSkipStatus', true);
  NqCommon.observer.notice('quickSkipStatus', true);
  expect(ended).toHaveBeenCalledTimes(1);
  expect(heard()).toEqual([`other.mp3 ${USUAL}`]);
});

it('ends everything once the music has faded, and can play again', async () => {
  // With no music on `BGM1` the fade has nothing to finish, so `dispose` isn't reached and the
  // effect plays on. With music the same call ends the effect as well, and the later `play` has to
  // start the update timer anew.
  audio.play(SE1, 'http://a/hello.mp3', 1);
  audio.fadeout(500);
  await stage.wait(600);
  expect(heard()).toEqual([`hello.mp3 ${USUAL}`]);

  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  audio.fadeout(500);
  await stage.wait(600);
  expect([heard(), audio.isActive]).toEqual([[], false]);
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  await stage.frames(2);
  expect(heard()).toEqual([`song.mp3 ${USUAL}`]);
});

// Stopping the channel must cancel the fade together with its callback. Otherwise `dispose` would
// run at 500 ms and cut off the voice that has begun since.
it('a fade that would end everything is over once its music has been taken away', async () => {
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  audio.fadeout(500);
  audio.clear(BGM1);
  audio.play(VOICE1, 'http://a/hello.mp3', 1);
  await stage.wait(600);
  expect(heard()).toEqual([`hello.mp3 ${USUAL}`]);
});

it('plays the next work in a page at the volumes that it begins with', async () => {
  // At 40 the level would be 40 * 80 / 10000 = 0.32. `NqCommon.dispose` brings the usual settings
  // back, and `startPlayInitMusic` reads them again before anything plays.
  NqCommon.setVolume(40);
  audio.dispose();
  NqCommon.dispose();
  audio.startPlayInitMusic();
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  await stage.frames(2);
  expect(heard()).toEqual([`song.mp3 ${USUAL}`]);
});

// Asking for the address that a channel already plays lets it go on, so a piece that has ended
// must no longer count as playing, or the second round would be silent.
it('begins a piece anew that has come to its end', async () => {
  for (let time = 0; time < 2; time++) {
    audio.play(BGM1, 'http://a/hello.mp3', 1);
    await stage.wait(100);
    expect(heard()).toEqual([`hello.mp3 ${USUAL}`]);
    await stage.wait(5000);
    expect(heard()).toEqual([]);
  }
});

it('plays the music of a save, by its address or its key', async () => {
  // The key goes through `getSrc`, which builds the address here; a plain address goes through
  // `findSound`, which hands it back unchanged. A save without music leaves the channel alone.
  fakeUpper({ fileMap: { getSrc: key => `http://a/${key}.mp3`, findSound: src => src } });
  audio.playReadFileAudio(BGM1, null);
  audio.playReadFileAudio(BGM1, { src: 'http://a/song.mp3', volume: 1, loop: true });
  await stage.frames(2);
  expect(audio.getAudioSrc(BGM1)).toEqual({ src: 'http://a/song.mp3', volume: 1, loop: true });
  audio.playReadFileAudio(BGM1, { resId: 'other', volume: 1, loop: true });
  await stage.wait(50);
  expect(heard()).toEqual([`other.mp3 ${USUAL}`]);
});

// A save must hold the volume that was asked for, 0.8, and not the low one that a fade-in has
// reached. During `fadeStop` one sound is still heard, yet the save already counts it as gone.
it('saves the music that the story has asked for, however little of it is heard yet', async () => {
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  await stage.frames(2);
  audio.play(BGM1, 'http://a/other.mp3', 0.8, true, false, 2000);
  const other = { src: 'http://a/other.mp3', volume: 0.8, loop: true };
  expect(audio.getAudioSrc(BGM1)).toEqual(other);
  await stage.wait(300);
  expect(audio.getAudioSrc(BGM1)).toEqual(other);
  audio.fadeStop(BGM1, 1000);
  await stage.wait(300);
  expect([heard().length, audio.getAudioSrc(BGM1)]).toEqual([1, null]);
});

it('carries out what system scenes ask for, with times in seconds', async () => {
  // The text '1.5' becomes 1500 ms, ten steps of 150 ms. Five are done after 760 ms, hence 0.32.
  audio.playCultivateAudio({ key: 'play', type: SE1, url: 'http://a/hello.mp3', volume: 1, time: '1.5' });
  await stage.wait(760);
  expect(heard()).toEqual(['hello.mp3 0.32']);
  audio.playCultivateAudio({ key: 'fadeStop', type: SE1, time: 2 });
  await stage.wait(2020);
  expect(heard()).toEqual([]);
});

it('stays silent in the live preview', async () => {
  NqCommon.isRealPreview = true;
  audio.play(BGM1, 'http://a/song.mp3', 1, true);
  audio.playSysSe('http://a/tap.mp3');
  await stage.frames(2);
  expect([heard(), audio.getAudioSrc(BGM1)]).toEqual([[], null]);
});

it.each([
  ['a sound', 'http://a/song.mp3', false],
  ['a missing sound', 'http://a/gone.mp3', false],
  ['no address', '', false],
  ['the live preview', 'http://a/song.mp3', true],
])('loading ahead ends with %s', async (_name, url, preview) => {
  NqCommon.isRealPreview = preview;
  const answered = vi.fn();
  // The promise isn't awaited, so one that never settles fails the check below instead of holding
  // up the test.
  audio.loadVoice(url).then(answered);
  await stage.frames(2);
  expect(answered).toHaveBeenCalledWith('success');
});
