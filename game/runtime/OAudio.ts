import type { DMusic } from '../saves/FrameInfo';
import { AudioChannel } from './AudioChannel';
import { fileListFato } from './files';
import { rt } from './globals';

/** Settings of this value or less are silence. */
const SILENT_SETTING = 2;
/** Below this setting no effects are played at all. */
const QUIETEST_EFFECTS = 5;
const FADE_FRAMES = 120;

/** Music, ambience, effects and voices, each with the reader's own volume, and the sounds of buttons. */
export class OAudio {
  private readonly _bgm = new AudioChannel(0);
  private readonly _bgs = new AudioChannel(3);
  private readonly _se = new AudioChannel(1);
  private readonly _voice = new AudioChannel(2);
  private readonly _button = new AudioChannel(1);
  /** Work paths of what repeats; empty once stopped. */
  private _bgmPath = '';
  private _bgsPath = '';
  /** The music that was started last, also when it has been stopped. */
  currentBgmPath = '';

  /** The reader's settings, 0 to 100. */
  get bgmV(): number {
    return this._bgm.setting;
  }
  get bgsV(): number {
    return this._bgs.setting;
  }
  get seV(): number {
    return this._se.setting;
  }
  get voiceV(): number {
    return this._voice.setting;
  }

  /** Of the music by itself, 0 to 100; while it fades, the one that it fades to. */
  get currentBGMVolume(): number {
    return this._bgm.goal;
  }

  /** What plays already goes on; what is fading away begins anew. */
  playBGM(path: string, volume: number): void {
    if (!path || (path === this._bgmPath && !this._bgm.isLeaving)) return;
    this.stopBGM();
    this._bgmPath = path;
    this.currentBgmPath = path;
    this._bgm.play(fileListFato(path), volume, true);
  }

  /** What plays goes on when the work lacks the new sound. */
  playBGS(path: string, volume: number): void {
    if (!path || (path === this._bgsPath && !this._bgs.isLeaving)) return;
    this._bgsPath = path;
    this._bgs.play(fileListFato(path), volume, true);
  }

  playSE(address: string, volume: number): void {
    if (address && this.seV >= QUIETEST_EFFECTS) this._se.play(address, volume);
  }

  playVoice(address: string, volume: number): void {
    if (address) this._voice.play(address, volume);
  }

  playButtonSE(address: string, volume: number): void {
    this._button.setting = this.seV;
    this._button.play(address, volume);
  }

  /** Starts a sound, or takes what plays when there's no path, and moves its volume from one value to another. */
  fadeBGM(path: string, start: number, end: number, frames = FADE_FRAMES): void {
    this.playBGM(path, start);
    this._bgm.fade(start, end, frames, () => this.stopBGM());
  }

  fadeBGS(path: string, start: number, end: number, frames = FADE_FRAMES): void {
    this.playBGS(path, start);
    this._bgs.fade(start, end, frames, () => this.stopBGS());
  }

  fadeSE(address: string, start: number, end: number, frames = FADE_FRAMES): void {
    this.playSE(address, start);
    this._se.fade(start, end, frames, () => {
      this.stopSE();
      this._se.endFade();
    });
  }

  fadeVoice(address: string, start: number, end: number, frames = FADE_FRAMES): void {
    this.playVoice(address, start);
    this._voice.fade(start, end, Math.max(0, frames), () => this.stopVoice());
  }

  bgmFade(frames = FADE_FRAMES): void {
    this.fadeBGM('', this._bgm.volume, 0, frames);
  }

  bgsFade(frames = FADE_FRAMES): void {
    this.fadeBGS('', this._bgs.volume, 0, frames);
  }

  seFade(frames = FADE_FRAMES): void {
    this.fadeSE('', this._se.volume, 0, frames);
  }

  voiceFade(frames = FADE_FRAMES): void {
    this.fadeVoice('', this._voice.volume, 0, frames);
  }

  fadeAll(frames = 60): void {
    this.voiceFade(frames);
    this.seFade(frames);
    this.bgsFade(frames);
    this.bgmFade(frames);
  }

  stopBGM(): void {
    this._bgm.stop();
    this._bgmPath = '';
  }

  stopBGS(): void {
    this._bgs.stop();
    this._bgsPath = '';
  }

  stopSE(): void {
    this._se.stop();
  }

  stopVoice(): void {
    this._voice.stop();
  }

  stopAll(): void {
    this.stopBGM();
    this.stopSE();
    this.stopBGS();
    this.stopVoice();
  }

  pauseBgAudio(): void {
    this._bgs.pause();
    this._bgm.pause();
  }

  resumeBgAudio(): void {
    if (this._bgsPath) this._bgs.resume();
    if (this._bgmPath) this._bgm.resume();
  }

  /** Sounds that start later are silent, too. */
  silenceAudio(muted: boolean): void {
    rt.silence = muted;
    for (const channel of this._channels()) channel.applySetting();
  }

  setBgmVolumeGame(value: number): void {
    this._set(this._bgm, value);
  }

  setBGSVolumeGame(value: number): void {
    this._set(this._bgs, value);
  }

  setSeVolumeGame(value: number): void {
    this._set(this._se, value);
  }

  setVoiceVolumeGame(value: number): void {
    this._set(this._voice, value);
  }

  private _set(channel: AudioChannel, value: number): void {
    channel.setting = value <= SILENT_SETTING ? 0 : value;
    channel.applySetting();
  }

  /** One frame of the fades. */
  update(): void {
    for (const channel of this._channels()) channel.update();
  }

  /** What is fading away has gone by the time of a load. */
  saveData(record: DMusic): void {
    record.BGM = this._bgm.isLeaving ? '' : this._bgmPath;
    record.BGMV = this.bgmV;
    record.BGS = this._bgs.isLeaving ? '' : this._bgsPath;
    record.BGSV = this.bgsV;
  }

  /** Records hold the reader's settings, not the volume of the track: it plays at its full one. */
  loadData(record: DMusic): void {
    const music = record.BGM ?? '';
    const isWhole = !music || music.toLowerCase().includes('audio/');
    this.playBGM(isWhole ? music : `audio/${music}`, 100);
    this.playBGS(record.BGS, 100);
    this.stopVoice();
  }

  dispose(): void {
    for (const channel of this._channels()) channel.dispose();
  }

  private _channels(): AudioChannel[] {
    return [this._se, this._voice, this._bgs, this._bgm];
  }
}
