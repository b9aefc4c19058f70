import { rt } from '../../runtime/globals';
import { LayerCommand } from './LayerCommand';

/** Takes away whatever lies on a layer. */
export class IDisposePic extends LayerCommand {
  protected _begin(depth: number): void {
    rt.tv.canvas.removeLayer(depth);
  }
}
