import { FPS, rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Ends the voice, at once or within some seconds. */
export class IStopVoice extends EventCommand {
  init(): void {
    if (this.data.Argv[0]) rt.oaudio.voiceFade(this._int(0) * FPS);
    else rt.oaudio.stopVoice();
  }
}
