import type { Canvas } from '@napi-rs/canvas';
import type { PointerListener, Surface, WheelTurn } from '../Machine';
import { makeCanvas } from './pixiInNode';

/** A canvas in memory, with a pointer that is moved by hand. */
export class MemorySurface implements Surface {
  readonly canvas: Canvas & HTMLCanvasElement;
  disposed = false;
  private readonly _listeners: PointerListener[] = [];
  private readonly _wheels: ((turn: WheelTurn) => void)[] = [];

  constructor(width: number, height: number) {
    this.canvas = makeCanvas(width, height);
  }

  onPointer(listener: PointerListener): void {
    this._listeners.push(listener);
  }

  point(...pointer: Parameters<PointerListener>): void {
    for (const listener of this._listeners) listener(...pointer);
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
