import type { Canvas } from '@napi-rs/canvas';
import type { HostTouch, WheelCallback } from '../HostApi';
import type { PointerKind, Surface } from '../Machine';
import { makeCanvas } from './pixiInNode';

/** A canvas in memory, with a pointer that is moved by hand. */
export class MemorySurface implements Surface {
  readonly canvas: Canvas & HTMLCanvasElement;
  disposed = false;
  private readonly _listeners: ((kind: PointerKind, touch: HostTouch) => void)[] = [];
  private readonly _wheels: WheelCallback[] = [];

  constructor(width: number, height: number) {
    this.canvas = makeCanvas(width, height);
  }

  onPointer(listener: (kind: PointerKind, touch: HostTouch) => void): void {
    this._listeners.push(listener);
  }

  point(kind: PointerKind, touch: HostTouch): void {
    for (const listener of this._listeners) listener(kind, touch);
  }

  onWheel(listener: WheelCallback): void {
    this._wheels.push(listener);
  }

  turnWheel(amount: number): void {
    for (const listener of this._wheels) listener(amount);
  }

  dispose(): void {
    this.disposed = true;
  }
}
