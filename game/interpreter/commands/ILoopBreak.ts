import { StoryCode } from '../../../codec/StoryCode';
import { EventCommand } from './EventCommand';

/** Leaves one loop or several. */
export class ILoopBreak extends EventCommand {
  init(): void {
    this.main.auxFetchLoopinfo();
    const end = this._endOf(this._int(0) || 0);
    if (end !== undefined) this.main.jumpToIndex(end + 1);
  }

  /** The end of the outermost loop that is left, or the last one in the story when there are fewer. */
  private _endOf(loops: number): number | undefined {
    const { story, pos } = this.main;
    let last: number | undefined;
    let depth = 0;
    for (let at = pos + 1; at < story.length && depth < loops; at++) {
      if (story[at].Code === StoryCode.LOOP) depth--;
      if (story[at].Code !== StoryCode.LOOP_END) continue;
      depth++;
      last = at;
    }
    return last;
  }
}
