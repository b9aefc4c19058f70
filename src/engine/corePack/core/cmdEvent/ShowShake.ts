import { CoreType } from '../../../config/CoreType';
import { numberOf } from '../../../utils/expression';
import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import { BaseEvent } from './BaseEvent';
import { ShowShakeTargetEnum } from './ShowShakeTargetEnum';

const UNTIL_STOPPED = -1;

const USUAL = 0;
const FULL_SCREEN = 1;
const CUSTOM = -1;

const { BACKGROUND, FOREGROUND, TEXT, BUST_ROLE, LEFT_ROLE, MID_ROLE, RIGHT_ROLE, KUANG, DIFF_TEXT } =
  ShowShakeTargetEnum;

const FIGURES = [LEFT_ROLE, MID_ROLE, RIGHT_ROLE, KUANG];

/** What shakes in each mode: usually, and with the full screen. */
const TARGETS: Record<number, readonly [usual: readonly number[], full: readonly number[]] | undefined> = {
  [CoreType.BOOKCORE]: [
    [BACKGROUND, FOREGROUND, DIFF_TEXT, TEXT],
    [BACKGROUND, FOREGROUND, TEXT, DIFF_TEXT],
  ],
  [CoreType.HALFCORE]: [
    [...FIGURES, BACKGROUND, FOREGROUND],
    [...FIGURES, BACKGROUND, FOREGROUND, TEXT],
  ],
  [CoreType.BUSTCORE]: [
    [BUST_ROLE, BACKGROUND, FOREGROUND],
    [BUST_ROLE, BACKGROUND, FOREGROUND, TEXT],
  ],
  [CoreType.PHONE_CORE]: [
    [KUANG, BACKGROUND, FOREGROUND, TEXT],
    [BACKGROUND, FOREGROUND, KUANG, TEXT],
  ],
};

/** Shakes parts of the scene, or ends their shaking. */
export class ShowShake extends BaseEvent {
  /** In seconds. */
  readonly time: number;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.time = numberOf(this.argv.time);
  }

  /** The shake goes on until another one, or its end, is ordered. */
  get isLoop(): boolean {
    return this.time === UNTIL_STOPPED;
  }

  /** Only ends what shakes. */
  get isStop(): boolean {
    return this.time === 0;
  }

  /** Whether the story waits for the end: 0, as a number or a text, is no. */
  get isWait(): number | string {
    return this.argv.wait_timeout;
  }

  /** The speed: each level is 10 moves per second. */
  get rate(): number {
    return this.argv.rate;
  }

  /** How far it goes, as a level. */
  get maxDis(): number {
    return this.argv.max_dis;
  }

  /** 0 both ways, 1 up and down, 2 left and right. */
  get direct(): number {
    return this.argv.direction || 0;
  }

  /** 0 the usual parts, 1 the full screen, -1 the parts that the author names. */
  get type(): number {
    return Number(this.argv.target_index || USUAL);
  }

  /** The numbers of the image layers that the author names. */
  get targetImgs(): number[] {
    return this.argv.target_uiLevel ?? [];
  }

  /** The parts that shake in a mode, as numbers of `ShowShakeTargetEnum`. */
  getShakeTarget(core: Pick<BaseCore, 'coreType'> | null | undefined = this.core): readonly number[] {
    if (this.type === CUSTOM) return this.argv.target_values ?? [];
    const [usual, full] = (core && TARGETS[core.coreType]) ?? [];
    if (this.type === USUAL) return usual ?? [];
    return (this.type === FULL_SCREEN && full) || [];
  }
}
