import type { HostTouch } from '../HostApi';
import type { PointerKind } from '../Machine';
import type { CanvasElement } from '../scene/CanvasElement';
import type { Element } from '../scene/Element';
import { elementsAt } from './elementsAt';
import type { TouchKind } from './TouchListeners';

/**
 * Turns the pointer of a canvas into touches of the elements under it. A touch goes from the topmost element down
 * until one with listeners blocks it; each element that sees the pointer come also sees it lifted or gone.
 */
export class TouchDispatcher {
  /** What the pointer is over, topmost first. */
  private _under: Element[] = [];
  /** What was pressed and not left since: a release there is a click. */
  private _pressed: Element[] = [];
  private _held = false;

  /** Whether something is pressed. */
  get isHeld(): boolean {
    return this._held;
  }

  handle(canvas: CanvasElement, kind: PointerKind, touch: HostTouch, finger = 0): void {
    const under = kind === 'cancel' ? [] : elementsAt(canvas, touch.x, touch.y, finger);
    const before = this._under;
    const pressed = kind === 'down' ? under : this._pressed.filter(element => under.includes(element));
    const held = kind === 'down' || (kind === 'move' && this._held);
    // All is noted before the first listener runs: listeners may throw, or touch again.
    this._under = kind === 'up' ? [] : under;
    this._pressed = held ? pressed : [];
    this._held = held;

    call(
      before.filter(element => !under.includes(element)),
      'cancel',
      touch,
    );
    if (kind === 'up') {
      call(under, 'up', touch);
      call(pressed, 'click', touch);
      return;
    }
    call(
      under.filter(element => !before.includes(element)),
      'enter',
      touch,
    );
    if (kind === 'down') call(under, 'down', touch);
    if (kind === 'move') call(under, held ? 'move' : 'hover', touch);
  }
}

/** A listener may destroy elements that are still to be called: those have lost their listeners. */
export function call(elements: Element[], kind: TouchKind, touch: HostTouch): void {
  for (const element of elements) element.listeners?.call(kind, touch);
}
