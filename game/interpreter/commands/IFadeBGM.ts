import { FPS, rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Lets the music fade out over some seconds. */
export class IFadeBGM extends EventCommand {
  init(): void {
    rt.oaudio.bgmFade(this._int(0) * FPS);
  }
}
