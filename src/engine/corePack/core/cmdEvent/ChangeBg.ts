import { STATIC_RES } from '../../../resources/STATIC_RES';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';

/** One leg of a camera move. */
export interface ChangeBgTween {
  /** The side of the picture that comes into view: 1 top, 2 bottom, 3 left, 4 right. */
  moveDirection: number;
  /** In milliseconds. */
  moveTime: number;
  /** 1 even, 2 faster and faster, 3 slower and slower. */
  moveSpeedType: number;
}

/** The camera move as scripts have it; times in seconds. */
export interface CameraMove {
  move_style?: number;
  move_single?: {
    move_direction: number;
    move_time: number;
    move_speed_type: number;
    wait_timeout?: number;
  };
  move_double?: ThereAndBack;
  /** How often a counted move goes there and back. */
  move_n_value?: number;
  /** Where an earlier move has left the camera, when the command stands for both. */
  stands_at?: ChangeBgTween;
}

interface ThereAndBack {
  move_direction: number;
  to_time: number;
  back_time: number;
  to_speed_type: number;
  back_speed_type: number;
  wait_timeout?: number;
}

const MoveStyle = { NONE: 1, ONCE: 2, COUNTED: 3, ENDLESS: 4 } as const;

/** The first direction to the side; those below go up or down. */
const LEFT = 3;
const OPPOSITES: Record<number, number | undefined> = { 2: 1, 3: 4, 4: 3 };
const TOP = 1;
const BOTTOM = 2;

/** The old way to name an effect: a time that stands for the usual fade. */
const USUAL_FADE = 1000;
const FADE = 1;
/** The picture comes, or goes, at once. */
const AT_ONCE = 4;
/** The same, also for a picture that is there already: it's put where it belongs. */
const NO_ENTRY = -1;
const ENTRIES = [NO_ENTRY, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];
const EXITS = [1, 2, 3, 4];

/** Shows, moves or takes away the background. */
export class ChangeBg extends BaseEvent {
  /** The picture's address; empty without one. */
  bgSrc = '';
  /** 0 takes the background away. */
  readonly status: number;
  /** How the picture comes in, and how the background goes. */
  animationFadeIn?: number;
  animationFadeOut?: number;
  /** The legs of the camera move; none when the camera stands. */
  animationTween: ChangeBgTween[] = [];
  /** How often the legs are gone through; 0 without end. */
  twExeTime = 1;
  /** Not 0: the story waits for the end of the move. */
  waitTimeOut = 0;
  /** How long the story waits after the effect, in milliseconds. */
  delayed = 0;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.status = this.argv.status ?? 1;
    // Saved records and rebuilt screens go by it.
    this.argv.animation ||= this.resId ? USUAL_FADE : 0;
    this.init();
  }

  /** The picture that sweeps over the screen while the background changes behind it. */
  static get SPEED_LINES_URL(): string {
    return STATIC_RES.get('engine/弹窗/1080图/公共资源/转场.png');
  }

  get resId(): string | undefined {
    return this.argv.res_id;
  }

  get often_index(): number | undefined {
    return this.argv.often_index;
  }

  init(): void {
    this._readEffects();
    const { animation_tween } = this.argv;
    if (animation_tween) this._readMove(animation_tween);
    this._findPicture();
  }

  /** Whether a picture that is there already stays as it stands: only the camera may go on from there. */
  get isAtOnce(): boolean {
    return this.status !== 0 && this.animationFadeIn === AT_ONCE;
  }

  /** Whether the camera goes to the side, and not only up or down. */
  get movesSideways(): boolean {
    return this.animationTween.some(isSideways);
  }

  /** 1 none, 2 once, 3 there and back so many times, 4 there and back without end. */
  getMoveType(): number {
    return this.animationTween.length > 0 ? this.argv.animation_tween.move_style : MoveStyle.NONE;
  }

  getDoubleTweenData(move: ThereAndBack): ChangeBgTween[] {
    const back = OPPOSITES[move.move_direction] ?? BOTTOM;
    const there = back === BOTTOM ? TOP : move.move_direction;
    return [
      legOf(there, move.to_time, move.to_speed_type),
      legOf(back, move.back_time, move.back_speed_type),
    ];
  }

  /** Leaves at once what the change leads to; only a camera that moves without end goes on. */
  comeToRest(): void {
    this.animationFadeIn = NO_ENTRY;
    this.animationFadeOut = AT_ONCE;
    this.delayed = 0;
    if (this.twExeTime === 0) return;
    this.animationTween = this.animationTween.map(leg => ({ ...leg, moveTime: 0 }));
  }

  override resetEvent(): void {
    if (!this.resId) return;
    this.clearAssets();
    this._findPicture();
    if (this.animationFadeIn) this.pushAssets(ChangeBg.SPEED_LINES_URL);
  }

  /** An effect that no view knows would never end: then the picture changes at once. */
  private _readEffects(): void {
    const { animation, animation_fadein, animation_fadeout } = this.argv;
    const old = animation === USUAL_FADE ? FADE : AT_ONCE;
    this.animationFadeIn = animation_fadein;
    this.animationFadeOut = animation_fadeout;
    if (this.status === 0) this.animationFadeOut = known(EXITS, animation_fadeout || old);
    else this.animationFadeIn = known(ENTRIES, animation_fadein || (this.status === 1 ? old : AT_ONCE));
  }

  private _readMove(move: CameraMove): void {
    const { move_style, move_single: once, move_double: both, move_n_value, stands_at } = move;
    if (move_style === MoveStyle.ONCE && once) {
      this.animationTween = [legOf(once.move_direction, once.move_time, once.move_speed_type)];
      this.waitTimeOut = inMilliseconds(once.wait_timeout);
    } else if (move_style === MoveStyle.COUNTED && both) {
      this.animationTween = this.getDoubleTweenData(both);
      this.waitTimeOut = inMilliseconds(both.wait_timeout);
      this.twExeTime = move_n_value ?? 1;
    } else if (move_style === MoveStyle.ENDLESS && both) {
      this.animationTween = this.getDoubleTweenData(both);
      this.twExeTime = 0;
    }
    if (stands_at) this.animationTween.unshift({ ...stands_at, moveTime: 0 });
  }

  private _findPicture(): void {
    if (!this.resId) return;
    this.bgSrc = this.getSrc(this.resId) ?? '';
    this.pushAssets(this.bgSrc);
  }
}

export const isSideways = ({ moveDirection }: ChangeBgTween): boolean => moveDirection >= LEFT;

function known(codes: readonly number[], code: number | string): number {
  return codes.includes(Number(code)) ? Number(code) : AT_ONCE;
}

function legOf(moveDirection: number, seconds: number, moveSpeedType: number): ChangeBgTween {
  return { moveDirection, moveTime: inMilliseconds(seconds), moveSpeedType };
}

function inMilliseconds(seconds?: number): number {
  return Number(seconds) * 1000 || 0;
}
