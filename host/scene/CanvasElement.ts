import { ParentElement } from './Element';

/** The root of a scene graph on one drawing surface; it draws and calls the player once per frame. */
export class CanvasElement extends ParentElement {
  override readonly kind = 'canvas';

  setSize(_width: number, _height: number): void {}

  /** One frame of the clock: calls the player and draws, unless its rate says that it's too early. */
  frame(_now: number): void {
    throw new Error('not built yet');
  }
}
