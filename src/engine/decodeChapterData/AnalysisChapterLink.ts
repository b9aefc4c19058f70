import { BRANCH_CODES, ScriptCode } from '../../../codec/ScriptCode';
import { Dictionary } from '../../lib/Dictionary';
import type { ChapterDetail, NodeEntry, OptionEntry } from '../corePack/createScript/chapterScript';
import { firstIdOf } from '../corePack/createScript/DecodeData';
import { ChapterTypeEnum } from '../corePack/file/ChapterTypeEnum';
import { upper } from '../upper';
import { LinkBase } from './tool/LinkBase';

/** A chapter's nodes and their links by node id. Option nodes stand before their branch, the first node last. */
export interface ChapterLinks {
  link: Dictionary<LinkBase>;
  sids: Dictionary<NodeEntry>;
}

/** In each list of nodes every twentieth that shows something is a key frame. */
const KEY_FRAME_DISTANCE = 20;

/** Lays out where the story goes from every node of a chapter, whatever the reader chooses. */
export class AnalysisChapterLink {
  /** New tables each time: whoever walks the chapter marks its links. */
  analysis(detail: ChapterDetail): ChapterLinks {
    const links: ChapterLinks = { link: new Dictionary(), sids: new Dictionary() };
    const nodes = detail.cmd_sequence_list ?? [];
    if (nodes.length === 0) return links;
    const topLevel: LinkBase[] = [];
    this._extractSids(nodes, topLevel, links);
    if (Number(detail.chapter_type) === ChapterTypeEnum.CHILD)
      topLevel[topLevel.length - 1].frameType = 'KeyFrame';
    this._addFirstNode(detail.chapter_id, nodes[0].s_id, links);
    return links;
  }

  private _addFirstNode(chapterId: string, nextSid: string, { link, sids }: ChapterLinks): void {
    const sid = firstIdOf(chapterId);
    const first = new LinkBase(sid);
    first.nextSid = nextSid;
    first.frameType = 'KeyFrame';
    link.insert(sid, first);
    const opening = upper.chapterInfoList?.getChapterEventData(chapterId) ?? [];
    sids.insert(sid, { s_id: sid, i_id: '', cmd_event: null, cmd_list: opening });
  }

  private _extractSids(nodes: NodeEntry[], siblings: LinkBase[], links: ChapterLinks): void {
    let count = 0;
    for (const node of nodes) {
      const link = new LinkBase(node.s_id);
      const isKeyPlace = count % KEY_FRAME_DISTANCE === 0;
      const isSeen = !isKeyPlace || showsSomething(node);
      if (isKeyPlace) link.frameType = 'KeyFrame';
      link.isShow = isKeyPlace && isSeen;
      // A node that shows nothing leaves the key place to the next one.
      if (isSeen) count++;
      if (BRANCH_CODES.has(node.cmd_event?.code)) {
        this._addOptions(node, link, links);
        count = 1;
      }
      link.isBreak = node.cmd_event?.code === ScriptCode.BREAK_EVENT;
      const previous = siblings[siblings.length - 1];
      if (previous) follow(previous, link);
      siblings.push(link);
      links.link.insert(node.s_id, link);
      links.sids.insert(node.s_id, node);
    }
  }

  private _addOptions(node: NodeEntry, link: LinkBase, links: ChapterLinks): void {
    link.frameType = 'KeyFrame';
    link.isWhile = node.cmd_event?.code === ScriptCode.WHILE_EVENT;
    const options: OptionEntry[] = node.cmd_event?.argv?.data ?? [];
    options.forEach((option, at) => {
      this._extractSids(option.sequence_list ?? [], link.getChildAt(at), links);
    });
    if (link.isWhile) link.markRoundEnds();
  }
}

function showsSomething({ cmd_event }: NodeEntry): boolean {
  if (!cmd_event) return true;
  const { code, cmd_type_ver } = cmd_event;
  return cmd_type_ver !== 'addtionEvent' && code !== ScriptCode.COMMENT && code !== ScriptCode.SHOW_SCENE;
}

function follow(previous: LinkBase, link: LinkBase): void {
  previous.nextSid = link.sid;
  if (!previous.children) link.selection = previous.selection;
  else if (previous.children.every(option => option.length === 0)) link.selection = previous.sid;
}
