import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { ScriptCode } from '../../corePack/createScript/ScriptCode';
import { GrowingList } from '../tool/GrowingList';

/** What an image command's picture belongs to; pictures of their own have no kind, or 0. */
export const ImageKind = {
  BACKGROUND: 1,
  LEFT_ROLE: 2,
  CENTER_ROLE: 3,
  RIGHT_ROLE: 4,
  FOREGROUND: 5,
  ILLUSTRATION: 6,
} as const;

export const isImageCommand = (code: number) =>
  code >= ScriptCode.ADD_IMAGE && code <= ScriptCode.MIRROR_IMAGE;

/** The image commands whose pictures still stand, in the order in which they ran. */
export class ImageCommands {
  private readonly _list: GrowingList<CommandRecord>;
  /** The kinds in the list, so that most lines need no look at it. */
  private readonly _kinds = new Set<number>();

  constructor(commands: readonly CommandRecord[] = []) {
    this._list = new GrowingList(commands);
    for (const command of commands) this._kinds.add(kindOf(command));
  }

  push(command: CommandRecord): void {
    this._list.push(command);
    this._kinds.add(kindOf(command));
  }

  /** Drops the commands of what has just been replaced on the screen. */
  clear(kind: number): void {
    if (this._kinds.delete(kind)) this._list.keep(command => kindOf(command) !== kind);
  }

  mark(): () => CommandRecord[] {
    return this._list.mark();
  }
}

function kindOf(command: CommandRecord): number {
  return Number(command.argv?.type ?? 0);
}
