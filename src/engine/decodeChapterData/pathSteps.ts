import type { CorePath, WayChoice } from '../corePack/core/rebuild/readerPath';
import { idsOf } from '../corePack/createScript/chapterNodes';
import { copyOf } from '../corePack/data/storyValues';
import { GloablData } from './GloablData';
import { PathPlace } from './PathPlace';

/** Something that the reader, or a condition, has chosen on the way. */
export interface PathStep extends WayChoice {
  chapterId: string;
  /** The entry of the path in which it stands, its own chapter's or a parent's. */
  entry: number;
}

interface PlacedStep {
  step: PathStep;
  place: PathPlace;
  /** Which one of the place's choices. */
  index: number;
}

/**
 * All steps of a path as the reader took them, those in child chapters where he entered these. Older saves don't tell
 * where that was: for them the scripts of the chapters with child chapters have to be at hand.
 */
export function mergedSteps(way: CorePath): PathStep[] {
  return placedSteps(withEntries(way)).map(({ step }) => step);
}

/** The path as it led to one of its merged steps: neither that one nor anything later is left. */
export function wayBefore(way: CorePath, at: number): CorePath {
  const copy = withEntries(way);
  const { step, place, index } = placedSteps(copy)[at];
  place.returnTo(index);
  return copy.slice(0, step.entry + 1);
}

function placedSteps(way: CorePath): PlacedStep[] {
  return way.flatMap((_, entry) => {
    const place = PathPlace.top(way.slice(0, entry + 1));
    return place ? stepsIn(place, entry) : [];
  });
}

function stepsIn(place: PathPlace, entry: number): PlacedStep[] {
  const { chapterId, choices, children } = place;
  const own = choices.map((choice, index) => ({ step: { ...choice, chapterId, entry }, place, index }));
  const steps: PlacedStep[] = [];
  let next = 0;
  for (const child of children) {
    const before = Math.max(next, child.plot!.choicesBefore!);
    steps.push(...own.slice(next, before), ...stepsIn(child, entry));
    next = before;
  }
  return [...steps, ...own.slice(next)];
}

/** A copy in which every child chapter says how many of its parent's choices came before it. */
function withEntries(way: CorePath): CorePath {
  const copy = copyOf(way);
  for (const at of copy.keys()) {
    const place = PathPlace.top(copy.slice(0, at + 1));
    if (place) findEntries(place);
  }
  return copy;
}

function findEntries(place: PathPlace): void {
  const unknown = place.children.filter(({ plot }) => plot!.choicesBefore === undefined);
  const script = unknown.length > 0 && GloablData.instance.getChapterDetialByChapterId(place.chapterId);
  const order = script ? idsOf(script) : [];
  for (const { plot } of unknown) {
    const read = new Set(order.slice(0, order.indexOf(plot!.parentCurSid) + 1));
    const after = read.size > 0 ? place.choices.findIndex(({ sid }) => !read.has(sid)) : -1;
    plot!.choicesBefore = after < 0 ? place.choices.length : after;
  }
  for (const child of place.children) findEntries(child);
}
