import { ScriptCode } from '../../../../codec/ScriptCode';
import { CoreType } from '../../config/CoreType';
import { NqCommon } from '../../sal/NqCommon';
import type { CommandHandlers } from './ViewManager';

/** What commands take off a screen. "Changes" are what image commands have done to a part that stays. */
export type ScreenPart =
  | 'illustration'
  | 'narration'
  /** The speech boxes; the figures stay. In the bust dialogue the speaker leaves with it. */
  | 'speech'
  | 'choice'
  | 'backgroundChanges'
  | 'foregroundChanges'
  | 'roleChanges'
  | 'illustrationChanges';

/** A command by the name of its handler, those included that only the reader's path looks at. */
export type Comer = keyof CommandHandlers | 'wait_operate' | 'show_scene' | 'comment';

/** The handlers of what tells a text. */
export const TELLERS = {
  [ScriptCode.SHOW_TEXT]: 'show_text',
  [ScriptCode.SHOW_TEXT_MIDDLE]: 'show_text_middle',
  [ScriptCode.SHOW_CG]: 'show_cg',
  [ScriptCode.SHOW_ASIDE]: 'show_aside',
} as const satisfies Record<number, Comer>;

interface Row {
  always?: readonly ScreenPart[];
  /** When the command has a text to be read. */
  withText?: readonly ScreenPart[];
  /** When another picture comes, or the last one goes. */
  withOther?: readonly ScreenPart[];
  /** In the wide layout, with or without a text. */
  inWideLayout?: readonly ScreenPart[];
}

type Table = Partial<Record<Comer, Row>>;

/** Each illustration begins as its picture is. */
const PICTURES: Table = {
  change_bg: { always: ['backgroundChanges'] },
  change_fg: { always: ['foregroundChanges'] },
  show_cg: { always: ['illustrationChanges'] },
};

/** Lines, and an illustration or narration over those who speak them. */
const TALK: Table = {
  ...PICTURES,
  show_text: { always: ['illustration', 'narration', 'choice'] },
  show_cg: { always: ['illustrationChanges', 'choice'], withText: ['narration', 'speech'] },
  show_aside: { always: ['choice'], withText: ['illustration', 'speech'] },
  /** A line that only carries side commands, or a jump. */
  clear_diff: { always: ['choice'] },
};

/** Lines before a background, which takes along what lay over the last one. */
const SCENE: Table = {
  ...TALK,
  change_bg: { always: ['backgroundChanges'], withOther: ['illustration', 'narration'] },
  change_fg: { always: ['foregroundChanges'], withOther: ['illustration', 'narration'] },
  /** Before a performance, and before a jump. */
  fade_message: { always: ['illustration', 'narration'] },
};

/** What each mode's commands take off its screen. Its view and its path decoder both go by it. */
const TABLES: Readonly<Record<number, Table | undefined>> = {
  [CoreType.CHATCORE]: {
    ...SCENE,
    show_text_middle: TALK.show_text,
    // What image commands have done to the scene stays with another picture; only its place is forgotten.
    change_bg: { withOther: SCENE.change_bg?.withOther },
    change_fg: { withOther: SCENE.change_fg?.withOther },
  },
  [CoreType.PHONE_CORE]: SCENE,
  [CoreType.BUSTCORE]: {
    ...SCENE,
    // The speaker has no place beside a picture there.
    show_cg: { ...SCENE.show_cg, inWideLayout: ['speech'] },
    show_aside: { ...SCENE.show_aside, inWideLayout: ['speech'] },
    change_bg: { always: ['backgroundChanges', 'illustration', 'narration', 'speech'] },
    change_fg: { always: ['foregroundChanges', 'illustration', 'narration'] },
    role_fade_out: { always: ['speech'] },
  },
  [CoreType.HALFCORE]: {
    ...SCENE,
    show_text: { always: ['illustration', 'narration', 'choice', 'roleChanges'] },
    /** Which roles leave is told by the exit, or by the walk, which leaves one of them alone on the stage. */
    role_fade_out: { always: ['roleChanges'] },
    half_move_to: { always: ['speech', 'roleChanges'] },
  },
};

export interface Arrival {
  hasText?: boolean;
  /** It brings another picture than the one on show, or takes that one away. */
  isOther?: boolean;
}

/** The parts that leave a mode's screen when a command comes. */
export function takenOff(mode: number, comer: Comer, { hasText, isOther }: Arrival = {}): Set<ScreenPart> {
  const row = (TABLES[mode] ?? PICTURES)[comer] ?? {};
  const { always = [], withText = [], withOther = [], inWideLayout = [] } = row;
  return new Set([
    ...always,
    ...(hasText ? withText : []),
    ...(isOther ? withOther : []),
    ...(NqCommon.isSpecialShowShowUI ? inWideLayout : []),
  ]);
}
