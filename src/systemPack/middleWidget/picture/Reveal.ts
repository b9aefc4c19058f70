/*
 * Holds the latest arc request until the widget has a size, trying again at its load event, then
 * masks the picture with it once.
 */
import { SALInterface } from '../../sal/SALInterface';
import { UIBaseView } from '../UIBaseView';
import type { PictureElement } from './PictureElement';
import { type ArcReveal, arcReveal } from './pathFigures';

const ARC = 0;

/** Shows as much of a widget's picture as an arc has swept. It waits until the widget has a size. */
export class Reveal {
  private _awaited: { type: number; arc: ArcReveal } | null = null;

  constructor(
    private readonly _widget: UIBaseView,
    private readonly _picture: PictureElement,
  ) {}

  set(type?: number | null, arc?: ArcReveal | null): void {
    this._awaited = type == null || !arc ? null : { type, arc };
    if (!this._awaited) return;
    if (this._widget.innerWidth > 0 && this._widget.innerHeight > 0) this.update();
    else this._wait();
  }

  /**
   * A request that was withdrawn or already drawn leaves nothing to do here, so a leftover
   * listener is harmless.
   */
  update(): void {
    if (!this._awaited) return;
    const { innerWidth: width, innerHeight: height } = this._widget;
    if (Math.max(width, height) <= 0) {
      this._wait();
      return;
    }
    const { type, arc } = this._awaited;
    this._awaited = null;
    // In a 100 by 100 widget, [0, 1, 90, 4] sweeps from -90 to 0 degrees with radius 50. Other
    // types set no mask.
    if (type === ARC) SALInterface.SAL_setMask(this._picture.element, arcReveal(width, height, arc), null);
  }

  private _wait(): void {
    this._widget.once(UIBaseView.LOAD_COMPLETE, this.update, this);
  }
}
