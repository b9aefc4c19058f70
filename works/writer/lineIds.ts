import { TELLING_CODES } from '../../codec/ScriptCode';
import type { NodeEntry, OptionEntry } from '../../src/engine/corePack/createScript/chapterScript';
import { areAlike } from './findFormer';
import { pairsOf, type Sameness } from './pairs';

/** The last edition came without it. It may come back. */
interface Missable {
  isLeftOut?: boolean;
}

/** A node as editions know it: between all that a chapter has stands what it once had. */
export type KnownNode = NodeEntry & Missable;
type KnownOption = OptionEntry & Missable;

const isThere = ({ isLeftOut }: Missable) => !isLeftOut;

function optionsOf({ cmd_event }: NodeEntry): KnownOption[] {
  const data: unknown = cmd_event?.argv?.data;
  return Array.isArray(data) ? data : [];
}

interface Kind<T> extends Sameness<T> {
  idOf(member: T): string | undefined;
  /** The same in a wider sense, for whoever isn't found again otherwise. */
  wideKindOf?(member: T): unknown;
  /** Readers don't go through them one after another: who has another place among the others is still the same. */
  hasNoOrder?: boolean;
}

/** A line stays the same whoever says it, and when nobody does. */
const wideKindOf = ({ cmd_event }: NodeEntry) =>
  TELLING_CODES.has(cmd_event?.code) ? 'line' : cmd_event?.code;

const NODES: Kind<KnownNode> = {
  idOf: ({ s_id }) => s_id,
  contentOf: node =>
    JSON.stringify([
      wideKindOf(node),
      node.cmd_event?.argv?.text,
      optionsOf(node)
        .filter(isThere)
        .map(({ title }) => title),
    ]),
  kindOf: ({ cmd_event }) => cmd_event?.code,
  wideKindOf,
};

const hasWords = (node: NodeEntry) =>
  Boolean(node.cmd_event?.argv?.text) || optionsOf(node).some(({ title }) => title);

const OPTIONS: Kind<KnownOption> = {
  idOf: ({ i_id }) => i_id,
  contentOf: ({ title }) => String(title),
  kindOf: () => 'option',
  hasNoOrder: true,
};

/** An option with a new title is known by its lines. */
function renamedOptions(former: readonly KnownOption[], later: readonly KnownOption[]): Kind<KnownOption> {
  const { contentOf } = OPTIONS;
  const newIn = (options: readonly KnownOption[], others: readonly KnownOption[]) =>
    options.filter(option => !others.some(other => contentOf(other) === contentOf(option)));
  const gone = newIn(former, later);
  const before = new Map(
    newIn(later, former).map(option => [
      option,
      gone.find(({ sequence_list }) => sayTheSame(sequence_list, option.sequence_list)),
    ]),
  );
  return { ...OPTIONS, contentOf: option => contentOf(before.get(option) ?? option) };
}

/**
 * Who was what: first among those that were there last, then, by their words alone, among those that were left out. Who is
 * still new after that may have become something else.
 */
function reunited<T extends Missable>(
  former: readonly T[],
  later: readonly T[],
  { idOf, wideKindOf, hasNoOrder, ...sameness }: Kind<T>,
): Map<T, T> {
  const pair = (members: readonly T[], by: Sameness<T>) =>
    pairsOf(hasNoOrder ? inOrderOf(later, members, by) : members, later, by);
  const present = former.filter(isThere);
  let pairs = pair(present, sameness);
  const findOthers = (members: readonly T[], kindOf: (member: T) => unknown) => {
    const settled = new Map(
      [...pairs].flatMap(([now, before]) => [now, before].map(each => [each, idOf(before)])),
    );
    const contentOf = (member: T) => `${settled.get(member) ?? sameness.contentOf(member)}`;
    const others = pair(members, { contentOf, kindOf: member => settled.get(member) ?? kindOf(member) });
    pairs = new Map([...others, ...pairs]);
  };
  if (present.length < former.length) findOthers(former, idOf);
  if (wideKindOf && pairs.size < later.length) findOthers(present, wideKindOf);
  return pairs;
}

/** Members in the order of a later list, as far as it has them. The others stay where they are. */
function inOrderOf<T extends object>(
  later: readonly T[],
  members: readonly T[],
  { contentOf }: Sameness<T>,
): T[] {
  const found = new Set(
    later.flatMap(each => members.find(member => contentOf(member) === contentOf(each)) ?? []),
  );
  const row = [...found];
  return members.map(member => (found.has(member) ? row.shift()! : member));
}

/** Gives nodes, and all within them, the ids that they had. New ones stay as they are. */
export function keepIds(nodes: readonly KnownNode[], former: readonly KnownNode[]): void {
  for (const [node, known] of reunited(former, nodes, NODES)) {
    const [before, now] = [known, node].map(optionsOf);
    const options = reunited(before, now, renamedOptions(before, now));
    Object.assign(node, { s_id: known.s_id, i_id: known.i_id });
    for (const [option, { i_id, sequence_list }] of options) {
      option.i_id = i_id;
      keepIds(option.sequence_list, sequence_list);
    }
  }
}

/** What a chapter has, with ids, and in between what it once had. */
export function withLeftOut(nodes: readonly KnownNode[], former: readonly KnownNode[] = []): KnownNode[] {
  const known = new Map(former.map(node => [node.s_id, node]));
  const present = nodes.map(node => {
    const { cmd_event } = node;
    const options = optionsOf(node);
    if (!cmd_event || options.length === 0) return node;
    const before = optionsOf(known.get(node.s_id) ?? node);
    const data = options.map(option => {
      const { sequence_list } = before.find(({ i_id }) => i_id === option.i_id) ?? {};
      return { ...option, sequence_list: withLeftOut(option.sequence_list, sequence_list) };
    });
    const argv = { ...cmd_event.argv, data: joined(data, before, OPTIONS) };
    return { ...node, cmd_event: { ...cmd_event, argv } };
  });
  return joined(present, former, NODES);
}

/** Puts what is missing behind whatever stood before it. */
function joined<T extends Missable>(present: readonly T[], former: readonly T[], { idOf }: Kind<T>): T[] {
  const all = [...present];
  const placeOf = (member?: T) => (member ? all.findIndex(each => idOf(each) === idOf(member)) : -1);
  for (const [at, member] of former.entries()) {
    if (placeOf(member) >= 0) continue;
    all.splice(placeOf(former[at - 1]) + 1, 0, { ...member, isLeftOut: true });
  }
  return all;
}

/** Whether nodes under another name are still the same, by what they say. */
export function sayTheSame(former: readonly NodeEntry[], nodes: readonly NodeEntry[]): boolean {
  // Several chapters may tell the same loop: what is in it only counts where nothing stands beside it.
  const hasLines = nodes.some(hasWords);
  const linesOf = (list: readonly NodeEntry[]) =>
    (hasLines ? list : withInner(list)).filter(hasWords).map(NODES.contentOf);
  return areAlike(linesOf(former), linesOf(nodes));
}

const withInner = (nodes: readonly NodeEntry[]): NodeEntry[] =>
  nodes.flatMap(node => [node, ...optionsOf(node).flatMap(({ sequence_list }) => withInner(sequence_list))]);

/** How many ids a chapter has given out. */
export const lastPlaceIn = (nodes: readonly NodeEntry[]): number =>
  Math.max(
    0,
    ...nodes.flatMap(node => [
      placeOf(node.s_id),
      ...optionsOf(node).flatMap(({ i_id = '', sequence_list }) => [
        placeOf(i_id),
        lastPlaceIn(sequence_list),
      ]),
    ]),
  );

const placeOf = (id: string) => Number.parseInt(id.slice(4), 16) || 0;
