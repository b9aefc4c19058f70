import type { Phrase, Story, StoryChapter } from './Story';

/** Without these a loop never ends. */
const HOLDS_A_LOOP = /^(leaveLoop|steps)\b/;

export interface ShorterForm {
  story: Story;
  /** How many parts are gone. */
  cut: number;
}

/** The same story with some parts left out, in every way: the largest cuts first. */
export function shorterForms(story: Story): ShorterForm[] {
  const forms = [...chaptersWithCut(story.chapters)];
  return forms
    .map(({ chapters, cut }) => ({ story: { ...story, chapters }, cut }))
    .sort((one, other) => other.cut - one.cut);
}

interface Cut<T> {
  parts: readonly T[];
  cut: number;
}

function* chaptersWithCut(chapters: readonly StoryChapter[]) {
  for (const [at, chapter] of chapters.entries()) {
    for (const { parts, cut } of listsWithCut(chapter.parts)) {
      if (parts.length > 0) yield { chapters: replaced(chapters, at, { ...chapter, parts }), cut };
    }
  }
}

function* listsWithCut(parts: readonly Phrase[]): Generator<Cut<Phrase>> {
  const free = parts.filter(([start]) => typeof start !== 'string' || !HOLDS_A_LOOP.test(start));
  for (let size = free.length; size > 0; size = Math.floor(size / 2)) {
    for (let from = 0; from < free.length; from += size) {
      const gone = new Set(free.slice(from, from + size));
      yield { parts: parts.filter(part => !gone.has(part)), cut: size };
    }
  }
  for (const [at, phrase] of parts.entries()) {
    for (const [place, piece] of phrase.entries()) {
      if (typeof piece === 'string') continue;
      // What was told in an option or a loop is told without it.
      yield { parts: replaced(parts, at, ...piece), cut: 1 };
      for (const { parts: inner, cut } of listsWithCut(piece)) {
        yield { parts: replaced(parts, at, replaced(phrase, place, inner) as Phrase), cut };
      }
    }
  }
}

/** The list with other parts, or none, in the place of one. */
function replaced<T>(list: readonly T[], at: number, ...parts: readonly T[]): T[] {
  return [...list.slice(0, at), ...parts, ...list.slice(at + 1)];
}
