import { FPS, rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Lets the ambience fade out over some seconds. */
export class IFadeBGS extends EventCommand {
  init(): void {
    rt.oaudio.bgsFade(this._int(0) * FPS);
  }
}
