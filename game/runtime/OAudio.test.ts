import { afterEach, beforeEach, expect, it } from 'vitest';
import { bareGame } from '../../tests/kit/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { DMusic } from '../saves/FrameInfo';
import { OAudio } from './OAudio';

let stage: Stage;
let audio: OAudio;
/** What the host was asked for: "play" with the address, "volume" with the percentage, "stop". */
let heard: () => string[];

beforeEach(async () => {
  stage = await openStage();
  bareGame(stage, { files: { 'audio/bgm/a.mp3': 'a.mp3', 'audio/bgm/b.mp3': 'b.mp3' } });
  audio = new OAudio();
  const recording = stage.record();
  heard = () =>
    recording.take().flatMap(([name, , ...given]) => {
      if (name === 'SAL_playAudio') return [`play ${given[0]} ${percent(given[1])}`];
      if (name === 'SAL_setAudioVolume') return [`volume ${percent(given[0])}`];
      return name === 'SAL_stopAudio' ? ['stop'] : [];
    });
});
afterEach(() => stage.close());

const percent = (volume: unknown) => Math.round(Number(volume) * 100);

it('music goes on when it is asked for again, and gives way to another', () => {
  audio.playBGM('audio/bgm/a.mp3', 50);
  audio.playBGM('audio/bgm/a.mp3', 100);
  audio.playBGM('audio/bgm/b.mp3', 100);
  expect(heard()).toEqual(['play a.mp3 40', 'stop', 'play b.mp3 80']);
});

it('music that is asked for while it fades away comes back', () => {
  audio.playBGM('audio/bgm/a.mp3', 100);
  audio.bgmFade(3);
  audio.update();
  heard();
  audio.playBGM('audio/bgm/a.mp3', 100);
  for (let frame = 0; frame < 3; frame++) audio.update();
  expect(heard()).toEqual(['stop', 'play a.mp3 80']);
});

it('effects are silent at a low setting, sounds of buttons are not', () => {
  audio.setSeVolumeGame(4);
  audio.playSE('hit.mp3', 100);
  audio.playButtonSE('click.mp3', 100);
  audio.setSeVolumeGame(2);
  expect(audio.seV).toBe(0);
  expect(heard()).toEqual(['play click.mp3 4']);
});

it('a fade moves the volume frame by frame and ends a sound that falls silent', () => {
  audio.fadeBGM('audio/bgm/a.mp3', 0, 80, 2);
  audio.update();
  audio.update();
  audio.update();
  expect(heard()).toEqual(['play a.mp3 0', 'volume 32', 'volume 64']);
  audio.bgmFade(2);
  audio.update();
  audio.update();
  expect(heard()).toEqual(['volume 32', 'stop', 'volume 0']);
  audio.playBGM('audio/bgm/a.mp3', 50);
  audio.fadeBGM('', 50, 100, 0);
  expect(heard()).toEqual(['stop', 'play a.mp3 40', 'volume 80']);
});

it('muted sounds start without being heard and come back at the setting', () => {
  audio.silenceAudio(true);
  audio.playBGM('audio/bgm/a.mp3', 50);
  audio.silenceAudio(false);
  expect(heard()).toEqual(['play a.mp3 0', 'volume 80']);
});

it('a save brings back the music at its full volume, the setting counted once', () => {
  const record = {} as DMusic;
  audio.setBgmVolumeGame(30);
  audio.playBGM('audio/bgm/a.mp3', 100);
  audio.saveData(record);
  audio.stopAll();
  heard();
  audio.loadData({ ...record, BGM: 'bgm/a.mp3' });
  expect(heard()).toEqual(['stop', 'play a.mp3 30']);
});

it('a save leaves out what is fading away, and stays without music', () => {
  const record = {} as DMusic;
  const saved = () => {
    audio.saveData(record);
    return [record.BGM, record.BGS];
  };
  audio.playBGM('audio/bgm/a.mp3', 100);
  audio.playBGS('audio/bgm/b.mp3', 100);
  audio.bgmFade(10);
  audio.fadeBGS('', 100, 50, 10);
  audio.update();
  expect(saved()).toEqual(['', 'audio/bgm/b.mp3']);
  audio.stopAll();
  audio.loadData(record);
  expect(saved()).toEqual(['', 'audio/bgm/b.mp3']);
});
