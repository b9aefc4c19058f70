import type { HostElement, HostTouch } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import type { LDisplayObject, Point } from './LDisplayObject';

/** After so many moves a scratch asks how much is done. */
const MOVES_BETWEEN_CHECKS = 20;
/** Percent of the picture that must be scratched off. */
const ENOUGH = 60;

export interface Pen {
  strokeStyle?: string;
}

/** A picture under the reader's finger: painted on with a pen until the finger lifts, else scratched off. */
export class TouchPainting {
  private _pressed = false;
  private _moves = 0;
  private _last: Point = { x: 0, y: 0 };
  /** Where the picture lies on the screen, from the first touch on. */
  private _origin: Point | null = null;

  /** The width of a stroke is in screen pixels. */
  constructor(
    private readonly _node: LDisplayObject & { readonly maskfilledPercentage: number },
    private readonly _picture: HostElement,
    private readonly _strokeWidth: number,
    private readonly _pen: Pen | null | undefined,
    private readonly _onDone: (() => void) | null | undefined,
  ) {
    SALInterface.SAL_setElementMouseEnable(_picture, true);
    SALInterface.SAL_addTouchDown(_picture, this._down, undefined, this);
    SALInterface.SAL_addTouchMove(_picture, this._move, undefined, this);
    SALInterface.SAL_addTouchUp(_picture, this._up, undefined, this);
  }

  private _down(touch: HostTouch): void {
    this._pressed = true;
    this._origin ??= SALInterface.SAL_getGlobalPosition(this._picture);
    this._last = { x: touch.x, y: touch.y };
  }

  private _move(touch: HostTouch): void {
    if (!this._pressed || !this._node.width || !this._node.height) return;
    if (this._pen) this._stroke(this._pen, touch);
    this._last = { x: touch.x, y: touch.y };
    if (this._pen || ++this._moves <= MOVES_BETWEEN_CHECKS) return;
    this._moves = 0;
    if (this._node.maskfilledPercentage > ENOUGH) this._finish();
  }

  private _up(): void {
    this._pressed = false;
    if (this._pen) this._finish();
  }

  private _stroke(pen: Pen, to: Point): void {
    const { x, y } = this._origin!;
    SALInterface.SAL_drawShape(this._picture, {
      type: 'path',
      paths: [
        ['beginPath'],
        ['moveTo', this._last.x - x, this._last.y - y],
        ['lineTo', to.x - x, to.y - y],
        ['closePath'],
      ],
      pen: {
        lineWidth: this._strokeWidth,
        lineJoin: 'round',
        lineCap: 'round',
        strokeStyle: pen.strokeStyle ?? '#fff',
      },
    });
  }

  private _finish(): void {
    this._onDone?.();
    SALInterface.SAL_setElementMouseEnable(this._picture, false);
  }
}
