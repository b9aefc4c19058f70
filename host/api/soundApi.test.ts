import { expect, it } from 'vitest';
import type { Host } from '../Host';
import type { SoundRequest } from '../Machine';
import { soundApi } from './soundApi';

function open() {
  const asked: SoundRequest[] = [];
  const heard: string[] = [];
  const log: string[] = [];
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
  const machine = { sound: { play }, log: (line: string) => log.push(line) };
  return { api: soundApi({ machine } as unknown as Host), asked, heard, log };
}

it('tells the end of a sound that ended by itself, never of one that was stopped or replaced', () => {
  const { api, asked, heard, log } = open();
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
  asked[0].onEnd();
  asked[1].onEnd();
  expect([ended, channel.isActive]).toEqual([[], true]);
  asked[2].onEnd();
  expect([ended, channel.isActive]).toEqual([['whole'], false]);
  play('missing');
  asked[3].onEnd('404');
  expect(ended).toEqual(['whole', 'missing']);
  expect(log).toEqual(["sound missing can't be played: 404"]);
  expect(heard).toEqual(['stop replaced', 'stop stopped']);
});

it('is active while a sound is to be heard, and silent after an empty address', () => {
  const { api, asked, heard } = open();
  const channel = api.SALAudio();
  api.SAL_pauseAudio(channel);
  api.SAL_playAudio(channel, 'a', 3);
  expect([asked[0].volume, asked[0].loop, channel.isActive]).toEqual([1, false, true]);
  api.SAL_pauseAudio(channel);
  expect(channel.isActive).toBe(false);
  api.SAL_resumeAudio(channel);
  api.SAL_resumeAudio(channel);
  api.SAL_setAudioVolume(channel, 0.5);
  api.SAL_playAudio(channel, '', 0);
  expect(channel.isActive).toBe(false);
  expect(heard).toEqual(['pause a', 'resume a', 'volume 0.5', 'stop a']);
  for (const call of [api.SAL_pauseAudio, api.SAL_resumeAudio, api.SAL_stopAudio]) call(undefined);
});
