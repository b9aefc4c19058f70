import type { DMusic } from '../saves/FrameInfo';
import { AudioChannel } from './AudioChannel';
import { fileListFato, isSameFile } from './files';
import { rt } from './globals';
import { int } from './int';
import { keepText, storedText } from './keepText';

/** Settings of this value or less are silence. */
const SILENT_SETTING = 2;
/** Below this setting no effects are played at all. */
const QUIETEST_EFFECTS = 5;
const FADE_FRAMES = 120;
/** Of tracks whose own volume nobody has noted. */
const USUAL_VOLUME = 80;
/** Under this key the device keeps the reader's settings, for all works. */
const SETTINGS = 'volumes';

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
  /** The reader has made settings on this device. */
  private _hasSettings = false;

  constructor() {
    const kept = storedText(SETTINGS).split(',').map(Number);
    const channels = this._channels();
    if (kept.length !== channels.length || !kept.every(isSetting)) return;
    this._hasSettings = true;
    for (const [at, channel] of channels.entries()) channel.setting = kept[at];
  }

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

  /** Whether this piece is what the reader hears. */
  playsBGM(path: string): boolean {
    return isSameFile(path, this._bgmPath) && !this._bgm.isLeaving && !this._bgm.isOver;
  }

  private _playsBGS(path: string): boolean {
    return isSameFile(path, this._bgsPath) && !this._bgs.isLeaving && !this._bgs.isOver;
  }

  /** What plays already goes on; what is fading away begins anew. */
  playBGM(path: string, volume: number): void {
    if (!path || this.playsBGM(path)) return;
    this.stopBGM();
    this._bgmPath = path;
    this.currentBgmPath = path;
    this._bgm.play(fileListFato(path), volume, true);
  }

  /** What plays goes on when the work lacks the new sound. */
  playBGS(path: string, volume: number): void {
    if (!path || this._playsBGS(path)) return;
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

  /**
   * Starts a sound, or takes what plays when there's no path, and moves its volume from one value to another. Music and
   * ambience that are asked for while they play go on from the volume that they have.
   */
  fadeBGM(path: string, start: number, end: number, frames = FADE_FRAMES): void {
    const from = path && this.playsBGM(path) ? this._bgm.volume : start;
    this.playBGM(path, start);
    this._bgm.fade(from, end, frames, () => this.stopBGM());
  }

  fadeBGS(path: string, start: number, end: number, frames = FADE_FRAMES): void {
    const from = path && this._playsBGS(path) ? this._bgs.volume : start;
    this.playBGS(path, start);
    this._bgs.fade(from, end, frames, () => this.stopBGS());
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
    this._bgs.resume(this._bgsPath !== '');
    this._bgm.resume(this._bgmPath !== '');
  }

  /** Sounds that start later are silent, too. */
  silenceAudio(muted: boolean): void {
    rt.silence = muted;
    for (const channel of this._channels()) channel.applyVolume();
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
    channel.applyVolume();
    this._hasSettings = true;
  }

  /** The settings hold for later runs, too. */
  keepSettings(): void {
    if (this._hasSettings)
      keepText(
        SETTINGS,
        this._channels()
          .map(({ setting }) => setting)
          .join(),
      );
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
    if (record.BGM) record.BGMTrack = this._bgm.goal;
    if (record.BGS) record.BGSTrack = this._bgs.goal;
  }

  /** Older versions kept the reader's settings in saves alone: they hold until he makes others. */
  loadData(record: DMusic): void {
    if (!this._hasSettings) {
      for (const [channel, setting] of [
        [this._bgm, int(record.BGMV)],
        [this._bgs, int(record.BGSV)],
      ] as const)
        if (isSetting(setting)) channel.setting = setting;
    }
    const music = record.BGM ?? '';
    const isWhole = !music || music.toLowerCase().includes('audio/');
    this.playBGM(isWhole ? music : `audio/${music}`, record.BGMTrack ?? USUAL_VOLUME);
    this.playBGS(record.BGS, record.BGSTrack ?? USUAL_VOLUME);
    this.stopVoice();
  }

  dispose(): void {
    for (const channel of this._channels()) channel.dispose();
  }

  private _channels(): AudioChannel[] {
    return [this._se, this._voice, this._bgs, this._bgm];
  }
}

const isSetting = (value: number) => value >= 0 && value <= 100;
