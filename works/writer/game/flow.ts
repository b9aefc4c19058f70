import { StoryCode } from '../../../codec/StoryCode';
import { type Options, optionsIn } from '../options';
import { event, frames, type GameEvent } from './event';
import { plainSigns } from './plainSigns';
import type { ButtonPlace, Place } from './records';
import type { Story } from './Story';
import { type GamePart, within } from './script';
import { Condition } from './values';

// Conditions

/** Several of which one is enough. */
export class AnyOf {
  constructor(readonly conditions: readonly Condition[]) {}
}

export const anyOf = (...conditions: Condition[]) => new AnyOf(conditions);

/** One condition, several that must all hold, or `anyOf` them. */
export type Conditions = Condition | readonly Condition[] | AnyOf;

export function when(conditions: Conditions, yes: GamePart, no?: GamePart): GamePart {
  const otherwise = no === undefined ? [] : [event(StoryCode.ELSE), within(no)];
  return [test(conditions, no !== undefined), within(yes), otherwise, event(StoryCode.CONDITION_END)];
}

function test(conditions: Conditions, hasElse: boolean): GameEvent {
  if (conditions instanceof Condition && !conditions.isAdvanced) {
    return event(StoryCode.CONDITION, ...conditions.fields, hasElse, '');
  }
  const isAny = conditions instanceof AnyOf;
  const all = isAny ? conditions.conditions : [conditions as Condition | Condition[]].flat();
  return event(
    StoryCode.CONDITIONS,
    !isAny,
    hasElse,
    '',
    all.length,
    ...all.map(({ fields }) => fields.join('&')),
  );
}

// Loops

/** Goes on until `leaveLoop`. */
export const repeatForever = (...body: GamePart[]): GamePart => [
  event(StoryCode.LOOP),
  within(body),
  event(StoryCode.LOOP_END),
];

/** Leaves the loop around it, or so many of them. */
export const leaveLoop = (loops = 1) => event(StoryCode.LEAVE_LOOP, loops);

export const repeatWhile = (conditions: Conditions, ...body: GamePart[]) =>
  repeatForever(when(conditions, body, leaveLoop()));

// Choices

/** An option with what the plain ones don't have. */
export class Option {
  constructor(
    readonly parts: GamePart,
    readonly condition?: Condition,
    /** A button of its own, and where its text stands beside it; without that it stands on it. */
    readonly look?: { button: ButtonPlace; text?: Place },
  ) {}
}

export const onlyIf = (condition: Condition, ...parts: GamePart[]) => new Option(parts, condition);

export const shownAs = (button: ButtonPlace, text: Place | undefined, ...parts: GamePart[]) =>
  new Option(parts, undefined, { button, text });

export interface ChoiceSettings {
  /** Where the first option stands; all stand in the middle unless told otherwise. */
  at?: Place;
  /** How long the reader has, and what happens when he doesn't choose; without that the last option is taken. */
  seconds?: number;
  late?: GamePart;
  /** Shows the time that is left, with pictures in "Graphics/Other/". */
  bar?: Place & { back: string; fill: string };
  /** A picture in "Graphics/UI/". */
  background?: Place & { picture: string };
}

const LATE = 'PELTIMEOVER|';

/**
 * Lets the reader choose. Behind each title stands what follows it: `choose({ 'Open it': [...], Wait: [] })`. Titles that
 * are whole numbers are written as pairs: `choose([['10', [...]], ['2', []]])`.
 */
export function choose(options: Options<GamePart | Option>, settings: ChoiceSettings = {}): GamePart {
  const all = optionsIn(options).map(([title, option]) => ({
    title: plainSigns(title),
    ...(option instanceof Option ? option : new Option(option)),
  }));
  const isPlain =
    Object.keys(settings).length === 0 && all.every(({ condition, look }) => !condition && !look);
  if (settings.late !== undefined) all.push({ title: LATE, parts: settings.late });
  const header = isPlain
    ? captioned(event(StoryCode.TEXT_CHOICE, ...all.map(({ title }) => title)), all, 0)
    : advancedChoice(all, settings);
  return [header, branches(StoryCode.TEXT_OPTION, all), event(StoryCode.TEXT_CHOICE_END)];
}

const branches = (marker: number, options: readonly { parts: GamePart }[]): GamePart =>
  options.map(({ parts }) => [within(event(marker)), within(parts, 2)]);

type TitledOption = Option & { title: string };

/** Titles that stand on buttons, from the first one on; each option has so many arguments. */
const captioned = (
  choice: GameEvent,
  options: readonly TitledOption[],
  first: number,
  length = 1,
): GameEvent => ({
  ...choice,
  captions: options.flatMap(({ title, look, condition }, at) =>
    title === LATE || look?.text
      ? []
      : [{ at: first + at * length, style: look?.button.style, isConditional: condition !== undefined }],
  ),
});

function advancedChoice(options: TitledOption[], settings: ChoiceSettings): GameEvent {
  const { at, seconds = 0, bar, background } = settings;
  const place = [!at, at?.x ?? 0, at?.y ?? 0, seconds] as const;
  const timeBar = [bar?.back ?? '', bar?.fill ?? '', bar?.x ?? 0, bar?.y ?? 0] as const;
  const hasLooks = options.some(({ look }) => look);
  const conditionOf = ({ condition }: TitledOption) => condition?.fields.join() ?? '';
  if (!background && !hasLooks) {
    const fields = options.flatMap(option => [option.title, conditionOf(option)]);
    const header = [`PELTEXT|${options.length}`, ...place, ...timeBar];
    return captioned(event(StoryCode.ADVANCED_TEXT_CHOICE, ...header, ...fields), options, header.length, 2);
  }
  const behind = [!!background, background?.picture ?? '', background?.x ?? 0, background?.y ?? 0] as const;
  const fields = options.flatMap(option => [option.title, conditionOf(option), lookOf(option)]);
  const header = [options.length, ...place, ...timeBar, ...behind, '', hasLooks];
  return captioned(event(StoryCode.STYLED_TEXT_CHOICE, ...header, ...fields), options, header.length, 3);
}

function lookOf({ look }: TitledOption): string {
  if (!look) return '';
  const { button, text } = look;
  const beside = text ? [0, text.x, text.y] : [1];
  return [button.style.index, button.x, button.y, ...beside].join();
}

/** Lets the reader choose among buttons that stand on the scene. */
export const chooseButton = (
  ...options: (readonly [button: ButtonPlace, ...parts: GamePart[]])[]
): GamePart => [
  event(StoryCode.BUTTON_CHOICE, ...options.map(([{ style, x, y }]) => [style.index, x, y].join())),
  branches(
    212,
    options.map(([, ...parts]) => ({ parts })),
  ),
  event(StoryCode.BUTTON_CHOICE_END),
];

// Ways from story to story

export interface JumpSettings {
  /** Seconds in which pictures and sounds fade, or each of them. */
  fade?: number | { pictures?: number; sounds?: number };
}

/** The number of a story is settled when the work is written out. */
const numberOf = (story: Story) => () => story.id;

/** Goes on with another story. */
export function goTo(story: Story, { fade = 0 }: JumpSettings = {}): GameEvent {
  const id = numberOf(story);
  if (typeof fade === 'number') return event(StoryCode.JUMP, id, fade > 0, '', frames(fade));
  const { pictures = 0, sounds = 0 } = fade;
  const apart = [pictures > 0, frames(pictures), '', sounds > 0, frames(sounds)] as const;
  return event(StoryCode.JUMP, id, false, '', 0, true, ...apart);
}

/** The same at once, as it stands. */
export const cutTo = (story: Story) => event(StoryCode.CUT, 1, numberOf(story));

/** From a screen of the work's own: closes it, and clears the scene. */
export const leaveFor = (story: Story) => event(StoryCode.LEAVE_SCREEN_FOR_STORY, numberOf(story));

/** A detour: at its end the story goes on here. */
export const visit = (story: Story) => event(StoryCode.CALL_STORY, numberOf(story));

/** Written, and not told. */
export const leftOut = (...parts: GamePart[]): GamePart => [
  event(StoryCode.CUT, 0, 0),
  parts,
  event(StoryCode.CUT, 0, 1),
];

export const toTitle = (fade = 0) => event(StoryCode.TITLE, fade > 0, frames(fade));

// Waits

export const pause = (seconds: number) => event(StoryCode.PAUSE, frames(seconds));

/** Lines go on by themselves. */
export const autoPlay = (isOn: boolean) => event(StoryCode.AUTO_PLAY, isOn);
export const quickPlay = (isOn: boolean) => event(StoryCode.QUICK_PLAY, isOn);

// Notes

/** Stays in the story and does nothing. */
export const comment = (text: string) => event(StoryCode.NOTE, text);

/** An event that hides in a note. */
export function inNote({ code, argv }: GameEvent): GameEvent {
  if (argv.some(argument => argument.includes('|'))) throw new Error(`a note can't hold "${argv}"`);
  // A way has its story's number only when the work is written out.
  return event(StoryCode.NOTE, () => ['@i~', code, '|', [argv.length, ...argv].join('|')].join(''));
}

/** From a screen of the work's own: lets the reader buy flowers. */
export const topUp = () => event(StoryCode.NOTE, 'call_pay');

export interface AdvertSettings {
  /** Remembers that it was watched. */
  key: string;
  /** Minutes until it's offered again; once a reader unless told otherwise. */
  every?: number;
  /** Asked before it. */
  question?: string;
  thanks?: string;
}

/** An advert that must be watched before the story goes on; put first into an option, it marks that. */
export const advert = ({ key, every = -1, question = '', thanks = '' }: AdvertSettings) =>
  event(StoryCode.NOTE, ['call_ad', '', question, thanks, every, 0, key].join('@@'));

/** Belongs to an effect that players don't have any more. */
export const lifeLine = () => event(StoryCode.LIFE_LINE);
