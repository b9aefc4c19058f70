import { BRANCH_CODES, ScriptCode } from '../../codec/ScriptCode';
import type { NodeEntry, OptionEntry } from '../engine/corePack/createScript/chapterScript';
import { jumpListOf } from '../engine/decodeChapterData/childChapters';
import { GloablData } from '../engine/decodeChapterData/GloablData';
import { diffTypeOf, type PathPlace } from '../engine/decodeChapterData/PathPlace';
import { CmdTypeCheck } from './CmdTypeCheck';
import { NONE, type PlotNode } from './plotNode';

/** How the reading of some nodes has ended, when not with the last of them. */
type Stop = 'arrived' | 'left loop' | undefined;

/** Reads a chapter up to the end of a route through the plot, and writes down the path that the story would have taken. */
export class PlotReading {
  /** Where the story stands at the end of the route. */
  readonly end: { chapterId: string; curSid: string };
  /** The forks and jumps that are still to be passed. */
  private readonly _ahead: PlotNode[];

  constructor(route: PlotNode[]) {
    const { chapter_id, sroty_info } = route.at(-1)!;
    this.end = { chapterId: String(chapter_id), curSid: sroty_info.end_s_id };
    this._ahead = route.slice(0, -1).filter(({ s_id }) => Number(s_id) !== NONE);
  }

  /** Reads the chapter of a place. */
  read(place: PathPlace): Stop {
    const detail = GloablData.instance.getChapterDetialByChapterId(place.chapterId);
    return this._readNodes(place, detail?.cmd_sequence_list ?? []);
  }

  private _readNodes(place: PathPlace, nodes: NodeEntry[]): Stop {
    for (const node of nodes) {
      if (this._ahead.length === 0 && node.s_id === this.end.curSid) return 'arrived';
      const kind = CmdTypeCheck.check(node);
      if (kind === ScriptCode.BREAK_EVENT) return 'left loop';
      const stop = BRANCH_CODES.has(kind!) ? this._branch(place, node) : this._jump(place, node);
      if (stop === 'arrived' || (stop && kind !== ScriptCode.WHILE_EVENT)) return stop;
    }
    return undefined;
  }

  private _branch(place: PathPlace, { s_id, cmd_event }: NodeEntry): Stop {
    const { code, argv } = cmd_event!;
    const selectIndex = this._optionAt(s_id);
    place.choices = [...place.choices, { sid: s_id, selectIndex, diffType: diffTypeOf(code) }];
    const options: OptionEntry[] = argv.data;
    return this._readNodes(place, options[selectIndex]?.sequence_list ?? []);
  }

  /** Follows a jump into a child chapter. Any other one would lead off the route. */
  private _jump(place: PathPlace, node: NodeEntry): Stop {
    const chapterId = CmdTypeCheck.childChapterOf(node, this._optionAt(node.s_id));
    if (!chapterId) return undefined;
    const isIndependent = jumpListOf(node)?.argv.is_plotIndependent;
    place.enter({ parentCurSid: node.s_id, isIndependent, chapterId });
    const child = place.childAt(node.s_id)!;
    const stop = this.read(child);
    if (stop !== 'arrived') child.plot!.isOver = true;
    return stop;
  }

  /** The route names the option; what the plot doesn't know is passed by the first one. */
  private _optionAt(sid: string): number {
    const [next] = this._ahead;
    if (String(next?.s_id) !== sid) return 0;
    this._ahead.shift();
    return next.selectIndex?.at(-1) ?? 0;
  }
}
