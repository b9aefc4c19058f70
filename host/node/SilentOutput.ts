import type { HostClock, PlayingSound, SoundOutput, SoundRequest } from '../Machine';
import { lengthOf } from './lengthOf';
import { SilentSound } from './SilentSound';

/** Milliseconds that a sound takes when nobody says otherwise. */
const USUAL_LENGTH = 1000;

/** Plays nothing and keeps time: each sound starts, lasts and ends on the clock. */
export class SilentOutput implements SoundOutput {
  /** What sounds at this moment, paused sounds included, in the order of their starts. */
  readonly playing: SilentSound[] = [];

  /** Lengths in milliseconds by address or file name; null for a sound that can't be played. */
  constructor(
    private readonly _clock: HostClock,
    private readonly _lengths: Record<string, number | null> = {},
  ) {}

  play(request: SoundRequest): PlayingSound {
    return new SilentSound(request, this._lengthOf(request.url), this._clock, this.playing);
  }

  async preload(url: string): Promise<void> {
    if (this._lengthOf(url) === null) throw new Error('no such sound');
  }

  private _lengthOf(url: string): number | null {
    return lengthOf(url, this._lengths, USUAL_LENGTH);
  }
}
