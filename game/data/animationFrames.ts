import type { AnimationPart } from '../runtime/host';
import type { OByteReader } from './OByteReader';

/** What shows in each display frame; null for nothing. */
export type AnimationFrames = (AnimationPart[] | null)[];

/** A picture as it is, in the corner of its frame. */
export const unchanged: Omit<AnimationPart, 'picPath'> = {
  posX: 0,
  posY: 0,
  width: -1,
  height: -1,
  zoomX: 1,
  zoomY: 1,
  rotate: 0,
  opacity: 1,
  mirrorType: 0,
};

/** Reads over the names and values that describe a file, and answers how many pairs its head claims. */
export function skipDescription(reader: OByteReader): number {
  const start = reader.cursor;
  const claimed = reader.readInt32();
  reader.cursor = start;
  reader.readList(pair => {
    pair.read(pair.readInt32());
    pair.read(pair.readInt32());
  });
  return claimed;
}
