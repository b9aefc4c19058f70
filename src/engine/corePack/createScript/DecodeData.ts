import { ScriptCode } from '../../../../codec/ScriptCode';
import { upper } from '../../upper';
import type { BaseCore } from '../core/BaseCore';
import { CmdSquecence } from './CmdSquecence';
import type { ChapterDetail, CommandRecord, NodeEntry } from './chapterScript';
import { LinkBase } from './LinkBase';
import { ScriptMaker } from './ScriptMaker';

/** What a chat core offers beside the others: the messages of earlier chapters above the chapter's own. */
interface HistoryCore {
  firstId: string;
  historyCmdMgr: {
    addLink(sid: string, link: LinkBase): void;
    addSeq(sid: string, node: CmdSquecence): void;
  };
  initHistory?(): void;
  makeHistorySqList(entries: NodeEntry[], siblings: LinkBase[], parent?: LinkBase, option?: number): void;
}

export function firstIdOf(chapterId: string): string {
  return `${chapterId}_firstId`;
}

/** Turns a chapter's script into the nodes and links by which a core plays it. */
export class DecodeData {
  /** Adds a chapter to the core's tables, with a first node that shows the chapter's picture and starts its music. */
  static decode(detail: ChapterDetail, core: BaseCore): void {
    if (!detail.cmd_sequence_list) return;
    const first = DecodeData._makeFirstNode(detail.chapter_id, core);
    const link = new LinkBase(first.s_id);
    core.linkDic.insert(first.s_id, link);
    core.sqList.insert(first.s_id, first);
    core.makeSquecenceListEx(detail.cmd_sequence_list, [link]);
  }

  /** Builds the nodes of one list with all that is nested in them, and chains their links behind `siblings`. */
  static link(core: BaseCore, entries: NodeEntry[], siblings: LinkBase[], parent?: LinkBase | null): void {
    const last = entries.length - 1;
    for (let at = 0; at <= last; at++) {
      const node = ScriptMaker.instance.makeSquecence(entries[at], core);
      const link = new LinkBase(node.s_id, parent);
      if (node.isCoreDiff) DecodeData._linkOptions(core, node, link);
      else if (node.isBreakEvent) link.isBreak = true;
      if (siblings.length > 0) siblings[siblings.length - 1].next_s_id = node.s_id;
      siblings.push(link);
      if (at === last) link.isLast = 1;
      core.linkDic.insert(node.s_id, link);
      core.sqList.insert(node.s_id, node);
    }
  }

  /** Builds a chat's history as a chain from the newest message back to the oldest. */
  static decodeChatHistory(entries: NodeEntry[] | null | undefined, core: BaseCore): void {
    const chat = core as unknown as HistoryCore;
    if (!chat.initHistory || !entries?.length) return;
    chat.initHistory();
    const links: LinkBase[] = [];
    chat.makeHistorySqList(entries, links);
    const anchor = new CmdSquecence(null, core);
    anchor.s_id = chat.firstId;
    chat.historyCmdMgr.addSeq(anchor.s_id, anchor);
    if (links.length === 0) return;
    const link = new LinkBase(anchor.s_id);
    link.next_s_id = links[0].s_id;
    chat.historyCmdMgr.addLink(anchor.s_id, link);
  }

  private static _linkOptions(core: BaseCore, node: CmdSquecence, link: LinkBase): void {
    const options: { sequence_list?: NodeEntry[] }[] = node.core![0].argv.data ?? [];
    options.forEach((option, at) => {
      link.child[at] = [];
      core.makeSquecenceListEx(option.sequence_list ?? [], link.child[at], link, at);
    });
    if (!node.isWhileEvent) return;
    link.isWhile = true;
    link.resetWhileChileNext();
    link.resetBreakEvent(link.child);
    link.resetWhileSid();
  }

  private static _makeFirstNode(chapterId: string, core: BaseCore): CmdSquecence {
    const node = new CmdSquecence(null, core);
    node.s_id = firstIdOf(chapterId);
    node.makeOpening = () => upper.chapterInfoList?.getChapterEventById(chapterId, core) ?? [];
    node.creatBeforeEvent();
    const emptyLine: CommandRecord = {
      code: ScriptCode.SHOW_TEXT,
      cmd_type_ver: 'addtionEvent',
      cmd_key: 'show_text',
      sid: node.s_id,
      argv: { pic_express_id: '', status: 1 },
    };
    node.core = [ScriptMaker.instance.makeEvent(emptyLine, core, node.s_id)];
    return node;
  }
}
