import { StoryCode } from '../../../codec/StoryCode';
import { event, frames, type GameEvent } from './event';
import { plainSigns } from './plainSigns';
import type { Colour, Place } from './records';

const PACES = ['very fast', 'fast', 'normal', 'slow', 'very slow'] as const;
const PLACES = ['top', 'middle', 'bottom'] as const;
const ROLL_ENDS = ['start', 'middle', 'end'] as const;

type RollEnd = readonly [
  across: (typeof ROLL_ENDS)[number] | number,
  down: (typeof ROLL_ENDS)[number] | number,
];

export interface LineSettings {
  nameColour?: Colour;
  /** A file of "Graphics/Face/". It stands on the box as large as it is. */
  face?: string;
  faceSide?: 'left' | 'right';
  place?: (typeof PLACES)[number];
  pace?: (typeof PACES)[number];
  /** The text stands alone. */
  withoutBox?: boolean;
  /** Others boxes than the work's usual ones, files of "Graphics/UI/", and where they stand. */
  box?: { picture?: string; at?: Place; namePicture?: string; nameAt?: Place };
  /** The layer of the speaker, who steps forward. */
  stepsForward?: number;
  /** A box that stays while others speak, unless it's the line's alone. */
  staysIn?: 'second' | 'third';
  leavesBox?: boolean;
  /** Moves over the screen as a whole, as after a film. */
  rolls?: { seconds: number; from: RollEnd; to: RollEnd };
  /** Names the line to voices that are recorded apart from the work. */
  voice?: number;
}

const BOTTOM = 2;
const NORMAL = 2;
const CUSTOM = 3;
/** Arguments between those of every line and the extra ones. */
const UNUSED = Array<string>(8).fill('');

/** A line of somebody; nobody speaks one without a name. Values stand for themselves in it. */
export function says(speaker: string, text: string, settings: LineSettings = {}): GameEvent {
  const { nameColour, face = '', faceSide, place, pace, withoutBox = false, voice } = settings;
  const side = faceSide === 'right' ? 1 : 0;
  const where = place ? PLACES.indexOf(place) : BOTTOM;
  const speed = pace ? PACES.indexOf(pace) : NORMAL;
  const [name, told] = [speaker, text].map(plainSigns);
  const common = [name, nameColour?.join() ?? '', told, face, side, where, speed, !withoutBox] as const;
  const extra = extraFields(settings);
  const roll = rollFields(settings);
  if (!extra && !roll && voice === undefined) return event(StoryCode.LINE, ...common);
  return event(StoryCode.LINE, ...common, ...UNUSED, extra, roll, voice ?? '');
}

/** Somebody who has a usual look: `const mei = speaker('Mei', { face: 'mei.png' })`, then `mei('Hello.')`. */
export const speaker =
  (name: string, usual: LineSettings = {}) =>
  (text: string, own: LineSettings = {}): GameEvent =>
    says(name, text, { ...usual, ...own });

const switched = (isOn: unknown, ...fields: (string | number)[]) => [isOn ? 1 : 0, ...fields].join();
const placed = (place?: Place) => switched(place, place?.x ?? 0, place?.y ?? 0);

function extraFields({ box, stepsForward, staysIn, leavesBox = false }: LineSettings): string {
  if (!box && stepsForward === undefined && !staysIn && !leavesBox) return '';
  return [
    switched(box?.picture, box?.picture ?? ''),
    placed(box?.at),
    switched(stepsForward !== undefined, stepsForward ?? 0, 0),
    switched(staysIn, staysIn === 'third' ? 1 : 0, leavesBox ? 1 : 0),
    switched(box?.namePicture, box?.namePicture ?? ''),
    placed(box?.nameAt),
  ].join('|');
}

function rollFields({ rolls }: LineSettings): string {
  if (!rolls) return '';
  const { seconds, from, to } = rolls;
  const typeOf = (end: RollEnd[number]) => (typeof end === 'number' ? CUSTOM : ROLL_ENDS.indexOf(end));
  const placeOf = (end: RollEnd[number]) => (typeof end === 'number' ? end : 0);
  const fields = [from.map(typeOf), to.map(typeOf), from.map(placeOf), to.map(placeOf)];
  return [1, frames(seconds), ...fields].join('|');
}
