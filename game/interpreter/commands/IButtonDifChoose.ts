import { StoryCode } from '../../../codec/StoryCode';
import { EventCommand } from './EventCommand';

/** The head of an option of pictures. The story only comes here from the option before it, which has ended. */
export class IButtonDifChoose extends EventCommand {
  init(): void {
    this.main.auxFetchBranchinfo();
    this.main.jumpToOverCodeIndex(StoryCode.BUTTON_CHOICE_END, this.data.Indent - 1);
  }
}
