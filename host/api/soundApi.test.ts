/*
 * Drives sound channels through the sound calls, with a player that makes no sound. Each request
 * to play is kept in `asked`, and the tests themselves call its `onStart` and `onEnd` to act out
 * what a real player would report. Commands to a playing sound are noted in `heard`. Time comes
 * from the machine's clock and moves only when `until` runs it, so waiting costs no real time.
 */
import { expect, it } from 'vitest';
import type { Host } from '../Host';
import type { SoundRequest } from '../Machine';
import { NodeMachine } from '../node/NodeMachine';
import { soundApi } from './soundApi';

function open() {
  const machine = new NodeMachine();
  const asked: SoundRequest[] = [];
  const heard: string[] = [];
  const play = (request: SoundRequest) => {
    asked.push(request);
    const note = (what: string) => () => heard.push(`${what} ${request.url}`);
    return {
      pause: note('pause'),
      resume: note('resume'),
      stop: note('stop'),
      setVolume: (volume: number) => heard.push(`volume ${volume}`),
    };
  };
  // Only the sound is replaced; the clock and the network events stay those of NodeMachine.
  Object.assign(machine, { sound: { play } });
  /** Lets the clock run to a moment, in milliseconds since the beginning. */
  const until = (time: number) => {
    while (machine.clock.now() < time) {
      // Fires timers until none is left to fire, and only then draws the next frame.
      while (machine.clock.fireTimer());
      machine.clock.drawFrame();
    }
  };
  return { api: soundApi({ machine } as unknown as Host), asked, heard, machine, until };
}

it('tells the end of a sound that ended by itself, never of one that was stopped or replaced', () => {
  const { api, asked, heard } = open();
  const channel = api.SALAudio();
  const ended: string[] = [];
  const play = (url: string) =>
    api.SAL_playAudio(channel, url, 1, false, null, () => {
      ended.push(url);
    });
  play('replaced');
  play('stopped');
  api.SAL_stopAudio(channel);
  play('whole');
  // Late reports of the replaced and the stopped sound must not end the third one, which now holds
  // the channel.
  asked[0].onEnd();
  asked[1].onEnd();
  expect([ended, channel.isActive]).toEqual([[], true]);
  asked[2].onEnd();
  expect([ended, channel.isActive]).toEqual([['whole'], false]);
  expect(heard).toEqual(['stop replaced', 'stop stopped']);
});

it('is active while a sound is to be heard, and silent after an empty address', () => {
  const { api, asked, heard } = open();
  const channel = api.SALAudio();
  api.SAL_pauseAudio(channel);
  // A volume of 3 is cut to 1, and the pause before this call has no lasting effect on the new
  // sound.
  api.SAL_playAudio(channel, 'a', 3);
  expect([asked[0].volume, asked[0].loop, channel.isActive]).toEqual([1, false, true]);
  api.SAL_pauseAudio(channel);
  expect(channel.isActive).toBe(false);
  api.SAL_resumeAudio(channel);
  // Resuming a sound that already plays passes nothing on, so 'resume a' is noted once.
  api.SAL_resumeAudio(channel);
  api.SAL_setAudioVolume(channel, 0.5);
  api.SAL_playAudio(channel, '', 0);
  expect(channel.isActive).toBe(false);
  expect(heard).toEqual(['pause a', 'resume a', 'volume 0.5', 'stop a']);
  for (const call of [api.SAL_pauseAudio, api.SAL_resumeAudio, api.SAL_stopAudio]) call(undefined);
});

it('asks again for what got lost, with growing pauses and as soon as the network is back', () => {
  const { api, asked, heard, machine, until } = open();
  const channel = api.SALAudio();
  const ended: string[] = [];
  api.SAL_playAudio(channel, 'song', 1, true, null, () => ended.push('song'));
  const asks: number[] = [];
  // The gaps grow from 1100 to 2100 to 4100 milliseconds, and each brings exactly one more request
  // after the loss before it.
  for (const time of [0, 1100, 3200, 7300]) {
    until(time);
    asks.push(asked.length);
    asked.at(-1)!.onEnd('lost');
    expect(channel.isActive).toBe(false);
  }
  expect(asks).toEqual([1, 2, 3, 4]);
  api.SAL_setAudioVolume(channel, 0.5);
  api.SAL_pauseAudio(channel);
  // The first event asks again at once, although the channel is paused; the second finds a request
  // under way and adds none. The new sound takes over the volume set meanwhile and is paused.
  machine.goOnline();
  machine.goOnline();
  expect([asked.length, asked[4].volume, heard.at(-1)]).toEqual([5, 0.5, 'pause song']);
  api.SAL_resumeAudio(channel);
  asked[4].onStart();
  expect([channel.isActive, ended]).toEqual([true, []]);

  asked[4].onEnd('broken off');
  // A new sound takes the place of the awaited retry, and stopping drops its own retry, so neither
  // the network nor a minute of time brings a further request.
  api.SAL_playAudio(channel, 'other', 1, true);
  asked[5].onEnd('lost');
  api.SAL_stopAudio(channel);
  machine.goOnline();
  until(60_000);
  expect(asked.map(({ url }) => url)).toEqual([...Array(5).fill('song'), 'other']);
});

it('keeps silent what comes later than it was wanted for, and tells the end', () => {
  const { api, asked, heard, until } = open();
  const ended: string[] = [];
  // Each address gets a channel of its own, so that they don't replace each other; each is wanted
  // for 500 milliseconds.
  const play = (url: string) =>
    api.SAL_playAudio(api.SALAudio(), url, 1, false, null, () => ended.push(url), 500);
  for (const url of ['early', 'late', 'lost']) play(url);
  until(400);
  asked[0].onStart();
  asked[2].onEnd('lost');
  until(2000);
  // The early one started at 400 and goes on. The late one is stopped and told as ended, and the
  // lost one ends without a second request.
  expect([ended, heard, asked.length]).toEqual([['late', 'lost'], ['stop late'], 3]);
  // A start after the end was told changes nothing: 'late' isn't reported twice.
  asked[1].onStart();
  asked[0].onEnd();
  expect(ended).toEqual(['late', 'lost', 'early']);
});
