import { ScriptCode } from '../../codec/ScriptCode';
import type { NodeEntry, OptionEntry } from '../../src/engine/corePack/createScript/chapterScript';
import { jumpListOf } from '../../src/engine/decodeChapterData/childChapters';
import type { PlotNode } from '../../src/video/plotNode';
import type { Work } from '../../works/writer/Work';

const NONE = -1;
const FORKS: ReadonlySet<number | undefined> = new Set([ScriptCode.SHOW_TEXT_DIFF, ScriptCode.COMPARE_IF]);

/** What is still to be told, and what follows that. */
interface Rest {
  chapterId: string;
  nodes: NodeEntry[];
  after?: Rest | null;
  /** The rest behind the loop whose body this is. */
  behindLoop?: Rest;
}

/**
 * A work's plot as the editor hands it to a recording: one segment for each stretch without a branch, in the order in
 * which a recording films them. A way that joins another one ends there.
 */
export function plotOf(work: Work): PlotNode[] {
  const plot: PlotNode[] = [];
  const seen = new Set<string>();
  const chapters = new Map(work.chapters.map(chapter => [chapter.id, chapter]));

  const open = (id: string, after: Rest): Rest => {
    const chapter = chapters.get(id)!;
    const nodes = chapter.script.cmd_sequence_list;
    return { chapterId: id, nodes, after: chapter.type === 'child' ? after : null };
  };
  const branches = (ways: (Rest | null)[]) => ways.map(way => ({ choice_jump_no: segment(way) }));

  /** The number of the segment that begins here; none where all has been told. */
  function segment(start: Rest | null): number {
    let rest = settled(start);
    if (!rest || seen.has(rest.nodes[0].s_id)) return NONE;
    const { chapterId } = rest;
    const first = rest.nodes[0].s_id;
    const no = plot.length + 1;
    const info = { story_name: `第 ${no} 段`, start_s_id: first, end_s_id: first };
    const node: PlotNode = { no, s_id: NONE, chapter_id: chapterId, sub_branch: [], sroty_info: info };
    plot.push(node);
    while (rest && rest.chapterId === chapterId && !seen.has(rest.nodes[0].s_id)) {
      const [entry, ...nodes] = rest.nodes;
      const next: Rest = { ...rest, nodes };
      const { s_id, cmd_event } = entry;
      const options: OptionEntry[] = cmd_event?.argv.data ?? [];
      seen.add(s_id);
      if (FORKS.has(cmd_event?.code)) {
        node.s_id = s_id;
        node.sub_branch = branches(
          options.map(({ sequence_list }) => ({
            chapterId,
            nodes: sequence_list,
            after: next,
            behindLoop: rest!.behindLoop,
          })),
        );
        return no;
      }
      info.end_s_id = s_id;
      const targets: OptionEntry[] | undefined = jumpListOf(entry)?.argv.data;
      if (targets) {
        node.s_id = s_id;
        const ways = targets.map(({ sequence_list }) => {
          const [jump] = sequence_list as unknown as { argv: { id: string } }[];
          return open(jump.argv.id, next);
        });
        node.sub_branch = branches(ways);
        return no;
      }
      if (cmd_event?.code === ScriptCode.WHILE_EVENT) {
        rest = { chapterId, nodes: options[0].sequence_list, after: next, behindLoop: next };
      } else rest = cmd_event?.code === ScriptCode.BREAK_EVENT ? rest.behindLoop! : next;
      rest = settled(rest);
    }
    const following = rest && rest.chapterId !== chapterId ? segment(rest) : NONE;
    if (following !== NONE) node.sub_branch = [{ choice_jump_no: following }];
    return no;
  }

  segment(open(work.chapters[0].id, null!));
  return plot;
}

function settled(rest?: Rest | null): Rest | null {
  let at = rest;
  while (at && at.nodes.length === 0) at = at.after;
  return at ?? null;
}
