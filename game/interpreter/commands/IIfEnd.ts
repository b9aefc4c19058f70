import { EventCommand } from './EventCommand';

/** The end of a condition. */
export class IIfEnd extends EventCommand {
  init(): void {
    this.main.auxFetchIfinfo();
  }
}
