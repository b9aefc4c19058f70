import { StoryCode } from '../../../codec/StoryCode';
import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** The end of a loop: round again. */
export class ILoopAboveStart extends EventCommand {
  init(): void {
    const head = this.main.placeBehind(StoryCode.LOOP, this.data.Indent);
    if (head < 0) return;
    rt.tv.storyList.goRound(this.main);
    this.main.jumpToIndex(head + 1);
  }
}
