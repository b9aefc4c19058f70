import { EventCommand } from './EventCommand';

const CHOICE_END = 205;

/** The head of an option of pictures. The story only comes here from the option before it, which has ended. */
export class IButtonDifChoose extends EventCommand {
  init(): void {
    this.main.auxFetchBranchinfo();
    this.main.jumpToOverCodeIndex(CHOICE_END, this.data.Indent - 1);
  }
}
