import type { NodeEntry, OptionEntry } from '../../src/engine/corePack/createScript/chapterScript';
import { pairsOf, type Sameness } from './pairs';
import type { Work } from './Work';

/** A chapter as an edition has it. */
export interface KnownChapter {
  id: string;
  name: string;
  nodes: readonly NodeEntry[];
}

/**
 * What readers' saves know a work by: the ids of its chapters and of all lines, and the order of its numbers. While its
 * author writes on, the next edition keeps them for whatever is still there.
 */
export interface Edition {
  chapters: readonly KnownChapter[];
  numbers: readonly string[];
}

export const editionOf = ({ chapters, numbers }: Work): Edition => ({
  chapters: chapters.map(({ id, name, script }) => ({ id, name, nodes: script.cmd_sequence_list })),
  numbers: numbers.map(({ name }) => name),
});

/** Has a work go on from its last edition. */
export function followEdition({ name: work, chapters, numbers }: Work, former: Edition): void {
  const left = new Set(former.chapters);
  let last = Math.max(0, ...former.chapters.map(({ id }) => Number(id)));
  const find = (isMeant: (known: KnownChapter) => boolean) => {
    const found = [...left].find(isMeant);
    if (found) left.delete(found);
    return found;
  };
  const known = new Map(chapters.map(chapter => [chapter, find(({ name }) => name === chapter.name)]));
  for (const [chapter, sameName] of known) {
    const found = sameName ?? find(({ nodes }) => areAlike(nodes, chapter.script.cmd_sequence_list));
    chapter.follow(found ?? { id: String(++last), name: chapter.name, nodes: [] });
  }
  const moved = numbers.find(({ name, index }) => {
    const before = former.numbers.indexOf(name);
    return before >= 0 && before !== index && former.numbers[index] !== name;
  });
  if (moved) {
    console.warn(
      `"${work}": the number "${moved.name}" has moved, and who reads on finds another one's value in it. ` +
        'New numbers stand below the others.',
    );
  }
}

const optionsOf = ({ cmd_event }: NodeEntry): OptionEntry[] => {
  const data: unknown = cmd_event?.argv?.data;
  return Array.isArray(data) ? data : [];
};

const NODES: Sameness<NodeEntry> = {
  contentOf: node =>
    JSON.stringify([
      node.cmd_event?.code,
      node.cmd_event?.argv?.text,
      optionsOf(node).map(({ title }) => title),
    ]),
  kindOf: ({ cmd_event }) => cmd_event?.code,
};

const OPTIONS: Sameness<OptionEntry> = { contentOf: ({ title }) => String(title), kindOf: () => 'option' };

/** Whether a chapter with another name is still the same one. */
function areAlike(former: readonly NodeEntry[], nodes: readonly NodeEntry[]): boolean {
  const contents = new Set(former.map(NODES.contentOf));
  return nodes.filter(node => contents.has(NODES.contentOf(node))).length * 2 > nodes.length;
}

/** Gives nodes, and all within them, the ids that they had. New ones stay as they are. */
export function keepIds(nodes: readonly NodeEntry[], former: readonly NodeEntry[]): void {
  for (const [node, { s_id, i_id, ...before }] of pairsOf(former, nodes, NODES)) {
    Object.assign(node, { s_id, i_id });
    const options = pairsOf(optionsOf({ s_id, ...before }), optionsOf(node), OPTIONS);
    for (const [option, known] of options) {
      option.i_id = known.i_id;
      keepIds(option.sequence_list, known.sequence_list);
    }
  }
}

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
