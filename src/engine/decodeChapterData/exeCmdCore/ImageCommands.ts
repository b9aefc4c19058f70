import { ScriptCode } from '../../../../codec/ScriptCode';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { GrowingList } from '../tool/GrowingList';
import { PictureChanges } from './PictureChanges';

/** What an image command's picture belongs to; pictures of their own have no kind, or 0. */
export const ImageKind = {
  BACKGROUND: 1,
  LEFT_ROLE: 2,
  CENTER_ROLE: 3,
  RIGHT_ROLE: 4,
  FOREGROUND: 5,
  ILLUSTRATION: 6,
} as const;

/** Those that are about a role. */
export const ROLE_KINDS: readonly number[] = [
  ImageKind.LEFT_ROLE,
  ImageKind.CENTER_ROLE,
  ImageKind.RIGHT_ROLE,
];

export const isImageCommand = (code: number) =>
  code >= ScriptCode.ADD_IMAGE && code <= ScriptCode.MIRROR_IMAGE;

/** The image commands since the chapter, or a loop's round, began, but for those of parts that have been replaced. */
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

  has(kind: number): boolean {
    return this._kinds.has(kind);
  }

  /** Drops the commands of what has just been replaced on the screen. */
  clear(kind: number): void {
    if (!this._kinds.delete(kind)) return;
    this._list.keep(command => kindOf(command) !== kind);
  }

  mark(): () => CommandRecord[] {
    return this._list.mark();
  }

  read(): CommandRecord[] {
    return this._list.read();
  }
}

/**
 * As few image commands as possible that lead to the same pictures, or an endless loop would pile them up. Those of
 * pictures that have gone are left out, and changes are folded into what they have led to.
 */
export function lastingCommands(commands: readonly CommandRecord[]): CommandRecord[] {
  const emptied = new Set<number>();
  const changes = new Map<string, PictureChanges>();
  let isAllGone = false;
  const lastingPart = (command: CommandRecord) => {
    const { code, argv } = command;
    if (code === ScriptCode.DELETE_IMAGE) {
      if (argv.type === 'all') isAllGone = true;
      for (const picture of argv.imageArr ?? []) emptied.add(Number(picture.layer));
      return null;
    }
    const kind = kindOf(command);
    const layer = Number(argv.layer ?? argv.res_id?.layer);
    if (!kind && (isAllGone || emptied.has(layer))) return null;
    if (code === ScriptCode.ADD_IMAGE) {
      emptied.add(layer);
      return command;
    }
    const picture = kind ? `part ${kind}` : `layer ${layer}`;
    if (!changes.has(picture)) changes.set(picture, new PictureChanges());
    return changes.get(picture)!.take(command);
  };
  return [...commands]
    .reverse()
    .flatMap(command => lastingPart(command) ?? [])
    .reverse();
}

function kindOf(command: CommandRecord): number {
  return Number(command.argv?.type ?? 0);
}
