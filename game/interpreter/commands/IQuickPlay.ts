import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Hurries the story on, or not. */
export class IQuickPlay extends EventCommand {
  init(): void {
    rt.tv.system.quickRun = this.data.Argv[0] === '1';
  }
}
