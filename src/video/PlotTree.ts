import { copyOf } from '../engine/corePack/data/storyValues';
import { isFork, NONE, nodeByNumber, type PlotList, type PlotNode } from './plotNode';

/** A place where the story branches, and the options whose conditions hold there. */
export interface BranchPoint {
  sid: string | number;
  canChoose: number[];
}

/** What names of films are made of: recorders turn them into file names. */
const UNUSED = /[`~!@#$^&*()=|{}':;,\\[\].<>/?"！￥…（）—【】；：。，、？\s]/g;

const nameOf = ({ sroty_info }: PlotNode): string => (sroty_info.story_name ?? '').replace(UNUSED, '');

/** A fork that follows another one at once has nothing to be filmed. */
const isSeen = (node: PlotNode): boolean =>
  !isFork(node) || String(node.s_id) !== String(node.sroty_info.start_s_id);

type TravelledNode = PlotNode & { selectIndex: number[] };

/** Leads a recording through every branch of the plot, the first ones first, and knows which segment is filmed. */
export class PlotTree {
  /** Everything has been recorded. */
  finish = false;
  /** The numbers of the nodes behind which nothing is left to be recorded. */
  readonly overNode = new Set<number>();
  private readonly _filmed = new Set<number>();
  private _allDiffs: PlotList = [];
  private _curNode?: PlotNode;
  /** The nodes at whose ends the story has branched on the present way, oldest first. */
  private _plotRoute: TravelledNode[] = [];
  /** The story is back at the last node of the route, for its next branch. */
  private _isRestore = false;
  /** How often the story has branched at places that the tree doesn't know, since the last one that it does. */
  private readonly _unknown = new Map<string, number>();

  /** Begins a recording of everything behind a node. */
  init(list: PlotList, start: number | string): void {
    this._allDiffs = list.flatMap(node => (node ? { ...copyOf(node), selectIndex: [] } : []));
    this.refreshCurNode(start);
  }

  /** Begins in the middle: the story stands at the end of a node whose first branches are left out. */
  restore(list: PlotList, start: number | string): void {
    this.finish = false;
    this.overNode.clear();
    this._allDiffs = list;
    this.refreshCurNode(start);
    this._plotRoute = this._curNode ? [{ selectIndex: [], ...this._curNode }] : [];
    this._isRestore = true;
  }

  /** Goes on to a node; false when the tree has none of this number. */
  refreshCurNode(no: number | string): boolean {
    const node = nodeByNumber(this._allDiffs, no);
    if (!node) return false;
    this._curNode = node;
    if (node.sub_branch.length === 0) this._end(node);
    return true;
  }

  /** Whether the story comes to a place where it has several ways, and hasn't taken one yet on the present way. */
  isNewFork({ sid }: BranchPoint): boolean {
    const node = this._isRestore ? undefined : this._curNode;
    return node !== undefined && isFork(node) && String(node.s_id) === String(sid);
  }

  /** The branch that the story takes, and goes on to the node behind it; -1 where the way ends. */
  getDiffSelectIndex(point: BranchPoint): number {
    const node = this._isRestore ? this._plotRoute.at(-1) : this._curNode;
    if (!node || String(point.sid) !== String(node.s_id)) return this._passUnknown(point, node);
    this._unknown.clear();
    return this._isRestore ? this._takeNext(node as TravelledNode) : this._takeFirst(node);
  }

  /** After an ending: goes back to the last node with a branch to record. Answers the forks that it leaves, oldest first. */
  getNeedDelectDiff(): string[] {
    const exhausted: string[] = [];
    const route = this._plotRoute;
    while (route.length > 0 && this.checkNodeIsOver(route[route.length - 1])) {
      const node = route.pop()!;
      this._end(node);
      if (isFork(node)) exhausted.unshift(String(node.s_id));
    }
    this._curNode = route.at(-1);
    this.finish = route.length === 0;
    this._isRestore = true;
    this._unknown.clear();
    console.log(`已读完节点${[...this.overNode]}`);
    return exhausted;
  }

  /** Whether no branch of a node is left to be taken. Those that lead to nothing new count as taken. */
  checkNodeIsOver(node: PlotNode): boolean {
    if (!isFork(node)) return true;
    node.selectIndex ??= [];
    for (const [index, { choice_jump_no }] of node.sub_branch.entries()) {
      if (node.selectIndex.includes(index)) continue;
      const isNew =
        nodeByNumber(this._allDiffs, choice_jump_no) && !this.overNode.has(Number(choice_jump_no));
      if (isNew) return false;
      node.selectIndex.push(index);
    }
    return true;
  }

  get currentVideoName(): string {
    return this._curNode ? nameOf(this._curNode) : '';
  }

  /** The film of the present segment begins. */
  film(): void {
    if (this._curNode) this._filmed.add(Number(this._curNode.no));
  }

  /** The films that a recording of the whole plot lacks, by their names. */
  get missing(): string[] {
    return this._allDiffs.flatMap(node =>
      node && !this._filmed.has(Number(node.no)) && isSeen(node) ? nameOf(node) : [],
    );
  }

  /** For tests, which follow the tree without a recording. */
  getCurNode(): PlotNode | undefined {
    return this._curNode;
  }

  getCurNodeSid(): string | number | undefined {
    return this._curNode?.s_id;
  }

  getCurNodeStartSid(): string {
    return this._curNode?.sroty_info.start_s_id ?? '';
  }

  getCurNodeEndSid(): string {
    return this._curNode?.sroty_info.end_s_id ?? '';
  }

  hasNextNode(): number {
    return this._curNode?.sub_branch.length ?? 0;
  }

  private _takeFirst(node: PlotNode): number {
    this._plotRoute.push({ ...copyOf(node), selectIndex: [0] });
    const [first] = node.sub_branch;
    if (this.overNode.has(Number(node.no))) console.warn(`遇到了已读节点1 ${node.no}`);
    return first && !this.refreshCurNode(first.choice_jump_no) ? NONE : 0;
  }

  private _takeNext(node: TravelledNode): number {
    this._isRestore = false;
    const index = node.sub_branch.findIndex((_, at) => !node.selectIndex.includes(at));
    node.selectIndex.push(index);
    if (this.overNode.has(Number(node.no))) {
      console.warn(`遇到了已读节点2 ${node.no}`);
      return NONE;
    }
    return index >= 0 && this.refreshCurNode(node.sub_branch[index].choice_jump_no) ? index : NONE;
  }

  /** The first option, when the story comes by again the next one that is open: some loops end only with another one. */
  private _passUnknown({ sid, canChoose }: BranchPoint, node?: PlotNode): number {
    console.log(`未刷新节点 ${node?.no} ${sid}`);
    const times = this._unknown.get(String(sid)) ?? 0;
    this._unknown.set(String(sid), times + 1);
    return times === 0 ? 0 : (canChoose[times % canChoose.length] ?? 0);
  }

  private _end({ no }: PlotNode): void {
    this.overNode.add(Number(no));
  }
}
