import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Lets lines go on by themselves, or not. */
export class IAutoPlay extends EventCommand {
  init(): void {
    rt.tv.system.autoRun = this.data.Argv[0] === '1';
  }
}
