import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Gives a custom screen the time to show what has changed; it does so after each step by itself. */
export class IUpdateUI extends EventCommand {
  init(): boolean {
    return rt.tv.scene.kind !== 'SCUI';
  }
}
