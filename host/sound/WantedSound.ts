import type { Machine, PlayingSound, SoundRequest } from '../Machine';

export type SoundMachine = Pick<Machine, 'sound' | 'clock' | 'onOnline' | 'log'>;

/** Milliseconds until a sound that couldn't be had is asked for again. Each time the pause is twice as long. */
const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 30_000;

/**
 * One sound from the request to its end. What gets lost on the way is asked for again, at once when the network is
 * back, for as long as the sound is wanted.
 */
export class WantedSound implements PlayingSound {
  private _playing: PlayingSound | null = null;
  private _volume: number;
  private _isPaused = false;
  private _hasBegun = false;
  private _isOver = false;
  private _pause = FIRST_PAUSE;
  /** Runs between two requests. */
  private _nextRequest: number | null = null;
  private _patience: number | null = null;
  private readonly _forgetNetwork: () => void;

  /** With a patience in milliseconds, a sound that hasn't begun by then stays silent. */
  constructor(
    private readonly _machine: SoundMachine,
    private readonly _request: SoundRequest,
    patience?: number,
  ) {
    this._volume = _request.volume;
    this._forgetNetwork = _machine.onOnline(() => this._askNow());
    if (patience) this._patience = _machine.clock.setTimeout(() => this._end('too late'), patience);
    this._ask();
  }

  /** Whether it's heard, or about to be. */
  get isActive(): boolean {
    return this._playing !== null && !this._isPaused;
  }

  pause(): void {
    if (this._isPaused) return;
    this._isPaused = true;
    this._playing?.pause();
  }

  resume(): void {
    if (!this._isPaused) return;
    this._isPaused = false;
    this._playing?.resume();
  }

  setVolume(volume: number): void {
    this._volume = volume;
    this._playing?.setVolume(volume);
  }

  stop(): void {
    const { clock } = this._machine;
    this._isOver = true;
    if (this._nextRequest !== null) clock.clear(this._nextRequest);
    if (this._patience !== null) clock.clear(this._patience);
    this._forgetNetwork();
    this._playing?.stop();
    this._playing = null;
  }

  private _ask(): void {
    this._nextRequest = null;
    this._playing = this._machine.sound.play({
      ...this._request,
      volume: this._volume,
      onStart: () => this._begin(),
      onEnd: failure => this._over(failure),
    });
    if (this._isPaused) this._playing.pause();
  }

  private _begin(): void {
    this._pause = FIRST_PAUSE;
    if (this._hasBegun || this._isOver) return;
    this._hasBegun = true;
    if (this._patience !== null) this._machine.clock.clear(this._patience);
    this._request.onStart();
  }

  /** Also a loop that breaks off is wanted still. */
  private _over(failure?: string): void {
    if (this._isOver) return;
    this._playing = null;
    const { loop, url } = this._request;
    if (!failure || (this._hasBegun && !loop)) {
      this._end(failure);
      return;
    }
    if (this._pause === FIRST_PAUSE) this._machine.log(`sound ${url} can't be played yet: ${failure}`);
    this._nextRequest = this._machine.clock.setTimeout(() => this._ask(), this._pause);
    this._pause = Math.min(this._pause * 2, LONGEST_PAUSE);
  }

  private _askNow(): void {
    if (this._nextRequest === null) return;
    this._machine.clock.clear(this._nextRequest);
    this._pause = FIRST_PAUSE;
    this._ask();
  }

  private _end(failure?: string): void {
    this.stop();
    this._request.onEnd(failure);
  }
}
