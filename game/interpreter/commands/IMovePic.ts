import { FPS, rt } from '../../runtime/globals';
import { LayerCommand } from './LayerCommand';

/** Moves, scales and fades a layer. The story goes on meanwhile. */
export class IMovePic extends LayerCommand {
  protected _begin(depth: number): void {
    const { canvas } = rt.tv;
    const layer = canvas.GamePictrue[depth];
    if (!layer) return;
    const { x, y, scaleX, scaleY, alpha, mirror } = this._look;
    // Also without time it's an action: it takes the place of one that still runs.
    const duration = canvas.isSpeedRead() ? 0 : (Math.max(1, this._int(9)) * 1000) / FPS;
    layer.fadeTo(alpha, duration);
    layer.moveTo(x, y, duration);
    layer.scaleTo(scaleX, scaleY, duration);
    layer.setMirror(mirror);
  }
}
