import { quoted } from '../check/Spot';
import type { Step } from '../check/ways';
import type { GameEvent } from './event';

export const LINE = 100;
export const TALK = 221;
const PAUSE = 210;
export const FILM = 600;
export const JUMP = 206;
const CUT = 2062;
export const LEAVE_FOR = 2063;
const VISIT = 251;
export const TITLE = 208;
const LEAVE_LOOP = 209;
export const OPEN = 214;
const ELSE = 211;

/** Blocks by the events that begin them: what ends them, and what begins each of their options. */
export const BLOCKS: Record<number, { word: string; end: number; option?: number } | undefined> = {
  101: { word: 'choose', end: 102, option: 108 },
  1010: { word: 'choose', end: 102, option: 108 },
  1011: { word: 'choose', end: 102, option: 108 },
  204: { word: 'chooseButton', end: 205, option: 212 },
  200: { word: 'when', end: 201 },
  217: { word: 'when', end: 201 },
  202: { word: 'repeatForever', end: 203 },
};
const ENDLESS = 202;

/** The story to which an event leads; 0 for all others. */
export function targetOf({ code, argv }: GameEvent): number {
  if (code === CUT) return Number(argv[0]) && Number(argv[1]);
  return [JUMP, LEAVE_FOR, VISIT].includes(code) ? Number(argv[0]) : 0;
}

/** Reads the events of a story, which stand one after the other, as steps with others in them. */
export class EventSteps {
  readonly steps: Step[];
  private _at = 0;

  constructor(
    private readonly _events: readonly GameEvent[],
    /** Hears of each event, and of how many options it has. */
    private readonly _tell: (event: GameEvent, options?: number) => void,
  ) {
    this.steps = this._upTo([]);
  }

  /** The steps before one of these events. */
  private _upTo(ends: readonly number[]): Step[] {
    const steps: Step[] = [];
    for (; this._at < this._events.length; this._at++) {
      const event = this._events[this._at];
      if (ends.includes(event.code)) break;
      if (event.code === CUT && event.argv[0] === '0') this._passOver();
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
    while (this._at < this._events.length && this._events[this._at].code !== CUT);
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
    branches.push(this._upTo([ELSE, end]));
    if (event.code === ENDLESS) return { name: `${word}(...)`, loop: 'endless', branches };
    if (this._events[this._at]?.code === ELSE) {
      this._at++;
      branches.push(this._upTo([end]));
    } else branches.push([]);
    return { name: `${word}(...)`, branches };
  }
}

const NOTES: ReadonlySet<number> = new Set([107]);

function stepOf(event: GameEvent): Step[] {
  const { code, argv } = event;
  if (NOTES.has(code)) return [];
  const id = targetOf(event);
  if (code === LEAVE_LOOP) return [{ name: 'leaveLoop()', leaves: Number(argv[0]) }];
  if (code === TITLE) return [{ name: 'toTitle()', takesTime: true, isEnd: true, isLast: true }];
  if (code === VISIT) return [{ name: 'visit(...)', takesTime: true, leadsTo: [id] }];
  if (id)
    return [
      { name: code === CUT ? 'cutTo(...)' : 'goTo(...)', takesTime: true, isLast: true, leadsTo: [id] },
    ];
  if (code === LINE) return [{ name: quoted(argv[2]), takesTime: true }];
  return [{ name: 'what follows', takesTime: [TALK, PAUSE, OPEN, FILM].includes(code) }];
}
