import { FPS, rt } from '../../runtime/globals';
import { int } from '../../runtime/int';
import { LayerCommand } from './LayerCommand';

/** Turns a layer to an angle. The story goes on meanwhile. */
export class IRotatePic extends LayerCommand {
  protected _begin(depth: number): void {
    const layer = rt.tv.canvas.GamePictrue[depth];
    const duration = (this._value(1, 2) * 1000) / FPS;
    const [x, y] = (this.data.Argv[7] ?? '').split(',').map(part => int(part) || 0);
    layer?.rotateImage(this._value(3, 4), Math.max(1, duration), x, y ?? 0, false, this._int(6));
  }

  /** A number, or one of the story's values when the flag is on. */
  private _value(flag: number, at: number): number {
    return this._int(flag) ? rt.tv.system.vars.getVar(this.data.Argv[at]) : this._int(at);
  }
}
