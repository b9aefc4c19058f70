import type { HostAudio } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';

type Callback = (() => void) | null;

/** What a channel plays, as saves keep it. The host plays it at its own volume times the channel's. */
export interface AudioItem {
  src: string;
  /** 0 to 1. */
  volume: number;
  loop: boolean;
}

const FADE_STEPS = 10;
/** Of several requests to pause and resume within this time the last one counts; milliseconds. */
const PAUSE_DELAY = 100;
/** So long somebody who waits for the end of a sound waits for its beginning; milliseconds. */
const LONGEST_WAIT = 5000;

const silence = (): AudioItem => ({ src: '', volume: 0, loop: false });

/**
 * One sound channel. A new sound takes over at the channel's next update; the one that plays already goes on when
 * it is asked for again, and only changes its volume.
 */
export class LAudioSource {
  currentAudio: AudioItem | null = null;
  /** Sounds that wait for a switch, the newest last. */
  audioSrcList: AudioItem[] = [];
  /** A switch is due at the next update. */
  fadeOutIng = false;
  /** Tells whoever asked for the current sound that it was cut; once. */
  endCallback: Callback = null;
  private readonly _audio: HostAudio;
  private _volume = 1;
  private _fadeTimer: number | null = null;
  /** The volume that a running fade leads to. */
  private _fadeVolume = 0;
  private _pauseTimer: number | null = null;
  private _hasResumed = false;
  private _isHidden = false;
  /** The current sound has been asked for and isn't heard yet. */
  private _isComing = false;
  /** The current sound has ended by itself, or the host has given it up. */
  private _isOver = false;

  /** Sounds that belong to one moment stay silent when they take longer than `_patience` to come; milliseconds. */
  constructor(
    isWebAudio = false,
    private readonly _patience?: number,
  ) {
    this._audio = SALInterface.SALAudio(isWebAudio);
  }

  /** Starts over with nothing to play, at full volume. */
  init(): void {
    this._volume = 1;
    this.currentAudio = null;
    this.audioSrcList = [];
    this.fadeOutIng = false;
    this._clearPauseTimer();
  }

  /**
   * Plays a sound; with `resetPlay` from its start and at once. Only a sound that begins now has an end to tell of:
   * one that goes on, or that waits for a switch, never calls back. Nobody is told of the start.
   */
  play(
    src: string,
    volume: number,
    loop: boolean,
    resetPlay = false,
    _startCallback: Callback = null,
    endCallback: Callback = null,
  ): void {
    const url = src.includes('http') ? src : `https:${src}`;
    this._stopFade();
    if (resetPlay || this._isOver) this.fadeOutIng = false;
    else if (this.currentAudio?.src === url) {
      // Another sound may have been asked for in between; this one is the newest again.
      this.fadeOutIng = false;
      this.audioSrcList = [];
      this.setCurAudioVolume(volume);
      return;
    } else if (this.currentAudio) this.fadeOutIng = true;
    this.audioSrcList.push({ src: url, volume, loop });
    if (!this.fadeOutIng) this._playNewest(endCallback);
  }

  /** Makes a switch that is due. */
  update(): void {
    if (!this.fadeOutIng) return;
    this.fadeOutIng = false;
    // Whoever keeps the old sound's record sees that it is silent now.
    if (this.currentAudio) this.currentAudio.volume = 0;
    this._playNewest(null);
  }

  stop(): void {
    // What would follow a fade is meant for this sound.
    this._stopFade();
    this.fadeOutIng = false;
    this.audioSrcList = [];
    this.currentAudio = null;
    this._isOver = false;
    this._isComing = false;
    this._clearPauseTimer();
    SALInterface.SAL_stopAudio(this._audio);
  }

  /** Drops a sound that still hasn't come. */
  giveUpLate(): void {
    if (this._isComing) this.stop();
  }

  /** Stops the sound and tells whoever waits for its end. */
  over(): void {
    this.stop();
    this.endCallback?.();
  }

  /** Of a hidden app nothing is heard, whatever is asked for meanwhile. */
  hide(hidden: boolean): void {
    this._isHidden = hidden;
    if (hidden) this.pause(true);
  }

  /** What is asked for `now` also counts more than a request that is still to be met. */
  pause(now = false): void {
    if (!now) {
      this._request(false);
      return;
    }
    this._clearPauseTimer();
    if (this.currentAudio) SALInterface.SAL_pauseAudio(this._audio);
  }

  resume(now = false): void {
    if (!now) {
      this._request(true);
      return;
    }
    this._clearPauseTimer();
    this._resume();
  }

  /** The channel's own volume, 0 to 1. */
  set volume(volume: number) {
    this._volume = volume;
    SALInterface.SAL_setAudioVolume(this._audio, volume * (this.currentAudio?.volume ?? 1));
  }

  /** The volume of the sound that plays, 0 to 1. */
  setCurAudioVolume(volume: number): void {
    if (this.currentAudio) this.currentAudio.volume = volume;
    SALInterface.SAL_setAudioVolume(this._audio, volume * this._volume);
  }

  /** Brings the sound to a volume within `time` milliseconds. Where nothing plays, `done` is never called. */
  fade(volume: number, time: number, done?: Callback): void {
    if (!this.currentAudio) return;
    this._stopFade();
    const step = (volume - this.currentAudio.volume) / FADE_STEPS;
    let left = FADE_STEPS;
    this._fadeVolume = volume;
    this._fadeTimer = SALInterface.SAL_setInterval(() => {
      left--;
      // A switch may have brought another sound, or there may be none by now.
      if (left > 0) {
        if (this.currentAudio) this.setCurAudioVolume(this.currentAudio.volume + step);
        return;
      }
      this._stopFade();
      this.setCurAudioVolume(volume);
      done?.();
    }, time / FADE_STEPS);
  }

  /** Silences the channel; it keeps its volume and can play again. */
  dispose(): void {
    this._stopFade();
    SALInterface.SAL_playAudio(this._audio, '', 0, false);
    const volume = this._volume;
    this.stop();
    this.init();
    this.volume = volume;
  }

  /** Fetches a sound ahead; a failure counts as done too. */
  load(src: string, success: () => void): void {
    if (src) SALInterface.SAL_preload(upper.resMgr.canvas, [src], success, undefined, true);
  }

  delete(src: string): void {
    if (src) SALInterface.SAL_deleteAudio(src);
  }

  /** Plays at once and past everything else here, for short sounds of the user interface. */
  playSrc(src: string, volume: number, loop: boolean): void {
    SALInterface.SAL_playAudio(this._audio, src, volume, loop, null, null, this._patience);
  }

  /** What the channel plays once a switch and a fade that are under way have ended. */
  get lasting(): AudioItem | null {
    const item = this.audioSrcList.at(-1) ?? this.currentAudio;
    if (!item || this._fadeTimer === null) return item;
    return this._fadeVolume > 0 ? { ...item, volume: this._fadeVolume } : null;
  }

  /** The address of the sound that plays. */
  get resId(): string | undefined {
    return this.currentAudio?.src;
  }

  get isActive(): boolean {
    return this._audio.isActive;
  }

  private _playNewest(ended: Callback): void {
    const item = this.audioSrcList.pop() ?? silence();
    this.audioSrcList = [];
    this.currentAudio = item;
    this.endCallback =
      ended &&
      (() => {
        this.endCallback = null;
        ended();
      });
    this._isOver = false;
    this._isComing = Boolean(item.src);
    // Some hosts report late.
    const begun = () => {
      if (this.currentAudio === item) this._isComing = false;
    };
    const over = () => {
      if (this.currentAudio === item) this._isOver = true;
      ended?.();
    };
    const patience = item.loop ? undefined : (this._patience ?? (ended ? LONGEST_WAIT : undefined));
    const { _audio: audio, _volume: volume } = this;
    SALInterface.SAL_stopAudio(audio);
    SALInterface.SAL_playAudio(audio, item.src, item.volume * volume, item.loop, begun, over, patience);
    if (this._isHidden) SALInterface.SAL_pauseAudio(audio);
  }

  private _request(sound: boolean): void {
    this._clearPauseTimer();
    this._pauseTimer = SALInterface.SAL_setTimeout(() => {
      this._pauseTimer = null;
      if (!sound) SALInterface.SAL_pauseAudio(this._audio);
      else if (this.currentAudio) this._resume();
    }, PAUSE_DELAY);
  }

  private _resume(): void {
    if (this._isHidden || (this._hasResumed && !this.currentAudio)) return;
    SALInterface.SAL_resumeAudio(this._audio);
    // Hosts may forget the volume of a sound that was paused.
    if (this._hasResumed) this.volume = this._volume;
    this._hasResumed = true;
  }

  private _stopFade(): void {
    if (this._fadeTimer !== null) SALInterface.SAL_clearInterval(this._fadeTimer);
    this._fadeTimer = null;
  }

  private _clearPauseTimer(): void {
    if (this._pauseTimer !== null) SALInterface.SAL_clearTimeout(this._pauseTimer);
    this._pauseTimer = null;
  }
}
