import { ScriptCode } from '../../../../codec/ScriptCode';
import { childrenAt } from '../../decodeChapterData/childChapters';
import { diffTypeOf, PathPlace } from '../../decodeChapterData/PathPlace';
import type { CorePath, WayChapter, WayChoice } from '../core/rebuild/readerPath';
import { nodesOf, optionsOf } from '../createScript/chapterNodes';
import type { ChapterDetail, NodeEntry } from '../createScript/chapterScript';

/** What stood there already is passed without an option. */
const PASSED = -1;
const LOOP = diffTypeOf(ScriptCode.WHILE_EVENT);

/**
 * Authors write on under the saves of their readers: options move, and new branches stand before the place where somebody
 * reads. His path leads there all the same.
 */
export function mendPath(way: CorePath, detail: ChapterDetail, sid: string): void {
  const last = way.at(-1);
  // Where nothing was to be chosen before, the path doesn't know the chapter yet.
  const entry: WayChapter = last ?? { chapterId: detail.chapter_id, value: [] };
  const place = PathPlace.of([entry], detail.chapter_id);
  if (place) mendWay(place, detail, sid);
  if (!last && entry.value.length > 0) way.splice(-1, 1, entry);
}

/** The same for one place in it: a chapter may stand there several times. */
function mendWay(place: PathPlace, { cmd_sequence_list }: ChapterDetail, sid: string): void {
  const needed = branchesTo(cmd_sequence_list, sid, place.choices);
  if (!needed?.length) return;
  const known = place.choices.map(choice => ({
    ...choice,
    ...needed.find(branch => branch.sid === choice.sid),
  }));
  const isNew = (branch: WayChoice) => !known.some(choice => choice.sid === branch.sid);
  place.choices = [...known, ...needed.filter(isNew)];
}

/**
 * Whoever reads a child chapter comes back behind the line that has led there, or behind one that does by now, and on the
 * way that leads to it.
 */
export function mendReturn({ plot, parent, chapterId }: PathPlace, detail: ChapterDetail): void {
  if (!plot) return;
  const nodes = nodesOf(detail);
  if (!nodes.some(({ s_id }) => s_id === String(plot.parentCurSid))) {
    const another = nodes.find(node => childrenAt(node).includes(chapterId) && !parent!.childAt(node.s_id));
    if (!another) return;
    plot.parentCurSid = another.s_id;
  }
  mendWay(parent!, detail, plot.parentCurSid);
}

/**
 * The branches before a node, each with the option in which it lies, and those in the options that were taken on the way;
 * undefined when it isn't among these.
 */
function branchesTo(
  nodes: readonly NodeEntry[],
  sid: string,
  chosen: readonly WayChoice[],
): WayChoice[] | undefined {
  const passed: WayChoice[] = [];
  for (const node of nodes) {
    if (node.s_id === sid) return passed;
    for (const [selectIndex, { sequence_list }] of optionsOf(node).entries()) {
      const within = branchesTo(sequence_list ?? [], sid, chosen);
      if (within) return [...passed, branchOf(node, selectIndex), ...within];
    }
    const { branches, isLeft } = wayThrough([node], chosen);
    // Who is still in the loop hasn't left it: the option that he took has another number by now, or is gone.
    if (isLeft && branches.length > 0) passed.push(branchOf(node, PASSED));
    else passed.push(...branches);
  }
  return undefined;
}

/** The branches on the way through some nodes, and whether that leads out of the loop around them. */
function wayThrough(
  nodes: readonly NodeEntry[],
  chosen: readonly WayChoice[],
): { branches: WayChoice[]; isLeft: boolean } {
  const branches: WayChoice[] = [];
  for (const node of nodes) {
    if (Number(node.cmd_event?.code) === ScriptCode.BREAK_EVENT) return { branches, isLeft: true };
    const options = optionsOf(node);
    if (options.length === 0) continue;
    const taken = chosen.find(({ sid }) => sid === node.s_id)?.selectIndex ?? PASSED;
    const branch = branchOf(node, taken);
    const within = wayThrough(options[Number(taken)]?.sequence_list ?? [], chosen);
    branches.push(branch, ...within.branches);
    if (within.isLeft && branch.diffType !== LOOP) return { branches, isLeft: true };
  }
  return { branches, isLeft: false };
}

const branchOf = ({ s_id, cmd_event }: NodeEntry, selectIndex: WayChoice['selectIndex']): WayChoice => {
  const diffType = diffTypeOf(Number(cmd_event!.code));
  return { sid: s_id, selectIndex, ...(diffType && { diffType }) };
};
