import type { HostTouch } from '../HostApi';
import type { PointerKind } from '../Machine';
import type { CanvasElement } from '../scene/CanvasElement';

/** Finds the elements under a pointer, topmost first, and calls their listeners. */
export class TouchDispatcher {
  handle(_canvas: CanvasElement, _kind: PointerKind, _touch: HostTouch): void {
    throw new Error('not built yet');
  }
}
