import { fileListFato } from '../../runtime/files';
import { rt } from '../../runtime/globals';
import { StartSound } from './StartSound';

/** Somebody's voice. */
export class IStartVoice extends StartSound {
  protected _end(): void {
    rt.oaudio.stopVoice();
  }

  protected _play(path: string, volume: number): void {
    rt.oaudio.playVoice(fileListFato(path), volume);
  }

  protected _rise(path: string, volume: number, frames: number): void {
    const address = fileListFato(path);
    if (address) rt.oaudio.fadeVoice(address, 0, volume, frames);
  }
}
