import { gloableStaticData } from '../runtime/GloableStaticData';
import { int } from '../runtime/int';

export interface Point {
  x: number;
  y: number;
}

/** What a line may ask for beyond the usual. */
interface ExtraOptions {
  /** Pictures in place of the work's own, and where they stand. */
  box: string | undefined;
  boxAt: Point | undefined;
  name: string | undefined;
  nameAt: Point | undefined;
  /** The layer of the speaker, who steps forward. */
  speaker: number | undefined;
  /** The box goes with its line. */
  leavesBox: boolean;
}

/** Where a text that moves as a whole begins and ends: each axis has its kind of place and a place of its own. */
export interface Roll {
  frames: number;
  from: RollEnd;
  to: RollEnd;
}

export interface RollEnd {
  kinds: readonly [across: number, down: number];
  own: readonly [x: number, y: number];
}

/** A line as the message box reads it from its event. */
export interface MessageLine {
  /** Empty for a text that nobody speaks. */
  speaker: string;
  /** "red,green,blue"; empty for the colour of the text. */
  nameColor: string;
  text: string;
  /** A file of "Graphics/Face/". */
  face: string;
  isFaceLeft: boolean;
  /** 0 top, 1 middle, 2 bottom. */
  place: number;
  /** Frames after each character, for readers who want it slow. */
  pace: number;
  hasBox: boolean;
  extra: ExtraOptions | undefined;
  roll: Roll | undefined;
}

const EXTRA = 16;
const ROLL = 17;

export function readLine(args: readonly string[]): MessageLine {
  const [speaker = '', nameColor = '', text = '', face = '', side, place, pace, box] = args;
  return {
    speaker,
    nameColor,
    text,
    face,
    isFaceLeft: side === '0',
    place: int(place),
    pace: gloableStaticData.DRAW_TALK_SPEED[int(pace)] ?? 0,
    hasBox: box === '1',
    extra: args[EXTRA] ? readExtra(args[EXTRA]) : undefined,
    roll: args[ROLL] ? readRoll(args[ROLL]) : undefined,
  };
}

/** The message box that a line is told in; the second and third stay while others speak. */
export function boxOfLine(args: readonly string[]): number {
  if (!args[EXTRA]) return 0;
  const [isOn, box] = (fieldsOf(args[EXTRA])[3] ?? []).map(int);
  return isOn === 1 && (box === 0 || box === 1) ? box + 1 : 0;
}

function readExtra(text: string): ExtraOptions {
  const parts = fieldsOf(text);
  const on = (part: number) => (int(parts[part]?.[0]) === 1 ? parts[part] : undefined);
  const [box, boxAt, speaker, name, nameAt] = [0, 1, 2, 4, 5].map(on);
  return {
    box: box?.[1],
    boxAt: boxAt && { x: Number.parseFloat(boxAt[1]) || 0, y: Number.parseFloat(boxAt[2]) || 0 },
    name: name?.[1],
    nameAt: nameAt && { x: int(nameAt[1]) || 0, y: int(nameAt[2]) || 0 },
    speaker: speaker && int(speaker[1]),
    leavesBox: int(parts[3]?.[2]) === 1,
  };
}

function readRoll(text: string): Roll | undefined {
  const [[isOn], [frames] = [], ...ends] = fieldsOf(text);
  if (int(isOn) !== 1) return undefined;
  const pair = (part: number): [number, number] => [int(ends[part]?.[0]) || 0, int(ends[part]?.[1]) || 0];
  return {
    frames: int(frames) || 0,
    from: { kinds: pair(0), own: pair(2) },
    to: { kinds: pair(1), own: pair(3) },
  };
}

/** "1,2|3" */
const fieldsOf = (text: string) => text.split('|').map(part => part.split(','));
