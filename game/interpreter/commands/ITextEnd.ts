import { EventCommand } from './EventCommand';

/** The end of a text choice. */
export class ITextEnd extends EventCommand {
  init(): void {
    this.main.auxFetchBranchinfo();
  }
}
