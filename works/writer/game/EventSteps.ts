import { StoryCode } from '../../../codec/StoryCode';
import { quoted, Spot } from '../check/Spot';
import type { Step } from '../check/ways';
import { askedBy, changedBy } from './EventNumbers';
import type { GameEvent } from './event';

interface Block {
  word: string;
  end: number;
  option?: number;
}

const AMONG_TEXTS: Block = { word: 'choose', end: StoryCode.TEXT_CHOICE_END, option: StoryCode.TEXT_OPTION };
const AMONG_BUTTONS: Block = {
  word: 'chooseButton',
  end: StoryCode.BUTTON_CHOICE_END,
  option: StoryCode.BUTTON_OPTION,
};

/** Blocks by the events that begin them: what ends them, and what begins each of their options. */
export const BLOCKS: Record<number, Block | undefined> = {
  [StoryCode.TEXT_CHOICE]: AMONG_TEXTS,
  [StoryCode.ADVANCED_TEXT_CHOICE]: AMONG_TEXTS,
  [StoryCode.STYLED_TEXT_CHOICE]: AMONG_TEXTS,
  [StoryCode.BUTTON_CHOICE]: AMONG_BUTTONS,
  [StoryCode.CONDITION]: { word: 'when', end: StoryCode.CONDITION_END },
  [StoryCode.CONDITIONS]: { word: 'when', end: StoryCode.CONDITION_END },
  [StoryCode.LOOP]: { word: 'repeatForever', end: StoryCode.LOOP_END },
};

/** Events that name a story first. */
const LEAD_ELSEWHERE: ReadonlySet<number> = new Set([
  StoryCode.JUMP,
  StoryCode.LEAVE_SCREEN_FOR_STORY,
  StoryCode.CALL_STORY,
]);
/** Beside lines, blocks and ways to other stories. */
const TAKE_TIME: ReadonlySet<number> = new Set([
  StoryCode.CHAT_MESSAGE,
  StoryCode.PAUSE,
  StoryCode.OPEN_SCREEN,
  StoryCode.VIDEO,
]);

/** The story to which an event leads; 0 for all others. */
export function targetOf({ code, argv }: GameEvent): number {
  if (code === StoryCode.CUT) return Number(argv[0]) && Number(argv[1]);
  return LEAD_ELSEWHERE.has(code) ? Number(argv[0]) : 0;
}

/** Reads the events of a story, which stand one after the other, as steps with others in them. */
export class EventSteps {
  readonly steps: Step[];
  private _at = 0;

  constructor(
    private readonly _events: readonly GameEvent[],
    /** Hears of each event, and of how many options it has. */
    private readonly _tell: (event: GameEvent, options?: number) => void,
    /** Readers can change numbers wherever they are. */
    private readonly _asksAnew = false,
  ) {
    this.steps = this._upTo([]);
  }

  /** The steps before one of these events. */
  private _upTo(ends: readonly number[]): Step[] {
    const steps: Step[] = [];
    for (; this._at < this._events.length; this._at++) {
      const event = this._events[this._at];
      if (ends.includes(event.code)) break;
      if (event.code === StoryCode.CUT && event.argv[0] === '0') this._passOver();
      else if (BLOCKS[event.code]) steps.push(this._block(event));
      else {
        this._tell(event);
        steps.push(...stepOf(event));
      }
    }
    return steps;
  }

  /** What is written and not told. */
  private _passOver(): void {
    do this._at++;
    while (this._at < this._events.length && this._events[this._at].code !== StoryCode.CUT);
  }

  private _block(event: GameEvent): Step {
    const { word, end, option } = BLOCKS[event.code]!;
    const branches: Step[][] = [];
    this._at++;
    if (option) {
      while (this._events[this._at]?.code === option) {
        this._at++;
        branches.push(this._upTo([option, end]));
      }
      this._tell(event, branches.length);
      return { name: `${word}(...)`, takesTime: true, branches };
    }
    branches.push(this._upTo([StoryCode.ELSE, end]));
    if (event.code === StoryCode.LOOP) {
      const { line } = new Spot('').at(event.argv);
      return { name: `${word}(...)`, line, loop: 'endless', branches };
    }
    if (this._events[this._at]?.code === StoryCode.ELSE) {
      this._at++;
      branches.push(this._upTo([end]));
    } else branches.push([]);
    return { name: `${word}(...)`, asksFor: this._asksAnew ? undefined : askedBy(event), branches };
  }
}

function stepOf(event: GameEvent): Step[] {
  const { code, argv } = event;
  const changes = changedBy(event);
  if (code === StoryCode.NOTE && changes !== 'any') return [];
  const id = targetOf(event);
  if (code === StoryCode.LEAVE_LOOP) return [{ name: 'leaveLoop()', leaves: Number(argv[0]) }];
  if (code === StoryCode.TITLE) return [{ name: 'toTitle()', takesTime: true, isEnd: true, isLast: true }];
  if (code === StoryCode.CALL_STORY)
    return [{ name: 'visit(...)', takesTime: true, leadsTo: [id], changes: 'any' }];
  if (id) {
    const name = code === StoryCode.CUT ? 'cutTo(...)' : 'goTo(...)';
    return [{ name, takesTime: true, isLast: true, leadsTo: [id] }];
  }
  if (code === StoryCode.LINE) return [{ name: quoted(argv[2]), takesTime: true }];
  return [{ name: 'what follows', takesTime: TAKE_TIME.has(code), changes }];
}
