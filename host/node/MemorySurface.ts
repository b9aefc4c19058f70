import type { Canvas } from '@napi-rs/canvas';
import type { HostTouch } from '../HostApi';
import type { PointerKind, Surface, WheelTurn } from '../Machine';
import { makeCanvas } from './pixiInNode';

/** A canvas in memory, with a pointer that is moved by hand. */
export class MemorySurface implements Surface {
  readonly canvas: Canvas & HTMLCanvasElement;
  disposed = false;
  private readonly _listeners: ((kind: PointerKind, touch: HostTouch) => void)[] = [];
  private readonly _wheels: ((turn: WheelTurn) => void)[] = [];

  constructor(width: number, height: number) {
    this.canvas = makeCanvas(width, height);
  }

  onPointer(listener: (kind: PointerKind, touch: HostTouch) => void): void {
    this._listeners.push(listener);
  }

  point(kind: PointerKind, touch: HostTouch): void {
    for (const listener of this._listeners) listener(kind, touch);
  }

  onWheel(listener: (turn: WheelTurn) => void): void {
    this._wheels.push(listener);
  }

  turnWheel(turn: WheelTurn): void {
    for (const listener of this._wheels) listener(turn);
  }

  dispose(): void {
    this.disposed = true;
  }
}
