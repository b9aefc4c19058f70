import { afterEach, beforeEach, expect, it } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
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

it('a track keeps its own volume whatever the reader sets, and when sound comes back', () => {
  audio.silenceAudio(true);
  audio.playBGM('audio/bgm/a.mp3', 50);
  audio.silenceAudio(false);
  audio.setBgmVolumeGame(60);
  expect(heard()).toEqual(['play a.mp3 0', 'volume 40', 'volume 30']);
});

it('music that is asked for under another spelling goes on, also with a rising volume', () => {
  audio.playBGM('Audio/BGM/a.mp3', 50);
  audio.playBGM('audio/bgm/A.mp3', 80);
  audio.fadeBGM('audio\\bgm\\a.mp3', 0, 100, 2);
  audio.update();
  expect(heard()).toEqual(['play a.mp3 40', 'volume 60']);
});

it('a hidden player starts nothing that repeats; it is heard when the player is back', () => {
  audio.pauseBgAudio();
  audio.playBGM('audio/bgm/a.mp3', 100);
  expect(stage.machine.sound.playing[0].paused).toBe(true);
  audio.resumeBgAudio();
  audio.playBGS('audio/bgm/b.mp3', 100);
  expect(stage.machine.sound.playing.map(({ paused }) => paused)).toEqual([false, false]);
});

it('a save brings back music and ambience as loud as they were', () => {
  const record = {} as DMusic;
  audio.setBgmVolumeGame(50);
  audio.setBGSVolumeGame(50);
  audio.playBGM('audio/bgm/a.mp3', 100);
  audio.fadeBGS('audio/bgm/b.mp3', 0, 60, 9);
  audio.saveData(record);
  audio.stopAll();
  heard();
  audio.loadData({ ...record, BGM: 'bgm/a.mp3' });
  expect(heard()).toEqual(['stop', 'play a.mp3 50', 'play b.mp3 30']);
});

it("the reader's settings hold in later runs; those of older versions stand in their saves", () => {
  const old = { BGM: 'audio/bgm/a.mp3', BGMV: 50, BGS: 'audio/bgm/b.mp3', BGSV: 0 } as DMusic;
  audio.loadData(old);
  expect([audio.bgmV, audio.bgsV, audio.seV]).toEqual([50, 0, 80]);
  expect(heard()).toEqual(['play a.mp3 40', 'play b.mp3 0']);
  audio.setSeVolumeGame(30);
  audio.setBGSVolumeGame(70);
  audio.keepSettings();
  audio = new OAudio();
  audio.loadData(old);
  expect([audio.bgmV, audio.bgsV, audio.seV]).toEqual([50, 70, 30]);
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
