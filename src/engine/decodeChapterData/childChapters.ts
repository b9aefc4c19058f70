import { ScriptCode } from '../../../codec/ScriptCode';
import type { CommandRecord, NodeEntry } from '../corePack/createScript/chapterScript';
import { ChapterTypeEnum } from '../corePack/file/ChapterTypeEnum';
import { upper } from '../upper';

export function isChildChapter(chapterId?: string | null): boolean {
  // Asked without an id, the chapter list answers for the chapter on show.
  const info = chapterId ? upper.chapterInfoList?.getChapterInfo(chapterId) : null;
  return Number(info?.chapterType) === ChapterTypeEnum.CHILD;
}

/** An entry of a jump list; its first command is the jump. */
interface JumpEntry {
  sequence_list?: CommandRecord[];
}

export function jumpListOf(node?: NodeEntry): CommandRecord | undefined {
  return node?.cmd_list?.find(command => command.code === ScriptCode.SWITCH_CHAPTER_LIST);
}

/** The child chapters from which the story may come back to a node. */
export function childrenAt(node: NodeEntry): string[] {
  const entries: JumpEntry[] = jumpListOf(node)?.argv?.data ?? [];
  return entries.map(({ sequence_list }) => String(sequence_list?.[0]?.argv?.id)).filter(isChildChapter);
}
