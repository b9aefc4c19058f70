import type { DCanvas } from './FrameInfo';

/** What stands for a layer without a picture: seven fields, as for one. */
export const NO_PICTURE = ['null', 0, 0, 0, 0, 0, 0];

/** A layer as some players save it; numbers may be texts. */
export interface SavedPicture {
  id: number | string;
  path: string;
  X: number | string;
  Y: number | string;
  /** 0 to 255. */
  Opacity: number | string;
  /** Percent. */
  ZoomX: number | string;
  ZoomY: number | string;
  Mirror: number | string | boolean;
}

/** The layers of a save, also those without a picture. */
export function picturesIn({ Layers, LayerMirrorInfo }: DCanvas): SavedPicture[] {
  try {
    const records: (SavedPicture | null)[] = JSON.parse(Layers);
    return records.flatMap(record => record ?? []);
  } catch {
    const fields = Layers.split('|');
    return Array.from({ length: Math.floor(fields.length / NO_PICTURE.length) }, (_, id) => {
      const [path, X, Y, Opacity, , ZoomX, ZoomY] = fields.slice(id * NO_PICTURE.length);
      return { id, path, X, Y, Opacity, ZoomX, ZoomY, Mirror: LayerMirrorInfo?.[id] ? 1 : 0 };
    });
  }
}
