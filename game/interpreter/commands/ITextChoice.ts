import { StoryCode } from '../../../codec/StoryCode';
import { host } from '../../runtime/host';
import { EventCommand } from './EventCommand';

/** The head of an option of texts. The story only comes here from the option before it, which has ended. */
export class ITextChoice extends EventCommand {
  init(): void {
    if (!this.main.auxFetchBranchinfo()) host.SAL_log('ITextChoice error!');
    this.main.jumpToOverCodeIndex(StoryCode.TEXT_CHOICE_END, this.data.Indent - 1);
  }
}
