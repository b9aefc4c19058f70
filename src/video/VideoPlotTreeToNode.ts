import type { CorePath } from '../engine/corePack/core/rebuild/readerPath';
import { copyOf } from '../engine/corePack/data/storyValues';
import type { StoredRecord } from '../engine/corePack/SaveLoad/SaveRecord';
import { PathPlace } from '../engine/decodeChapterData/PathPlace';
import { findLast, findLastIndex } from '../engine/utils/lists';
import { PlotReading } from './PlotReading';
import { nodeByNumber, type PlotNode, type RecordMessage } from './plotNode';
import { VideoRecordMode } from './recordStates';

/** Finds the way to the plot node with which a recording begins that isn't to film everything. */
export class VideoPlotTreeToNode {
  /** The plot; each node on the way knows which of its branches come before that to the start. */
  readonly nodes: PlotNode[];

  constructor(
    { data = [] }: RecordMessage,
    private readonly _mode: VideoRecordMode,
    private readonly _start: number | string,
  ) {
    this.nodes = data.flatMap(node => (node ? { ...copyOf(node), selectIndex: undefined } : []));
  }

  /**
   * The nodes that lead to the start, without the start itself: those of its chapter, with the child chapters that were
   * entered there. Empty when there is no way, or none is needed.
   */
  getRestoreData(childChapters: string[]): PlotNode[] {
    const route = this._search();
    const isMain = ({ chapter_id }: PlotNode) => !childChapters.includes(String(chapter_id));
    const chapter = findLast(route, isMain)?.chapter_id;
    const before = findLastIndex(route, node => isMain(node) && node.chapter_id !== chapter);
    const first = route.findIndex((node, at) => at > before && node.chapter_id === chapter);
    return first < 0 ? [] : route.slice(first);
  }

  /** The story at the end of the last of these nodes. The scripts of their chapters have to be at hand. */
  getWay(route: PlotNode[]): StoredRecord {
    const chapterId = String(route[0].chapter_id);
    const way: CorePath = [{ chapterId, value: [] }];
    const reading = new PlotReading(route);
    reading.read(PathPlace.top(way)!);
    return { version: 1, ...reading.end, way: JSON.stringify(way) };
  }

  /** Tries the branches in their order, as a recording of everything would. */
  private _search(): PlotNode[] {
    const start = nodeByNumber(this.nodes, this._start);
    const route: PlotNode[] = [];
    let node = nodeByNumber(this.nodes, 1);
    while (node && node !== start) {
      const tried = node.selectIndex?.length ?? 0;
      if (tried < node.sub_branch.length) {
        if (!node.selectIndex) route.push(node);
        node.selectIndex ??= [];
        node.selectIndex.push(tried);
        node = nodeByNumber(this.nodes, node.sub_branch[tried].choice_jump_no) ?? node;
      } else {
        if (route.at(-1) === node) route.pop();
        node = route.at(-1);
      }
    }
    if (!node) return [];
    if (this._mode === VideoRecordMode.RECORD_ONE_NODE) node.sub_branch = [];
    // The branch to the start is still to be taken.
    route.at(-1)?.selectIndex?.pop();
    return route;
  }
}
