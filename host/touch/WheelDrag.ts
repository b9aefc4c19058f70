import type { HostTouch } from '../HostApi';
import type { CanvasElement } from '../scene/CanvasElement';
import type { Element } from '../scene/Element';
import { elementsAt } from './elementsAt';
import { call } from './TouchDispatcher';

/** Milliseconds without a turn after which the drag ends: by then nothing glides on. */
const REST = 350;
/** A notch is a jump. Of what is left to go, this many milliseconds cover all, and a frame its part of that. */
const GLIDE = 50;
/** Pixels that are gone at once: the small turns of a trackpad are smooth already. */
const SMALL = 12;

/**
 * The drag that a turning wheel stands for. It takes what waits to be dragged under the pointer, and no more: nothing is
 * tapped with a wheel. At its end the touch is taken away, not lifted.
 */
export class WheelDrag {
  private _taken: Element[] = [];
  private _finger: HostTouch = { x: 0, y: 0 };
  /** What the finger still has to go. */
  private _way: HostTouch = { x: 0, y: 0 };
  private _lastFrame = 0;
  private _lastMove = 0;

  /** The wheel moves what lies at a point of a canvas by so many pixels. */
  turn(canvas: CanvasElement, at: HostTouch, { x, y }: HostTouch): void {
    const under = elementsAt(canvas, at.x, at.y).filter(isDraggable);
    if (!this._taken.some(element => under.includes(element))) {
      this.letGo();
      this._taken = under;
      this._finger = at;
      call(under, 'down', at);
    }
    if (this._taken.length > 0) this._way = { x: this._way.x + x, y: this._way.y + y };
  }

  /** One frame. */
  step(now: number): void {
    const part = Math.min((now - this._lastFrame) / GLIDE, 1);
    this._lastFrame = now;
    if (this._taken.length === 0) return;
    const { x, y } = this._way;
    if (x === 0 && y === 0) {
      if (now - this._lastMove > REST) this.letGo();
      return;
    }
    this._lastMove = now;
    const step = { x: stepOf(x, part), y: stepOf(y, part) };
    this._way = { x: x - step.x, y: y - step.y };
    this._finger = { x: this._finger.x + step.x, y: this._finger.y + step.y };
    call(this._taken, 'move', this._finger);
  }

  /** Ends the drag where it is. */
  letGo(): void {
    const taken = this._taken;
    this._taken = [];
    this._way = { x: 0, y: 0 };
    call(taken, 'cancel', this._finger);
  }
}

/** Buttons hear no moves; what follows a finger that has come down upon it hears none before that. */
const isDraggable = ({ listeners }: Element) =>
  Boolean(listeners?.hears('move') && listeners.hears('cancel'));

const stepOf = (way: number, part: number) => (Math.abs(way) <= SMALL ? way : way * part);
