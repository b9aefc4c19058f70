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

/** So many changes of pictures are kept for good; an endless loop would pile them up otherwise. */
const MOST_CHANGES = 100;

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

  read(): CommandRecord[] {
    return this._list.read();
  }
}

/** Leaves out the commands whose pictures have gone from their layers, or have been replaced there. */
export function lastingCommands(commands: readonly CommandRecord[]): CommandRecord[] {
  const emptied = new Set<number>();
  let isAllGone = false;
  let changes = 0;
  const isLasting = (command: CommandRecord) => {
    const { code, argv } = command;
    if (code === ScriptCode.DELETE_IMAGE) {
      if (argv.type === 'all') isAllGone = true;
      for (const picture of argv.imageArr ?? []) emptied.add(Number(picture.layer));
      return false;
    }
    const layer = Number(argv.layer ?? argv.res_id?.layer);
    if (!kindOf(command) && (isAllGone || emptied.has(layer))) return false;
    if (code !== ScriptCode.ADD_IMAGE) return ++changes <= MOST_CHANGES;
    emptied.add(layer);
    return true;
  };
  return [...commands].reverse().filter(isLasting).reverse();
}

function kindOf(command: CommandRecord): number {
  return Number(command.argv?.type ?? 0);
}
