import { rt } from '../../runtime/globals';
import { OColorVal } from '../../runtime/OColorVal';
import { EventCommand } from './EventCommand';
import { effectFrames } from './effectFrames';

/** Fills the screen with a colour that fades away. One without a duration only takes a frame. */
export class IFlash extends EventCommand {
  init(): boolean {
    const frames = this._int(1);
    if (!(frames > 0)) return true;
    rt.tv.canvas.startFlash(new OColorVal(this.data.Argv[0]), effectFrames(frames));
    return false;
  }
}
