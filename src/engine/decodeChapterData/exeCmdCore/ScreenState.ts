import type { RoundScreen } from '../../corePack/core/rebuild/readerPath';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { ImageCommands } from './ImageCommands';

/** What the screen holds while a chapter is walked through. `T` is what the mode's speech commands have put there. */
export class ScreenState<T> {
  bg?: CommandRecord | null;
  fg?: CommandRecord | null;
  /** The last music command of each track. */
  bgm: CommandRecord[];
  imgCmds: ImageCommands;
  /** The side commands of the node that was run last, for views to run again. */
  cmds: CommandRecord[] = [];
  /** Roles leave when the next node runs. */
  roleExits: CommandRecord[];

  constructor(
    public talkingData: T,
    from?: Partial<RoundScreen>,
  ) {
    this.bg = from?.bg;
    this.fg = from?.fg;
    this.bgm = from?.bgm ?? [];
    this.imgCmds = new ImageCommands(from?.imgCmds);
    this.roleExits = from?.roleExits ?? [];
  }

  /** The list is a new one each time, since frames keep the old one. */
  playMusic(command: CommandRecord): void {
    this.bgm = this.bgm.slice();
    this.bgm[command.argv?.track_id ?? 0] = command;
  }
}
