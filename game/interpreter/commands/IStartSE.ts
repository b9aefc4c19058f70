import { fileListFato } from '../../runtime/files';
import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';
import { StartSound } from './StartSound';

/** A sound effect. */
export class IStartSE extends StartSound {
  protected _end(): void {
    rt.oaudio.stopSE();
  }

  protected _play(path: string, volume: number): void {
    const address = addressOf(path);
    if (address) rt.oaudio.playSE(address, volume);
  }

  protected _rise(path: string, volume: number, frames: number): void {
    const address = addressOf(path);
    if (address) rt.oaudio.fadeSE(address, 0, volume, frames);
  }
}

function addressOf(path: string): string {
  const address = fileListFato(path);
  if (!address) host.SAL_log(`dont found the Audio url -->: ${path}`);
  return address;
}
