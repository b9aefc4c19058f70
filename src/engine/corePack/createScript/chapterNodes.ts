import { BRANCH_CODES } from '../../../../codec/ScriptCode';
import type { ChapterDetail, NodeEntry, OptionEntry } from './chapterScript';
import { firstIdOf } from './DecodeData';

/** The nodes of a chapter as they are read: a branch before what its options hold. */
export function nodesOf({ cmd_sequence_list }: ChapterDetail): NodeEntry[] {
  const read = (nodes: readonly NodeEntry[] = []): NodeEntry[] =>
    nodes.flatMap(node => [node, ...optionsOf(node).flatMap(({ sequence_list }) => read(sequence_list))]);
  return read(cmd_sequence_list);
}

/** The ids of those, beginning with that of the node before them all. */
export const idsOf = (detail: ChapterDetail): string[] => [
  firstIdOf(detail.chapter_id),
  ...nodesOf(detail).map(({ s_id }) => s_id),
];

/** What a branch leads on into; nothing where the story simply goes on. */
export function optionsOf({ cmd_event }: NodeEntry): OptionEntry[] {
  return BRANCH_CODES.has(Number(cmd_event?.code)) ? (cmd_event!.argv?.data ?? []) : [];
}
