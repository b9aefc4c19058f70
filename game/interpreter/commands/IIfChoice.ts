import { StoryCode } from '../../../codec/StoryCode';
import { EventCommand } from './EventCommand';

/** The else mark of a condition. The story only comes here when the condition held: it leads past the rest. */
export class IIfChoice extends EventCommand {
  init(): void {
    this.main.auxFetchIfinfo();
    this.main.jumpToOverCodeIndex(StoryCode.CONDITION_END, this.data.Indent);
  }
}
