import { CoreType } from '../../../config/CoreType';
import { actAnew } from '../../../root/actAnew';
import { UIData } from '../../file/UIData';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import { BackGroundView } from '../HalfCoreView/BackGroundView';
import { BustCoreStatic } from './BustCoreStatic';
import type { BustLook } from './bustLook';
import { bustMoves } from './bustMoves';
import { Side } from './speakerSides';

/** Pixels of the screen by which a background is wider than one that is wide itself. */
const SPARE_WIDTH = 100;
/** Positions are sums of fractions: what differs by less is the same. */
const TOLERANCE = 1e-4;

/** Where a background rests. */
type Place = 'left' | 'centre' | 'right';

/** The background of a bust screen. It's wider than the screen, and moves to the side of whoever speaks. */
export class BustBgView extends BackGroundView {
  /** Where it was moved last; one that is far wider than the screen doesn't tell it by itself. */
  private _place: Place = 'centre';
  /** To which side it's still to move. */
  private _awaited: Side | null = null;

  /** Shows more of the scene behind the next speaker, once the background has come and the camera stands still. */
  moveBg(side: Side): void {
    if (!bustMoves.background) return;
    if (this.depositBg.isExeAnim) {
      this._awaited = side;
      return;
    }
    const goal: Place = side === Side.LEFT ? 'left' : 'right';
    const from = this._findPlace();
    if (from === goal) return;
    this._place = goal;
    const picture = this._oldBg;
    const [overhang] = this.getDiff();
    const way = from === 'centre' ? overhang : 2 * overhang;
    const x = picture.x + (side === Side.LEFT ? way : -way);
    // A narrow picture ends earlier.
    const farthest = picture.x + picture.right;
    const target = Math.min(Math.max(x, farthest), 0);
    actAnew(picture, end => picture.moveTo(target, picture.y, this._time, end));
  }

  /** A new picture stands in the middle, and one that stays may be taken elsewhere by the camera. */
  override change_bg(command: ChangeBg): void {
    if (!this._staysFor(command) || command.movesSideways) this._awaited = null;
    super.change_bg(command);
  }

  onRest(): void {
    const side = this._awaited;
    this._awaited = null;
    if (side !== null) this.moveBg(side);
  }

  protected override _scaleOf(width: number, height: number): number {
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = BustCoreStatic;
    if (!width || !height) return 1;
    const isWide = SCREEN_WIDTH / SCREEN_HEIGHT >= width / height;
    return isWide ? (SCREEN_WIDTH + SPARE_WIDTH) / width : SCREEN_HEIGHT / height;
  }

  private get _time(): number {
    const look = UIData.coreUiData(CoreType.BUSTCORE) as unknown as BustLook;
    return this.paced(look.animation.bgFadeInTime);
  }

  private _findPlace(): Place {
    const { x, right } = this._oldBg;
    const [overhang] = this.getDiff();
    if (Math.abs(x - right) < TOLERANCE) return 'centre';
    // The nearer edge counts, if it's as near as that of a usual picture.
    if (Math.max(x, right) < -overhang - TOLERANCE) return this._place;
    return x > right ? 'left' : 'right';
  }
}
