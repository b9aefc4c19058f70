import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';
import { effectFrames } from './effectFrames';

const ENDLESS = -1;

/** Shakes the scene. */
export class IShake extends EventCommand {
  init(): void {
    const frames = this._int(3);
    const duration = frames > 0 ? effectFrames(frames) : 1;
    const isEndless = this.data.Argv[2] === '1';
    rt.tv.canvas.startShack(this._int(0), this._int(1), isEndless ? ENDLESS : duration);
  }
}
