import { rt } from '../../runtime/globals';
import { StartSound } from './StartSound';

/** Sounds of a place, which repeat below the music. */
export class IStartBGS extends StartSound {
  protected _end(): void {
    rt.oaudio.bgsFade(1);
  }

  protected _play(path: string, volume: number): void {
    rt.oaudio.playBGS(path, volume);
  }

  protected _rise(path: string, volume: number, frames: number): void {
    rt.oaudio.fadeBGS(path, 0, volume, frames);
  }
}
