import { StoryCode, TOLD_ON_STAGE } from '../../codec/StoryCode';
import type { StoryEvent } from '../data/DStory';
import type { SavedEvent } from '../saves/FrameInfo';

const TOLD: readonly number[] = [...TOLD_ON_STAGE, StoryCode.CHAT_MESSAGE];

/** So many events on each side tell one from others like it, and where it was once it's gone. */
const AROUND = 12;
/** What a passage must have in common with them, counted in events that stand nowhere else. */
const ENOUGH = 1.5;
/** What each event that has come between them takes from that. */
const BETWEEN = 0.05;

/** Equal events have equal marks, others hardly ever. */
function markOf({ Code, Argv }: StoryEvent): number {
  const text = Argv.join('|');
  let mark = Code;
  for (let at = 0; at < text.length; at++) mark = (Math.imul(mark, 31) + text.charCodeAt(at)) | 0;
  return mark;
}

const isSame = (one: StoryEvent, other: StoryEvent) =>
  one.Code === other.Code &&
  one.Argv.length === other.Argv.length &&
  one.Argv.every((argument, at) => argument === other.Argv[at]);

/** What a save notes of an event; nothing behind the last one. */
export function savedEvent(story: readonly StoryEvent[], place: number): SavedEvent | undefined {
  const event = story[place];
  if (!event) return undefined;
  let [which, of] = [0, 0];
  for (let at = 0; at < story.length; at++) {
    if (!isSame(story[at], event)) continue;
    if (at < place) which++;
    of++;
  }
  const first = Math.max(0, place - AROUND);
  const marks = story.slice(first, place + AROUND + 1).map(markOf);
  return { marks, own: place - first, which, of };
}

/** Whether a save was made at an event, and not at one whose place it has taken. */
export const isSaved = (event: StoryEvent | undefined, saved: SavedEvent | undefined): boolean =>
  !saved || (event !== undefined && markOf(event) === saved.marks[saved.own]);

/**
 * Where a save leads in a story whose author may have written on: to its event, wherever that stands now. Once it's gone,
 * the reader goes on behind what is left of the events before it.
 */
export function findPlace(
  story: readonly StoryEvent[],
  place: number,
  saved: SavedEvent | undefined,
): number {
  if (!saved) return place;
  const present = story.map(markOf);
  const places = present.flatMap((mark, at) => (mark === saved.marks[saved.own] ? [at] : []));
  if (places.length === saved.of) return places[saved.which];
  const found = findPassage(present, saved);
  if (found !== undefined && found < story.length) return found;
  return lastMoment(story, found ?? place);
}

/** What a passage has in common with a story up to some event, and where that leads. */
interface Fit {
  common: number;
  place: number;
}

const NOTHING: Fit = { common: 0, place: -1 };

/**
 * Compares a story with the events around a save's own as texts are compared: some may be gone, and others have come
 * between. The more often one is in the story, the less it says.
 */
function findPassage(story: readonly number[], { marks, own }: SavedEvent): number | undefined {
  const times = new Map<number, number>();
  for (const mark of story) times.set(mark, (times.get(mark) ?? 0) + 1);
  let best: Fit = { common: ENOUGH, place: -1 };
  // For the passage up to each of its events, and for nothing of it.
  let fits: Fit[] = [NOTHING, ...marks.map(() => NOTHING)];
  story.forEach((mark, here) => {
    const next = [NOTHING];
    marks.forEach((each, at) => {
      const { common, place } = fits[at + 1];
      let fit = better(next[at], { common: common - BETWEEN, place });
      if (each === mark) {
        const before = fits[at];
        const more = 1 / times.get(mark)! ** 2;
        fit = better(fit, { common: before.common + more, place: leadsTo(here, at - own, before) });
      }
      next.push(fit);
    });
    fits = next;
    best = better(best, fits[marks.length]);
  });
  return best.place < 0 ? undefined : best.place;
}

/** An event that was found, so many behind the save's own: what was found before it says more. */
function leadsTo(here: number, behind: number, { place }: Fit): number {
  if (behind <= 0) return behind === 0 ? here : here + 1;
  return place < 0 ? Math.max(0, here - behind) : place;
}

const better = (one: Fit, other: Fit) => (other.common > one.common ? other : one);

/** The last line or choice up to a place that stands in no block: nobody has chosen for the reader. */
function lastMoment(story: readonly StoryEvent[], place: number): number {
  for (let at = Math.min(place, story.length - 1); at > 0; at--) {
    const { Code, Indent } = story[at];
    if (Indent === 0 && TOLD.includes(Code)) return at;
  }
  return 0;
}
