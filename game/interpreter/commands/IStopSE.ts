import { FPS, rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Ends the sound effect, at once or within some seconds. The story goes on in the next frame. */
export class IStopSE extends EventCommand {
  init(): boolean {
    if (this.data.Argv[0]) rt.oaudio.seFade(this._int(0) * FPS);
    else rt.oaudio.stopSE();
    return true;
  }
}
