import { EventCommand } from './EventCommand';

/** The end of a choice of pictures. */
export class IButtonDifEnd extends EventCommand {
  init(): void {
    this.main.auxFetchBranchinfo();
  }
}
