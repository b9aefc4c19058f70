import type { HostClock, PlayingSound, SoundOutput, SoundRequest } from '../Machine';
import { lengthOf } from './lengthOf';
import { SilentSound } from './SilentSound';

/** Milliseconds that a sound takes when nobody says otherwise. */
const USUAL_LENGTH = 1000;

/** Plays nothing and keeps time: each sound starts, lasts and ends on the clock. */
export class SilentOutput implements SoundOutput {
  /** What is to sound at this moment, in the order of the requests: also what is paused, or still to come. */
  readonly playing: SilentSound[] = [];
  /** Milliseconds that the file of a sound takes to come; may be replaced. */
  delayOf: (url: string) => number = () => 0;

  /** Lengths in milliseconds by address or file name; null for a sound that can't be played. */
  constructor(
    private readonly _clock: HostClock,
    private readonly _lengths: Record<string, number | null> = {},
  ) {}

  /** What a listener hears, as file names with their volumes. */
  get heard(): string[] {
    const audible = this.playing.filter(({ hasCome, paused, volume }) => hasCome && !paused && volume > 0);
    return audible.map(({ url, volume }) => `${url.split('/').at(-1)} ${Number(volume.toFixed(4))}`);
  }

  play(request: SoundRequest): PlayingSound {
    const { url } = request;
    return new SilentSound(request, this._lengthOf(url), this._clock, this.playing, this.delayOf(url));
  }

  async preload(url: string): Promise<void> {
    if (this._lengthOf(url) === null) throw new Error('no such sound');
  }

  private _lengthOf(url: string): number | null {
    return lengthOf(url, this._lengths, USUAL_LENGTH);
  }
}
