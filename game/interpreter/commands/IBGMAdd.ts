import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Puts a piece of music into the gallery. */
export class IBGMAdd extends EventCommand {
  init(): void {
    const { other } = rt.tv.system;
    other.addBGM(this._int(0));
    other.saveData();
  }
}
