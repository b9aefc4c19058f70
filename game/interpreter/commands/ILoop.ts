import { StoryCode } from '../../../codec/StoryCode';
import { LoopInfo } from '../IndentRecords';
import { EventCommand } from './EventCommand';

/** The head of a loop, which runs once; the loop goes round behind it. */
export class ILoop extends EventCommand {
  init(): void {
    const { pos, indentStack } = this.main;
    const end = this.main.placeAhead(StoryCode.LOOP_END, this.data.Indent);
    if (end >= 0) indentStack.push(new LoopInfo(pos + 1, end + 1));
  }
}
