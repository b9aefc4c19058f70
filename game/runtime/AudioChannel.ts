import { rt } from './globals';
import { type HostAudio, host } from './host';

/** Falling volumes end here. */
const INAUDIBLE = 5;
/** The host's kind of track for effects. */
const EFFECTS = 1;
/** After so many milliseconds the moment of an effect is over: it would only startle. */
const EFFECT_PATIENCE = 500;

/** One track of sound: its own volume and the reader's setting, 0 to 100 each, make what is heard. */
export class AudioChannel {
  /** The reader's setting. */
  setting = 80;
  volume = 0;
  private _audio: HostAudio | undefined;
  private _framesLeft = 0;
  private _step = 0;
  private _end = 0;
  private _onSilent: (() => void) | undefined;
  private _isPaused = false;
  /** The last sound has ended by itself, or the host has given it up. */
  isOver = false;

  /** The host's kind of track: 0 music, 1 effects, 2 voices, 3 ambience. */
  constructor(private readonly _kind: number) {}

  /** Without an address only the volume is taken up. */
  play(address: string, volume: number, loop = false): void {
    this._audio ??= host.SALAudio(this._kind);
    this.endFade();
    this.volume = volume;
    this.isOver = false;
    if (!address) return;
    const over = () => {
      this.isOver = true;
    };
    const patience = this._kind === EFFECTS ? EFFECT_PATIENCE : undefined;
    host.SAL_playAudio(this._audio, address, this._heard, loop, null, over, patience);
    if (this._isPaused) host.SAL_pauseAudio(this._audio);
  }

  /** Moves the volume over a number of frames; at once for none. A sound that falls silent is ended by `onSilent`. */
  fade(start: number, end: number, frames: number, onSilent: () => void): void {
    this._onSilent = onSilent;
    this.volume = start;
    this._end = end;
    this._framesLeft = frames;
    this._step = frames ? (end - start) / frames : 0;
    if (frames) return;
    this.volume = end;
    if (end === 0) onSilent();
    else this.applyVolume();
  }

  /** Where a fade leads, or the volume as it is. */
  get goal(): number {
    return this._framesLeft > 0 ? this._end : this.volume;
  }

  /** It fades into silence. */
  get isLeaving(): boolean {
    return this._framesLeft > 0 && this._step < 0 && this.goal <= INAUDIBLE;
  }

  endFade(): void {
    this._framesLeft = 0;
  }

  update(): void {
    if (this._framesLeft <= 0) return;
    this._framesLeft--;
    // Steps don't add up to the last digit.
    this.volume = this._framesLeft > 0 ? this.volume + this._step : this._end;
    if (this._step < 0 && this.volume <= INAUDIBLE) this._onSilent?.();
    this.applyVolume();
  }

  /** Lets the host hear what has changed: the track's volume, the setting, or that the player is muted. */
  applyVolume(): void {
    if (this._audio) host.SAL_setAudioVolume(this._audio, this._heard);
  }

  stop(): void {
    if (this._audio) host.SAL_stopAudio(this._audio);
  }

  /** What starts meanwhile waits, too. */
  pause(): void {
    this._isPaused = true;
    if (this._audio) host.SAL_pauseAudio(this._audio);
  }

  /** `hasSound`: there's something to go on with. */
  resume(hasSound: boolean): void {
    this._isPaused = false;
    if (this._audio && hasSound) host.SAL_resumeAudio(this._audio);
  }

  dispose(): void {
    this.stop();
    this.endFade();
    this._audio = undefined;
  }

  /** From 0 to 1. */
  private get _heard(): number {
    return rt.silence ? 0 : (this.volume / 100) * (this.setting / 100);
  }
}
