import type { HostClock, PlayingSound, SoundOutput, SoundRequest } from '../Machine';
import { lengthOf } from './lengthOf';
import { SilentSound } from './SilentSound';

/** Milliseconds that a sound takes when nobody says otherwise. */
const USUAL_LENGTH = 1000;

/** Plays nothing and keeps time: each sound comes, starts, lasts and ends on the clock. */
export class SilentOutput implements SoundOutput {
  /** What is to sound at this moment, in the order of the requests: also what is paused, or still to come. */
  readonly playing: SilentSound[] = [];
  /** When each file is there, or has been. */
  private readonly _arrivals = new Map<string, number>();

  /** Lengths in milliseconds by address or file name; null for a sound that can't be had. */
  constructor(
    private readonly _clock: HostClock,
    private readonly _lengths: Record<string, number | null> = {},
    /** Milliseconds that the file of a sound takes to come, once. */
    private readonly _delayOf: (url: string) => number = () => 0,
  ) {}

  /** What a listener hears, as file names with their volumes. */
  get heard(): string[] {
    const audible = this.playing.filter(({ hasCome, paused, volume }) => hasCome && !paused && volume > 0);
    return audible.map(({ url, volume }) => `${url.split('/').at(-1)} ${Number(volume.toFixed(4))}`);
  }

  play(request: SoundRequest): PlayingSound {
    const { url } = request;
    return new SilentSound(request, this._lengthOf(url), this._clock, this.playing, this._fetch(url));
  }

  async preload(url: string): Promise<void> {
    const delay = this._fetch(url);
    if (delay) await new Promise<void>(come => this._clock.setTimeout(come, delay));
    if (this._lengthOf(url) === null) throw new Error('no such sound');
  }

  /** Answers the milliseconds until it's there. */
  private _fetch(url: string): number {
    const now = this._clock.now();
    const arrival = this._arrivals.get(url) ?? now + this._delayOf(url);
    if (this._lengthOf(url) !== null) this._arrivals.set(url, arrival);
    return Math.max(0, arrival - now);
  }

  private _lengthOf(url: string): number | null {
    return lengthOf(url, this._lengths, USUAL_LENGTH);
  }
}
