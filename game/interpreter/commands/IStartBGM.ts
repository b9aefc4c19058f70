import { rt } from '../../runtime/globals';
import { StartSound } from './StartSound';

/** Music, which repeats. */
export class IStartBGM extends StartSound {
  protected _end(): void {
    rt.oaudio.bgmFade(1);
  }

  protected _play(path: string, volume: number): void {
    rt.oaudio.playBGM(path, volume);
  }

  protected _rise(path: string, volume: number, frames: number): void {
    rt.oaudio.fadeBGM(path, 0, volume, frames);
  }
}
