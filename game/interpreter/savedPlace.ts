import { StoryCode, TEXT_CHOICES, TOLD_ON_STAGE } from '../../codec/StoryCode';
import type { StoryEvent } from '../data/DStory';
import type { SavedEvent } from '../saves/FrameInfo';

const CHOICES: readonly number[] = [...TEXT_CHOICES, StoryCode.BUTTON_CHOICE];
const TOLD: readonly number[] = [...TOLD_ON_STAGE, StoryCode.CHAT_MESSAGE];

const isSame = (one: StoryEvent, other: StoryEvent) =>
  one.Code === other.Code &&
  one.Argv.length === other.Argv.length &&
  one.Argv.every((argument, at) => argument === other.Argv[at]);

const placesOf = (story: readonly StoryEvent[], event: StoryEvent) =>
  story.flatMap((each, place) => (isSame(each, event) ? [place] : []));

/** What a save notes of an event; nothing behind the last one. */
export function savedEvent(story: readonly StoryEvent[], place: number): SavedEvent | undefined {
  const event = story[place];
  if (!event) return undefined;
  const places = placesOf(story, event);
  const { Code, Indent, Argv } = event;
  return { Code, Indent, Argv, which: places.indexOf(place), of: places.length };
}

/**
 * Where a save leads in a story whose author may have written on: to its event, wherever that stands now, or near it. Of
 * several equal ones it's only known while there are as many.
 */
export function findPlace(
  story: readonly StoryEvent[],
  place: number,
  saved: SavedEvent | undefined,
): number {
  if (!saved) return place;
  const places = placesOf(story, saved);
  return places.length === saved.of ? places[saved.which] : placeNear(story, place, saved);
}

/**
 * What has come in place of a line will do, unless it stands in a block that the reader hasn't entered. Else he's at the
 * last moment before it, and nobody has chosen for him.
 */
function placeNear(story: readonly StoryEvent[], place: number, { Code, Indent }: SavedEvent): number {
  const there = story[place];
  if (there && there.Indent <= Indent && (there.Code === Code || !CHOICES.includes(Code))) return place;
  let depth = there ? Indent : 0;
  for (let at = Math.min(place, story.length - 1); at > 0; at--) {
    const event = story[at];
    if (event.Indent > depth) continue;
    depth = event.Indent;
    if (TOLD.includes(event.Code)) return at;
  }
  return 0;
}
