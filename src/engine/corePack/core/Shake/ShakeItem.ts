import { across, down } from '../../../root/designPixels';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';

/** What a shake command asks for. */
export interface ShakeSettings {
  /** In seconds; a shake takes twice as long, for it comes back as often as it goes out. */
  time: number;
  /** Level of the speed: ten moves a second each. */
  rate: number;
  /** Level of the distance. */
  maxDis: number;
  /** 0 both ways, 1 up and down, 2 left and right. */
  direct?: number;
}

/** A node that shakes, and how far it is from its place, as fractions of the screen. */
interface Target {
  node: LDisplayObject;
  x: number;
  y: number;
}

const BOTH_WAYS = 0;
const UP_AND_DOWN = 1;
const LEFT_AND_RIGHT = 2;

const MOVES_PER_LEVEL = 10;
const MOST_MOVES = 60;
/** Design pixels. */
const DISTANCE_PER_LEVEL = 2;

/**
 * One shake: all its targets jump the same way and back again, in host time, until it ends. Their positions stay what
 * they are, so whoever moves a target meanwhile is not disturbed.
 */
export class ShakeItem {
  isLoop = false;
  /** From its start to its end. */
  isActive = false;
  /** Moves per second. */
  rate = 0;
  /** Moves that are left. */
  count = 0;
  /** The shortest and longest jump, in design pixels. */
  minShake = 0;
  maxShake = 0;
  shakeDirect = BOTH_WAYS;
  completeCallBack: (() => void) | null = null;
  targetArr: Target[] = [];
  private _isOut = false;
  private _timer: number | null = null;

  constructor(
    readonly name: string,
    private readonly _onEnd: (shake: ShakeItem) => void,
  ) {}

  setConfig({ time, rate, maxDis, direct }: ShakeSettings, completed: () => void, isLoop: boolean): void {
    this.minShake = maxDis - 1;
    this.maxShake = maxDis * DISTANCE_PER_LEVEL;
    this.rate = Math.min(rate * MOVES_PER_LEVEL, MOST_MOVES);
    // As many ways back as out, or the targets would stay where they are.
    this.count = Math.round(time * this.rate) * 2;
    this.shakeDirect = direct || BOTH_WAYS;
    this.completeCallBack = completed;
    this.isLoop = isLoop;
  }

  exe(): void {
    this._stopTimer();
    this.isActive = true;
    this._timer = SALInterface.SAL_setInterval(() => this._tick(), 1000 / this.rate);
  }

  /** Takes nodes along; those that shake already begin anew. */
  addItem(nodes: readonly LDisplayObject[]): void {
    for (const node of nodes) {
      const target = this.targetArr.find(each => each.node === node);
      if (target) rest(target);
      else this.targetArr.push({ node, x: 0, y: 0 });
    }
  }

  removeTarget(node: LDisplayObject): void {
    const at = this.targetArr.findIndex(each => each.node === node);
    if (at >= 0) rest(this.targetArr.splice(at, 1)[0]);
  }

  /** Ends a shake that runs, with everything back in its place. */
  end(): void {
    if (!this.isActive) return;
    this._stopTimer();
    this.targetArr.forEach(rest);
    this.targetArr = [];
    this.isActive = false;
    const completed = this.completeCallBack;
    this.completeCallBack = null;
    // Out of the list first: what follows may begin another shake of this name.
    this._onEnd(this);
    completed?.();
  }

  private _tick(): void {
    if (!NqCommon.isPlayAnim) {
      // An endless shake holds still where it is until animations are back.
      if (!this.isLoop) this.end();
      return;
    }
    this.count--;
    if (this.count <= 0 && !this.isLoop) {
      this.end();
      return;
    }
    this._isOut = !this._isOut;
    if (this._isOut) this._jump();
    else this.targetArr.forEach(rest);
  }

  private _jump(): void {
    const x = across(this._distance());
    const y = down(this._distance());
    const goesX = this.shakeDirect === BOTH_WAYS || this.shakeDirect === LEFT_AND_RIGHT;
    const goesY = this.shakeDirect === BOTH_WAYS || this.shakeDirect === UP_AND_DOWN;
    for (const target of this.targetArr) {
      rest(target);
      target.x = goesX ? x : 0;
      target.y = goesY ? y : 0;
      target.node.shakeBy(target.x, target.y);
    }
  }

  /** A random distance either way, never shorter than the shortest. */
  private _distance(): number {
    const chance = Math.random() * 2 - 1;
    const length = this.minShake + (this.maxShake - this.minShake) * Math.abs(chance);
    return chance < 0 ? -length : length;
  }

  private _stopTimer(): void {
    if (this._timer !== null) SALInterface.SAL_clearInterval(this._timer);
    this._timer = null;
  }
}

function rest(target: Target): void {
  if (target.x || target.y) target.node.shakeBy(-target.x, -target.y);
  target.x = 0;
  target.y = 0;
}
