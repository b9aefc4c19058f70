import { ScriptCode } from '../../codec/ScriptCode';
import type { Operation } from '../../src/engine/corePack/core/cmdEvent/operations';
import type { GestureEntry } from '../../src/engine/corePack/core/cmdEvent/WaitOperate';
import type { CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import { noteLine } from './authorsLine';
import type { Chapter } from './Chapter';
import { command } from './commands';
import { needText } from './needText';
import { type Options, optionsIn } from './options';
import { type Branch, type Moment, narration, type Part } from './script';
import { type Amount, operandOf } from './values';

/** One condition, or several that must all hold. */
export type Conditions = Operation | Operation[];

const listed = (conditions: Conditions): Operation[] => noteLine([conditions].flat());

/** Something that is only there while its conditions hold. */
export class Conditional<T> {
  constructor(
    readonly conditions: Operation[],
    readonly content: T,
  ) {}
}

export const onlyIf = <T>(conditions: Conditions, content: T) => new Conditional(listed(conditions), content);

const contentOf = <T>(item: T | Conditional<T>): { conditions: Operation[]; content: T } =>
  item instanceof Conditional ? item : { conditions: [], content: item };

const branching = (code: Parameters<typeof command>[0], name: string, data: Branch[]): Moment => ({
  cmd_event: command(code, name, { data }),
});

/**
 * Lets the reader choose. Behind each title stands what follows it: `choice({ 'Open it': [...], Wait: [] })`. Titles that
 * are whole numbers are written as pairs: `choice([['10', [...]], ['2', []]])`.
 */
export function choice(options: Options<Part | Conditional<Part>>): Moment {
  const data = optionsIn(options).map(([title, option]) => {
    const { conditions, content } = contentOf(option);
    return { title, conditions, sequence_list: content };
  });
  return branching(ScriptCode.SHOW_TEXT_DIFF, 'show_text_diff', data);
}

export function when(conditions: Conditions, yes: Part, no: Part = []): Moment {
  return branching(ScriptCode.COMPARE_IF, 'compare_if', [
    { conditions: listed(conditions), sequence_list: yes },
    { sequence_list: no },
  ]);
}

// Loops

export function repeat(times: Amount, body: Part): Moment {
  const whileNum = { var_operate: operandOf(times) };
  return branching(ScriptCode.WHILE_EVENT, 'while_event', [
    { conditionType: 1, whileNum, sequence_list: body },
  ]);
}

export function repeatWhile(conditions: Conditions, body: Part): Moment {
  const loop = { conditionType: 2, conditions: listed(conditions), sequence_list: body };
  return branching(ScriptCode.WHILE_EVENT, 'while_event', [loop]);
}

/** Goes on until `leaveLoop`. */
export function repeatForever(body: Part): Moment {
  return branching(ScriptCode.WHILE_EVENT, 'while_event', [{ conditionType: 0, sequence_list: body }]);
}

export const leaveLoop = (): Moment => ({ cmd_event: command(ScriptCode.BREAK_EVENT, 'break_event') });

// Jumps

type Target = Chapter | Conditional<Chapter>;

export interface JumpSettings {
  /** Seconds in which the curtain falls and rises; the usual ones take 0.8 each. */
  fade?: { out: number; in: number };
  /** Tells the reader that an ending is near. */
  showsTip?: boolean;
  /** A child chapter of the same mode goes on from this screen. */
  keepsScreen?: boolean;
}

/** Goes to the first chapter whose conditions hold; when there is none, the story goes on here. */
export const goTo = (targets: Target | Target[], settings?: JumpSettings) => jump(targets, settings, 0);

/** Lets the reader choose the next chapter by its name. */
export const offerChapters = (targets: Target[], settings?: JumpSettings) => jump(targets, settings, 1);

function jump(
  targets: Target | Target[],
  settings: JumpSettings = {},
  is_free_select: number,
): CommandRecord {
  if ('tells' in settings) throw new Error('several chapters stand in a list: goTo([light, dark])');
  const { fade, showsTip = false, keepsScreen = false } = settings;
  const data = [targets].flat().map(target => {
    const { conditions, content: chapter } = contentOf(target);
    if (!chapter) throw new Error('nothing stands where a chapter should: is its name misspelt?');
    if (chapter.isEnding && conditions.length > 0) {
      throw new Error(
        `the conditions of the ending "${chapter.name}" belong to the ending itself, as "needs"`,
      );
    }
    const [code, name] = chapter.isEnding
      ? ([ScriptCode.SWITCH_END, 'switch_end'] as const)
      : ([ScriptCode.SWITCH_CHAPTER, 'switch_chapter'] as const);
    // It may get another id until it's written out.
    const place = {
      get id() {
        return chapter.id;
      },
    };
    return { title: chapter.name, conditions, sequence_list: [command(code, name, place)] };
  });
  return command(ScriptCode.SWITCH_CHAPTER_LIST, 'switch_chapter_list', {
    data,
    is_free_select,
    is_show_end_chapter_tips: showsTip,
    is_plotIndependent: keepsScreen ? 1 : 0,
    effect_type: fade ? 1 : 0,
    fade_in_time: fade?.in,
    fade_out_time: fade?.out,
  });
}

// Texts without a speaker

/** Narration at the top, in the middle or at the bottom of the screen; a plain text stands at the bottom. */
export function aside(text: string, place: 'middle' | 'top' | 'bottom' = 'bottom'): Moment {
  const main = narration(text);
  main.argv.text_pos = ['middle', 'top', 'bottom'].indexOf(place);
  return { cmd_event: main };
}

/** A system line in a chat; other modes pass over it. */
export const notice = (text: string): Moment => ({
  cmd_event: command(ScriptCode.SHOW_TEXT_MIDDLE, 'show_text_middle', { text: needText(text) }),
});

/** Seconds that a message needs to be read: to find it, and for each of its characters. */
const READING = { glance: 0.5, character: 0.09 };

/** Messages that come faster than anybody can answer: each stays until it can have been read, and the next is there. */
export const inARush = (...messages: Moment[]): Moment[] =>
  messages.map(({ cmd_event }) => {
    const { text } = cmd_event.argv;
    const seconds = READING.glance + READING.character * text.length;
    return {
      cmd_event: { ...cmd_event, argv: { ...cmd_event.argv, text: `${text}#w[${seconds.toFixed(1)}]#>` } },
    };
  });

/** Stays in the script and does nothing. */
export const comment = (text: string) => command(ScriptCode.COMMENT, 'annotation', { text });

// Waits

/** Holds the story after the line, for so many seconds. */
export const pause = (seconds: Amount) =>
  command(ScriptCode.WAIT_EVENT, 'wait_event', { time: { var_operated: operandOf(seconds) } });

export const GESTURES = { tap: '1', hold: '2', swipe: '3', pinch: '4', smear: '5', speak: '8' } as const;
const SWIPES = { left: 0, right: 1, up: 2, down: 3 } as const;
const PINCHES = { together: 0, apart: 1 } as const;
const WHOLE_SCREEN = { left: 0, top: 0, right: 1, bottom: 1 };

/** Something that the reader does with his fingers, and what follows it. */
export type Gesture = GestureSettings &
  (
    | { type: 'swipe'; to: keyof typeof SWIPES }
    | { type: 'pinch'; to: keyof typeof PINCHES }
    | { type: 'tap' | 'hold' | 'smear' | 'speak'; to?: undefined }
  );

interface GestureSettings {
  /** How often he taps. */
  times?: number;
  /** How long he holds, in whole seconds. */
  seconds?: number;
  /** Where it counts, in fractions of the screen; everywhere unless told otherwise. */
  area?: GestureEntry['operateArea'];
  /** Seconds until a hand shows him what to do; at once unless told otherwise. */
  hintAfter?: number;
  leadsTo?: Part;
}

/**
 * Waits until the reader has done one of these: `waitFor({ type: 'hold', seconds: 1 })`. Several of them, each with what it
 * `leadsTo`, are a choice without words.
 */
export function waitFor(...gestures: Gesture[]): Moment {
  const data = gestures.map(({ type, times = 1, seconds = 1, to, area, hintAfter = 0, leadsTo = [] }) => ({
    operateType: GESTURES[type],
    operatePara: {
      clickNum: times,
      clickTime: seconds,
      sildeDir: SWIPES[to as keyof typeof SWIPES],
      scalePara: PINCHES[to as keyof typeof PINCHES],
    },
    operateArea: area ?? WHOLE_SCREEN,
    ShowGuideTime: hintAfter,
    sequence_list: leadsTo,
  }));
  return branching(ScriptCode.WAIT_OPERATE, 'wait_operate', data);
}

/** Offers an advert; only the apps show one. */
export const advert = (watched: Part, missed: Part = []): Moment =>
  branching(ScriptCode.WATCH_AD, 'watch_ad', [{ sequence_list: watched }, { sequence_list: missed }]);

/** The login that minors need in an app around this one work. */
export const login = (): Moment => ({ cmd_event: command(ScriptCode.Addiction, 'addiction') });
