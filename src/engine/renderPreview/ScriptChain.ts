import { ScriptCode } from '../../../codec/ScriptCode';
import { optionsOf } from '../corePack/createScript/chapterNodes';
import type { ChapterDetail, CommandRecord, NodeEntry } from '../corePack/createScript/chapterScript';

/** A node of a chapter, at any depth of its options. */
export interface ChainEntry {
  readonly sid: string;
  /** The node from which the story comes here; empty at the chapter's first one. */
  readonly prevId: string;
  /** The option behind which a list of nodes begins. */
  readonly option?: number;
  readonly main?: CommandRecord | null;
  readonly side: readonly CommandRecord[];
}

/** A chapter's nodes as a walk back to its start meets them. Behind a branch it goes through the first option. */
export class ScriptChain {
  private readonly _entries = new Map<string, ChainEntry>();

  constructor(readonly detail: ChapterDetail) {
    this._add(detail.cmd_sequence_list);
  }

  /** The presentation mode. */
  get mode(): number {
    return Number(this.detail.chapter_expression?.s_id);
  }

  find(sid?: string): ChainEntry | undefined {
    return sid === undefined ? undefined : this._entries.get(sid);
  }

  /** The node before one. Authors' comments are passed over. */
  before({ prevId }: ChainEntry): ChainEntry | undefined {
    let entry = this._entries.get(prevId);
    while (entry?.main?.code === ScriptCode.COMMENT) entry = this._entries.get(entry.prevId);
    return entry;
  }

  /** From a node back to the chapter's start. */
  *back(from?: ChainEntry): Generator<ChainEntry> {
    for (let entry = from; entry; entry = this.before(entry)) yield entry;
  }

  /** The resource key of the background at a node; none where it has been taken away. */
  backgroundAt(entry?: ChainEntry): string | undefined {
    const change = this.lastOf(entry, ScriptCode.CHANGE_BG);
    return change ? pictureOf(change) : this.detail.chapter_bg_image;
  }

  foregroundAt(entry?: ChainEntry): string | undefined {
    return pictureOf(this.lastOf(entry, ScriptCode.CHANGE_FG));
  }

  /** The last side command of a kind that has run at a node. */
  lastOf(from: ChainEntry | undefined, code: number): CommandRecord | undefined {
    for (const { side } of this.back(from)) {
      const found = side.find(command => command.code === code);
      if (found) return found;
    }
    return undefined;
  }

  private _add(nodes: readonly NodeEntry[], before = '', behind?: number): void {
    let [prevId, option] = [before, behind];
    for (const node of nodes) {
      const { s_id: sid, cmd_event: main, cmd_list } = node;
      for (const [at, { sequence_list }] of optionsOf(node).entries()) this._add(sequence_list, sid, at);
      if (!this._entries.has(sid))
        this._entries.set(sid, { sid, prevId, option, main, side: cmd_list ?? [] });
      prevId = endOf(node);
      option = undefined;
    }
  }
}

function pictureOf(change?: CommandRecord): string | undefined {
  return change?.argv.status === 0 ? undefined : change?.argv.res_id;
}

/** Where the story stands when it leaves a node: at the end of a branch's first option, or still at the node. */
function endOf(node: NodeEntry): string {
  const last = optionsOf(node)[0]?.sequence_list.at(-1);
  return last ? endOf(last) : node.s_id;
}
