import type { HostAudio } from '../HostApi';
import type { PlayingSound, SoundOutput } from '../Machine';

/** Plays one sound at a time: a new one takes the place of the old. */
export class SoundChannel implements HostAudio {
  private _sound: PlayingSound | null = null;
  private _paused = false;
  /** Counts the sounds, so that what a replaced one still reports goes nowhere. */
  private _turn = 0;

  constructor(
    private readonly _output: SoundOutput,
    private readonly _log: (line: string) => void,
  ) {}

  get isActive(): boolean {
    return this._sound !== null && !this._paused;
  }

  /** An empty address only silences the channel. */
  play(
    url: string,
    volume: number,
    loop: boolean,
    onStart?: (() => void) | null,
    onEnd?: (() => void) | null,
  ): void {
    this.stop();
    if (!url) return;
    const turn = this._turn;
    let ended = false;
    const sound = this._output.play({
      url,
      volume: toVolume(volume),
      loop,
      onStart: () => {
        if (turn === this._turn) onStart?.();
      },
      onEnd: failure => {
        ended = true;
        if (turn !== this._turn) return;
        this._sound = null;
        if (failure) this._log(`sound ${url} can't be played: ${failure}`);
        onEnd?.();
      },
    });
    if (!ended) this._sound = sound;
  }

  pause(): void {
    if (!this._sound || this._paused) return;
    this._paused = true;
    this._sound.pause();
  }

  resume(): void {
    if (!this._sound || !this._paused) return;
    this._paused = false;
    this._sound.resume();
  }

  stop(): void {
    this._turn++;
    this._paused = false;
    const sound = this._sound;
    this._sound = null;
    sound?.stop();
  }

  setVolume(volume: number): void {
    this._sound?.setVolume(toVolume(volume));
  }
}

function toVolume(volume: number): number {
  return Math.min(Math.max(volume || 0, 0), 1);
}
