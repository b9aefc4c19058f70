import { NqModel } from '../corePack/NqModel';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import { type AudioItem, LAudioSource } from './LAudioSource';
import { takeUpMutes } from './mutedSounds';
import { PublicWatch } from './PublicWatch';

type Callback = (() => void) | null;

/** Music as saves keep it; old ones name it by its resource key. */
export type SavedMusic = Pick<AudioItem, 'volume' | 'loop'> & { src?: string; resId?: string };

/** What a system scene wants to hear; times in seconds, as numbers or texts. */
export interface SceneSound {
  key: string;
  type: number;
  time?: number | string;
  url?: string;
  volume?: number;
  loop?: boolean;
  resetPlay?: boolean;
}

/** Milliseconds between two looks at what the channels are to play. */
const UPDATE_INTERVAL = 33;
/** After so many milliseconds the moment of an effect is over: it would only startle. */
const EFFECT_PATIENCE = 500;
/** Settings are percentages, and two of them make a volume. */
const FULL_VOLUME = 100 * 100;

/** The story's music, voices and effects: six channels, which follow the reader's volumes. */
export class AudioMgr {
  static readonly BGM1 = 0;
  static readonly BGM2 = 1;
  static readonly VOICE1 = 2;
  static readonly VOICE2 = 3;
  static readonly SE1 = 4;
  static readonly SE2 = 5;
  private static _instance?: AudioMgr;

  readonly audioList = Array.from(
    { length: 6 },
    (_, type) => new LAudioSource(false, type >= AudioMgr.SE1 ? EFFECT_PATIENCE : undefined),
  );
  /** Taps and other sounds of the user interface. */
  readonly systemAudio = new LAudioSource(SALInterface.SAL_isMobile(), EFFECT_PATIENCE);
  optionVolume = 0;
  /** What is no louder than this isn't heard at all. */
  readonly stillVolume = 0.05;
  private readonly _preloadAudio = new LAudioSource();
  /** Sounds that were asked for before there was a stage; none once there is one. */
  private _initStack: (() => void)[] | null = [];
  private _timer: number | null = null;

  static getInstance(): AudioMgr {
    AudioMgr._instance ??= new AudioMgr();
    return AudioMgr._instance;
  }

  constructor() {
    this.hendler();
    const { observer } = NqCommon;
    for (const name of ['volume', 'musicVolume', 'effectVolume', 'voiceVolume']) {
      observer.watch(name, this.hendler, this);
    }
    observer.watch('quickSkipStatus', this.handleQuickSkip, this);
    PublicWatch.instance.watchVisibleChangeListener(hidden => this._changeVisible(hidden));
  }

  /** Gives all channels the volumes that the reader has set. */
  hendler(): void {
    const { volume, musicVolume, voiceVolume, effectVolume } = NqCommon;
    const level = (setting: number, isMute: boolean) => {
      const part = (setting * volume) / FULL_VOLUME;
      return isMute || part <= this.stillVolume ? 0 : part;
    };
    const music = level(musicVolume, NqCommon.muteMusic);
    const voice = level(voiceVolume, NqCommon.muteVoice);
    const effect = level(effectVolume, NqCommon.muteEffect);
    const levels = [music, music, voice, voice, effect, effect];
    this.audioList.forEach((channel, type) => {
      channel.volume = levels[type];
    });
    this.optionVolume = effect;
  }

  /**
   * Plays a sound on a channel. One that plays there already goes on, unless `resetPlay` is set. With a `time` in
   * milliseconds it fades in, and nobody is told of its end.
   */
  play(
    type: number,
    src: string,
    volume: number,
    loop = false,
    resetPlay = false,
    time = 0,
    startCallback: Callback = null,
    endCallback: Callback = null,
  ): void {
    // The live preview is silent.
    if (NqCommon.isRealPreview) return;
    if (this._initStack) {
      this._initStack.push(() =>
        this.play(type, src, volume, loop, resetPlay, time, startCallback, endCallback),
      );
      return;
    }
    if (!src) {
      endCallback?.();
      return;
    }
    if (NqCommon.isRealView) return;
    this._timer ??= SALInterface.SAL_setInterval(() => this.update(), UPDATE_INTERVAL);
    const channel = this.audioList[type];
    // It may still be paused from the time when the app was hidden.
    channel.resume();
    if (!time) {
      channel.play(src, volume, loop, resetPlay, startCallback, endCallback);
      return;
    }
    channel.play(src, 0, loop, resetPlay, startCallback);
    channel.setCurAudioVolume(0);
    channel.fade(volume, time);
  }

  /** Fades a channel to silence within `time` milliseconds, and stops it. */
  fadeStop(type: number, time: number): void {
    if (!time) {
      this.stop(type);
      return;
    }
    this.audioList[type].fade(0, time, () => {
      this.stop(type);
      if (type === AudioMgr.BGM1) NqCommon.setMusicVolume(NqCommon.musicVolume);
      else if (type === AudioMgr.SE1) NqCommon.setVoiceVolume(NqCommon.voiceVolume);
    });
  }

  stop(type: number): void {
    this.audioList[type].stop();
  }

  /** Stops a channel, or all of them together with what still waits for the stage. */
  clear(type?: number): void {
    if (type !== undefined) {
      this.stop(type);
      return;
    }
    for (const channel of this.audioList) channel.stop();
    if (this._initStack) this._initStack = [];
  }

  /** Fades the music away and then ends everything; milliseconds. Without music nothing ends. */
  fadeout(time: number): void {
    if (!time) {
      this.dispose();
      return;
    }
    this.audioList[AudioMgr.BGM1].fade(0, time, () => this.dispose());
    this.audioList[AudioMgr.BGM2].fade(0, time);
  }

  /** Silences all channels; the next sound wakes them again. */
  dispose(): void {
    if (this._timer !== null) SALInterface.SAL_clearInterval(this._timer);
    this._timer = null;
    for (const channel of this.audioList) channel.dispose();
  }

  pause(type: number, isNow?: boolean): void {
    this.audioList[type].pause(isNow);
    this.systemAudio.pause(isNow);
  }

  resume(type: number, isNow?: boolean): void {
    this.audioList[type].resume(isNow);
    this.systemAudio.resume(isNow);
  }

  /** Pauses all channels. */
  stopAll(): void {
    for (const channel of this.audioList) channel.pause();
  }

  /** What a channel plays, for a save: music that is still coming in counts as there, and what fades out as gone. */
  getAudioSrc(type: number): AudioItem | null {
    return this.audioList[type].lasting;
  }

  /** Plays saved music, always on the music's channel. */
  playReadFileAudio(_type: number, music?: SavedMusic | null): void {
    if (!music) return;
    const { resId, src = '', volume, loop } = music;
    const address = resId ? upper.fileMap?.getSrc(resId, undefined, '') : upper.fileMap?.findSound(src);
    this.play(AudioMgr.BGM1, address ?? src, volume, loop);
  }

  /** A sound of the user interface. */
  playSysSe(src: string): void {
    if (NqCommon.isBackStoreView || NqCommon.isRealPreview) return;
    this.systemAudio.playSrc(src, this.optionVolume, false);
  }

  playCultivateAudio(sound: SceneSound): void {
    const { key, type, url = '', volume = 1, loop, resetPlay } = sound;
    const time = Number(sound.time ?? 0) * 1000 || 0;
    if (key === 'fadeStop') this.fadeStop(type, time);
    if (key !== 'play') return;
    const isEffect = type === AudioMgr.SE1 || type === AudioMgr.SE2;
    this.play(type, url, volume, loop, resetPlay, time, null, isEffect ? () => this.stop(type) : null);
  }

  /** Fetches a sound ahead; answers "success" in any case, for a missing sound must not hold the story. */
  loadVoice(src?: string | null): Promise<string> {
    if (!src || NqCommon.isRealPreview) return Promise.resolve('success');
    return new Promise(resolve => this._preloadAudio.load(src, () => resolve('success')));
  }

  destroyPreloadSound(src: string): void {
    this._preloadAudio.delete(src);
  }

  /** There is a stage: plays what was asked for until now. */
  startPlayInitMusic(): void {
    // The last work in this page may have left other volumes behind.
    this.hendler();
    // A film has all its sounds.
    if (NqCommon.model !== NqModel.RECORD) takeUpMutes();
    const waiting = this._initStack;
    this._initStack = null;
    for (const play of waiting ?? []) play();
  }

  get isActive(): boolean {
    return this.systemAudio.isActive || this.audioList.some(channel => channel.isActive);
  }

  /** Lets the channels switch to their next sounds. */
  update(): void {
    for (const channel of this.audioList) channel.update();
  }

  /** The story has gone on to another line: a voice that still hasn't come would speak over it. */
  leaveLine(): void {
    this.audioList[AudioMgr.VOICE1].giveUpLate();
  }

  /** Fast-forward waits for no voice. */
  handleQuickSkip(on: boolean): void {
    if (!on) return;
    this.audioList[AudioMgr.VOICE1].over();
    this.audioList[AudioMgr.SE1].over();
  }

  private _changeVisible(hidden: boolean): void {
    for (const channel of this.audioList) channel.hide(hidden);
    if (hidden) return;
    this.audioList[AudioMgr.BGM1].resume();
    this.audioList[AudioMgr.BGM2].resume();
    // A paused voice would never end, and its line waits for it.
    this.audioList[AudioMgr.VOICE1].over();
  }
}
