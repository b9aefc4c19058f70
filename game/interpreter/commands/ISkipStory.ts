import { StoryCode } from '../../../codec/StoryCode';
import { StoryCommand } from './StoryCommand';

const START = '0';
const END = '1';

/** Goes on with another story at once, or leaves out a part of this one. */
export class ISkipStory extends StoryCommand {
  protected get _target(): number {
    return this._int(1);
  }

  override init(): boolean {
    const [kind, what] = this.data.Argv;
    if (kind === '1') return super.init();
    if (what === START) this._leaveOut();
    this._arrived();
    return true;
  }

  private _leaveOut(): void {
    const { story, pos } = this.main;
    const end = story.findIndex(
      ({ Code, Argv }, at) => at > pos && Code === StoryCode.CUT && Argv[0] === '0' && Argv[1] === END,
    );
    if (end >= 0) this.main.jumpToIndex(end + 1);
  }

  protected _begin(): void {
    this._hideLines();
    this._jump(this.main);
  }
}
