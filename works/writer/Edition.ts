import type { Chapter } from './Chapter';
import { byLines, findFormer, warnOfMoved } from './findFormer';
import { type KnownNode, sayTheSame, withLeftOut } from './lineIds';
import type { Work } from './Work';

/** A chapter as an edition has it. */
export interface KnownChapter {
  id: string;
  name: string;
  nodes: readonly KnownNode[];
  /** The last edition came without it. It may come back. */
  isLeftOut?: boolean;
}

/**
 * What readers' saves know a work by: the ids of its chapters and of all lines, and the order of its numbers and terms.
 * While its author writes on, the next edition keeps the ids for whatever is still there, or there again.
 */
export interface Edition {
  chapters: readonly KnownChapter[];
  numbers: readonly string[];
  keptNumbers: readonly string[];
  systemNumbers: readonly string[];
  sharedNumbers: readonly string[];
  terms: readonly string[];
}

/** Has a work go on from its last edition, and answers the one that it is itself. */
export function followEdition(work: Work, former: Partial<Edition> = {}): Edition {
  const { chapters } = work;
  const { found, leftOut, newId } = findFormer(chapters, former.chapters ?? [], ...SAME_CHAPTER);
  for (const chapter of chapters) {
    chapter.follow(found.get(chapter) ?? { id: String(newId()), name: chapter.name, nodes: [] });
  }
  const numbers = numbersOf(work);
  for (const kind of Object.keys(numbers) as (keyof typeof numbers)[]) {
    warnOfMoved(work, 'number', "finds another one's value in it", numbers[kind], former[kind]);
  }
  const terms = work.terms.map(({ term_name = '' }) => term_name);
  warnOfMoved(work, 'term', 'knows another one in its place', terms, former.terms);
  const present = chapters.map(chapter => {
    const { id, name, script } = chapter;
    return { id, name, nodes: withLeftOut(script.cmd_sequence_list, found.get(chapter)?.nodes) };
  });
  const all = [...present, ...leftOut.map(known => ({ ...known, isLeftOut: true }))];
  return { chapters: all, ...numbers, terms };
}

const numbersOf = ({ numbers, keptNumbers, systemValues, sharedNumbers }: Work) => ({
  numbers: numbers.map(({ name }) => name),
  keptNumbers: keptNumbers.map(({ name }) => name),
  systemNumbers: systemValues.map(({ key_name = '' }) => key_name),
  sharedNumbers: sharedNumbers.map(({ name }) => name),
});

const SAME_CHAPTER = byLines<Chapter, KnownChapter>(({ script }, { nodes }) =>
  sayTheSame(nodes, script.cmd_sequence_list),
);
