import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

const LOOP = 202;

/** The end of a loop: round again. */
export class ILoopAboveStart extends EventCommand {
  init(): void {
    const head = this.main.placeBehind(LOOP, this.data.Indent);
    if (head < 0) return;
    rt.tv.storyList.goRound(this.main);
    this.main.jumpToIndex(head + 1);
  }
}
