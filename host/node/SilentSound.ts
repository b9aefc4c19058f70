import type { HostClock, PlayingSound, SoundRequest } from '../Machine';

/** One sound that nobody hears; it starts as soon as it's there, with the next turn at the earliest, and ends on time. */
export class SilentSound implements PlayingSound {
  readonly url: string;
  readonly loop: boolean;
  volume: number;
  paused = false;
  /** Its file is there. */
  hasCome = false;
  private _timer = 0;
  private _resumedAt = 0;

  constructor(
    private readonly _request: SoundRequest,
    /** Milliseconds still to play; null when the sound can't be played. */
    private _left: number | null,
    private readonly _clock: HostClock,
    private readonly _playing: SilentSound[],
    delay: number,
  ) {
    this.url = _request.url;
    this.loop = _request.loop;
    this.volume = _request.volume;
    _playing.push(this);
    this._timer = _clock.setTimeout(() => this._come(), delay);
  }

  pause(): void {
    if (this.paused) return;
    this.paused = true;
    if (!this.hasCome) return;
    this._clock.clear(this._timer);
    if (this._left !== null && this._resumedAt) this._left -= this._clock.now() - this._resumedAt;
  }

  resume(): void {
    if (!this.paused) return;
    this.paused = false;
    if (!this.hasCome) return;
    if (this._resumedAt) this._goOn();
    else this._start();
  }

  stop(): void {
    this._clock.clear(this._timer);
    const at = this._playing.indexOf(this);
    if (at >= 0) this._playing.splice(at, 1);
  }

  setVolume(volume: number): void {
    this.volume = volume;
  }

  private _come(): void {
    this.hasCome = true;
    if (this._left === null) {
      this.stop();
      this._request.onEnd('no such sound');
    } else if (!this.paused) this._start();
  }

  private _start(): void {
    this._goOn();
    this._request.onStart();
  }

  private _goOn(): void {
    this._resumedAt = this._clock.now();
    if (this.loop) return;
    this._timer = this._clock.setTimeout(() => {
      this.stop();
      this._request.onEnd();
    }, this._left ?? 0);
  }
}
