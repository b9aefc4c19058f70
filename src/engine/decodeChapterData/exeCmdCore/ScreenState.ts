import type { RoundScreen } from '../../corePack/core/rebuild/readerPath';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { ImageCommands } from './ImageCommands';
import { Scenery } from './Scenery';

/** What the screen holds while a chapter is walked through. `T` is what the mode's speech commands have put there. */
export class ScreenState<T> extends Scenery {
  imgCmds: ImageCommands;
  /** The side commands of the node that was run last, for views to run again. */
  cmds: CommandRecord[] = [];
  /** Roles leave when the next node runs. */
  roleExits: CommandRecord[];

  constructor(
    public talkingData: T,
    from?: Partial<RoundScreen>,
  ) {
    super(from);
    this.imgCmds = new ImageCommands(from?.imgCmds);
    this.roleExits = from?.roleExits ?? [];
  }
}
