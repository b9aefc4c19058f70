import { rt } from '../runtime/globals';
import type { LayerRotation } from '../saves/FrameInfo';

const LAYERS = 50;

/** How the layers of the stage are turned, for saves. */
export class CRotate {
  private _saved: readonly (LayerRotation | undefined)[] = [];

  saveData(list: LayerRotation[]): void {
    for (let depth = 0; depth < LAYERS; depth++) {
      const layer = rt.tv.canvas.GamePictrue[depth];
      if (!layer || layer.rotateType < 0) {
        list.push({ haveRotate: 0 });
        continue;
      }
      const { rotation, rotateType: type, rotateCenterX: RotateX, rotateCenterY: RotateY } = layer;
      const angle = { totalAngle: rotation, currentAngle: rotation };
      list.push({ haveRotate: 1, totalFrams: 1, currentFrams: 1, RotateX, RotateY, type, ...angle });
    }
  }

  /** Turns the layers that are there; those that come back later are turned one by one. */
  loadData(list: readonly (LayerRotation | undefined)[] = []): void {
    this._saved = list;
    for (let depth = 0; depth < LAYERS; depth++) this.turnLayer(depth);
  }

  /** Turns a layer as the save has it. */
  turnLayer(depth: number): void {
    const layer = rt.tv.canvas.GamePictrue[depth];
    const saved = this._saved[depth];
    if (!layer || saved?.haveRotate !== 1) return;
    const { totalAngle = 0, RotateX = 0, RotateY = 0, type = -1 } = saved;
    if (!(type >= 0)) return;
    layer.rotateImage(totalAngle, 0, RotateX, RotateY, false, type);
  }
}
