import { rt } from './globals';
import { type HostAudio, host } from './host';

/** Falling volumes end here. */
const INAUDIBLE = 5;

/** One track of sound: its own volume and the reader's setting, 0 to 100 each, make what is heard. */
export class AudioChannel {
  /** The reader's setting. */
  setting = 80;
  volume = 0;
  private _audio: HostAudio | undefined;
  private _framesLeft = 0;
  private _step = 0;
  private _onSilent: (() => void) | undefined;

  /** The host's kind of track: 0 music, 1 effects, 2 voices, 3 ambience. */
  constructor(private readonly _kind: number) {}

  /** Without an address only the volume is taken up. */
  play(address: string, volume: number, loop = false): void {
    this._audio ??= host.SALAudio(this._kind);
    this.endFade();
    this.volume = volume;
    if (address) host.SAL_playAudio(this._audio, address, this._heard(volume), loop);
  }

  /** Moves the volume over a number of frames; at once for none. A sound that falls silent is ended by `onSilent`. */
  fade(start: number, end: number, frames: number, onSilent: () => void): void {
    this._onSilent = onSilent;
    this.volume = start;
    this._framesLeft = frames;
    this._step = frames ? (end - start) / frames : 0;
    if (frames) return;
    this.volume = end;
    if (end === 0) onSilent();
    else this._send(this._heard(end));
  }

  /** Where a fade leads, or the volume as it is. */
  get goal(): number {
    return this.volume + this._step * this._framesLeft;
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
    this.volume += this._step;
    if (this._step < 0 && this.volume <= INAUDIBLE) this._onSilent?.();
    this._send(this._heard(this.volume));
  }

  /** A changed setting is heard at once, whatever the track's own volume. */
  applySetting(): void {
    this._send(this._heard(100));
  }

  stop(): void {
    if (this._audio) host.SAL_stopAudio(this._audio);
  }

  pause(): void {
    if (this._audio) host.SAL_pauseAudio(this._audio);
  }

  resume(): void {
    if (this._audio) host.SAL_resumeAudio(this._audio);
  }

  dispose(): void {
    this.stop();
    this.endFade();
    this._audio = undefined;
  }

  private _send(volume: number): void {
    if (this._audio) host.SAL_setAudioVolume(this._audio, volume);
  }

  private _heard(volume: number): number {
    return rt.silence ? 0 : (volume / 100) * (this.setting / 100);
  }
}
