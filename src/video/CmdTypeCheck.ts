import { ScriptCode } from '../../codec/ScriptCode';
import type { NodeEntry } from '../engine/corePack/createScript/chapterScript';
import { isChildChapter, jumpListOf } from '../engine/decodeChapterData/childChapters';

/** A target of a jump list; its first command is the jump. */
interface Target {
  sequence_list?: { argv?: { id?: string } }[];
}

const targetsOf = (node: NodeEntry): Target[] => jumpListOf(node)?.argv?.data ?? [];

/** Tells how the story branches at a node. */
export class CmdTypeCheck {
  /** A list of chapters, a jump to one chapter, or the code of the main command. */
  static check(node: NodeEntry): number | undefined {
    const { length } = targetsOf(node);
    if (length > 1) return ScriptCode.SWITCH_CHAPTER_LIST;
    return length === 1 ? ScriptCode.SWITCH_CHAPTER : node.cmd_event?.code;
  }

  /** The child chapter into which a jump of the node leads, if it does. */
  static childChapterOf(node: NodeEntry, target = 0): string | undefined {
    const id = targetsOf(node)[target]?.sequence_list?.[0]?.argv?.id;
    return isChildChapter(id) ? id : undefined;
  }
}
