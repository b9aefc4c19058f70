import { host } from '../../runtime/host';
import { EventCommand } from './EventCommand';

const CHOICE_END = 102;

/** The head of an option of texts. The story only comes here from the option before it, which has ended. */
export class ITextChoice extends EventCommand {
  init(): void {
    if (!this.main.auxFetchBranchinfo()) host.SAL_log('ITextChoice error!');
    this.main.jumpToOverCodeIndex(CHOICE_END, this.data.Indent - 1);
  }
}
