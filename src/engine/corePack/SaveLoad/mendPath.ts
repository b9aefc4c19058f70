import { BRANCH_CODES } from '../../../../codec/ScriptCode';
import { childrenAt } from '../../decodeChapterData/childChapters';
import { diffTypeOf, PathPlace } from '../../decodeChapterData/PathPlace';
import { nodesOf } from '../../decodeChapterData/pathSteps';
import type { CorePath, WayChoice } from '../core/rebuild/readerPath';
import type { ChapterDetail, NodeEntry, OptionEntry } from '../createScript/chapterScript';

/** What stood there already is passed without an option. */
const PASSED = -1;

/**
 * Authors write on under the saves of their readers: options move, and new branches stand before the place where somebody
 * reads. His path leads there all the same.
 */
export function mendPath(way: CorePath, { chapter_id, cmd_sequence_list }: ChapterDetail, sid: string): void {
  const chosen = PathPlace.of(way, chapter_id)?.choices ?? [];
  const needed = branchesTo(cmd_sequence_list, sid, chosen);
  if (!needed?.length) return;
  // Where nothing was to be chosen before, the path doesn't know the chapter yet.
  if (!way.at(-1)) way.splice(-1, 1, { chapterId: chapter_id, value: [] });
  const place = PathPlace.of(way, chapter_id);
  if (!place) return;
  const isKnown = (branch: WayChoice) => place.choices.some(choice => choice.sid === branch.sid);
  const known = place.choices.map(choice => {
    const option = needed.find(branch => branch.sid === choice.sid)?.selectIndex ?? PASSED;
    return option === PASSED ? choice : { ...choice, selectIndex: option };
  });
  place.choices = [...known, ...needed.filter(branch => !isKnown(branch))];
}

/** Whoever reads a child chapter comes back behind the line that has led there, or behind one that does by now. */
export function mendReturn({ plot, parent, chapterId }: PathPlace, detail: ChapterDetail): void {
  const nodes = nodesOf(detail);
  if (!plot || nodes.some(({ s_id }) => s_id === String(plot.parentCurSid))) return;
  const another = nodes.find(node => childrenAt(node).includes(chapterId) && !parent!.childAt(node.s_id));
  if (another) plot.parentCurSid = another.s_id;
}

/**
 * The branches before a node, each with the option in which it lies, and those in the options that were taken on the way;
 * undefined when it isn't among these.
 */
function branchesTo(
  nodes: readonly NodeEntry[],
  sid: string | null,
  chosen: readonly WayChoice[],
): WayChoice[] | undefined {
  const passed: WayChoice[] = [];
  for (const { s_id, cmd_event } of nodes) {
    if (s_id === sid) return passed;
    const code = Number(cmd_event?.code);
    if (!BRANCH_CODES.has(code)) continue;
    const diffType = diffTypeOf(code);
    const branch = { sid: s_id, ...(diffType && { diffType }) };
    const options: OptionEntry[] = cmd_event!.argv.data ?? [];
    for (const [selectIndex, { sequence_list }] of options.entries()) {
      const within = sid && branchesTo(sequence_list ?? [], sid, chosen);
      if (within) return [...passed, { ...branch, selectIndex }, ...within];
    }
    passed.push({ ...branch, selectIndex: PASSED });
    // The last round of a loop may have ended in its middle.
    const taken = diffType === 'while' ? undefined : chosen.find(choice => choice.sid === s_id);
    const { sequence_list = [] } = options[Number(taken?.selectIndex ?? PASSED)] ?? {};
    passed.push(...(branchesTo(sequence_list, null, chosen) ?? []));
  }
  return sid ? undefined : passed;
}
