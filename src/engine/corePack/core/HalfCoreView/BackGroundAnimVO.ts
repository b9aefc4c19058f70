import { Dictionary } from '../../../../lib/Dictionary';
import { NPromise } from '../../../utils/NPromise';
import { DataObserver } from '../../data/DataObserver';
import type { CameraMove } from '../cmdEvent/ChangeBg';

/** A camera move as the editor stores it; its numbers may be texts. */
interface StoredMove {
  /** 1 none, 2 one way, 3 there and back so many times, 4 there and back. */
  moveType: number | string;
  direction: string;
  /** 1 the story goes on at once, 2 it waits. */
  delay?: number | string;
  duration?: number | string;
  moveSpeed?: number | string;
  moveRepeat?: number | string;
  goDuration?: number | string;
  goSpeed?: number | string;
  backDuration?: number | string;
  backSpeed?: number | string;
}

/** By the side where a move begins. */
const DIRECTIONS: Record<string, number> = { top: 1, bottom: 2, left: 3, right: 4 };
const WAITS: Record<string, number> = { 1: 0, 2: 1 };
const ROUNDS = 4;

/** Camera moves that authors use often, by number. Works bring their moves along, so nothing fills it at present. */
export class BackGroundAnimVO extends DataObserver {
  /** The moves have arrived. */
  static readonly BACKGROUND_DATA_INIT = 'background_data_init';
  private static _instance?: BackGroundAnimVO;

  /** The numbers that were asked for. */
  readonly requestOftenIndexArr: number[] = [];
  private readonly _data = new Dictionary<string>();

  static get instance(): BackGroundAnimVO {
    BackGroundAnimVO._instance ??= new BackGroundAnimVO();
    return BackGroundAnimVO._instance;
  }

  init(): NPromise<void> {
    return new NPromise(done => done());
  }

  initData(moves: readonly { index: number; configJson: string }[]): void {
    for (const { index, configJson } of moves) this._data.insert(index, configJson);
  }

  addOftenIndex(index: number): void {
    if (this.hasOften(index) < 0) this.requestOftenIndexArr.push(index);
  }

  /** The place of a number among those asked for; -1 when it isn't there. */
  hasOften(index: number): number {
    return this.requestOftenIndexArr.indexOf(index);
  }

  /** The move as background commands have it. */
  getConfigByOftenIndex(index: number): CameraMove | undefined {
    const stored = this._data.getValue(index);
    return stored ? readMove(JSON.parse(stored)) : undefined;
  }
}

function readMove(stored: StoredMove): CameraMove | undefined {
  const move_style = Number(stored.moveType);
  const move_direction = DIRECTIONS[stored.direction.split('-')[0]];
  const wait_timeout = WAITS[stored.delay ?? ''];
  if (move_style === 1) return { move_style };
  if (move_style === 2) {
    const move_time = Number(stored.duration);
    const move_speed_type = Number(stored.moveSpeed);
    return { move_style, move_single: { move_direction, move_time, move_speed_type, wait_timeout } };
  }
  if (move_style !== 3 && move_style !== 4) return undefined;
  return {
    move_style,
    move_n_value: move_style === 3 ? Number(stored.moveRepeat) : ROUNDS,
    move_double: {
      move_direction,
      to_time: Number(stored.goDuration),
      to_speed_type: Number(stored.goSpeed),
      back_time: Number(stored.backDuration),
      back_speed_type: Number(stored.backSpeed),
      wait_timeout,
    },
  };
}
