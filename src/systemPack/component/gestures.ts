import type { HostTouch } from '../../../host/HostApi';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { SALInterface } from '../sal/SALInterface';
import { move, movementsOf } from '../tool/movement';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { CommonScript } from './CommonScript';

/** Milliseconds in which something that was let go beside everything returns. */
const RETURN = 220;

/** Knows whether a finger that is down is over the widget, wherever it came down. */
abstract class UnderFinger extends CommonScript {
  isUnder = false;

  override _onAdded(): void {
    const { owner } = this;
    owner.touchMove(this._comes, this);
    owner.touchUp(this._goes, this);
    owner.touchCancel(this._goes, this);
  }

  protected _comes(): void {
    this.isUnder = true;
  }

  private _goes(): void {
    this.isUnder = false;
  }
}

/** A finger that passes over the widget taps it. */
class Wipe extends UnderFinger {
  protected override _comes(): void {
    if (!this.isUnder) this.owner.$handleClick();
    super._comes();
  }
}

/** The widget is tapped by letting something go over it. */
class Drop extends UnderFinger {}

/** The widget follows the finger, and goes back when that lets go. */
class Drag extends CommonScript {
  /** Where the finger took it, and where it lay. */
  private _grip: { finger: HostTouch; home: { x: number; y: number } } | null = null;

  override _onAdded(): void {
    const { owner } = this;
    owner.touchDown(this._take, this);
    owner.touchUp(this._drop, this);
    owner.touchCancel(this._goBack, this);
  }

  /** What a script moves can't be caught. The wheel drags whatever hears moves before it's pressed. */
  private _take(finger: HostTouch): void {
    const { owner } = this;
    if (movementsOf(owner).length > 0) return;
    this._grip = { finger, home: { x: owner.x, y: owner.y } };
    owner.touchMove(this._follow, this);
    SALInterface.SAL_setElementBlockTouch(owner.node, false);
  }

  private _follow({ x, y }: HostTouch): void {
    if (!this._grip) return;
    const { finger, home } = this._grip;
    const { BASE_RATIO_SCALE: scale } = SystemViewStatic;
    this.owner.x = home.x + (x - finger.x) / scale;
    this.owner.y = home.y + (y - finger.y) / scale;
  }

  /** The tap comes last: its script may send the widget elsewhere. */
  private _drop(): void {
    const isHeld = this._grip !== null;
    this._goBack();
    if (!isHeld) return;
    const isBelow = (widget: UIBaseView) => (widget.getComponent(Drop.name) as Drop | undefined)?.isUnder;
    this.owner.scene?.childItems.find(isBelow)?.$handleClick();
  }

  private _goBack(): void {
    const { owner, _grip: grip } = this;
    if (!grip) return;
    this._grip = null;
    owner.removeTouchMove(this._follow, this);
    SALInterface.SAL_setElementBlockTouch(owner.node, true);
    const { home } = grip;
    if (owner.x === home.x && owner.y === home.y) return;
    move(owner, { to: home, attributes: home, duration: RETURN, isSoft: true });
  }
}

const GESTURES: Record<string, (new () => CommonScript) | undefined> = { drag: Drag, drop: Drop, wipe: Wipe };

/** What a finger can do with a widget beside tapping it, by the word in its layout. */
export const gestureScript = (name: unknown): CommonScript | undefined => {
  const Script = GESTURES[String(name)];
  return Script && new Script();
};
