import type { HostAudio } from '../HostApi';
import { type SoundMachine, WantedSound } from './WantedSound';

/** Plays one sound at a time: a new one takes the place of the old. */
export class SoundChannel implements HostAudio {
  private _sound: WantedSound | null = null;

  constructor(private readonly _machine: SoundMachine) {}

  get isActive(): boolean {
    return this._sound?.isActive ?? false;
  }

  /** An empty address only silences the channel. */
  play(
    url: string,
    volume: number,
    loop: boolean,
    onStart?: (() => void) | null,
    onEnd?: (() => void) | null,
    patience?: number,
  ): void {
    this.stop();
    if (!url) return;
    const request = {
      url,
      volume: toVolume(volume),
      loop,
      onStart: () => onStart?.(),
      onEnd: () => {
        this._sound = null;
        onEnd?.();
      },
    };
    this._sound = new WantedSound(this._machine, request, patience);
  }

  pause(): void {
    this._sound?.pause();
  }

  resume(): void {
    this._sound?.resume();
  }

  stop(): void {
    this._sound?.stop();
    this._sound = null;
  }

  setVolume(volume: number): void {
    this._sound?.setVolume(toVolume(volume));
  }
}

function toVolume(volume: number): number {
  return Math.min(Math.max(volume || 0, 0), 1);
}
