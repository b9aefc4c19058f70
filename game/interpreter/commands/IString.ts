import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Writes a string; values that its text names are taken as they are now. */
export class IString extends EventCommand {
  init(): void {
    rt.tv.system.string.setVar(this._int(0), rt.utils.madeString(this.data.Argv[1]));
  }
}
