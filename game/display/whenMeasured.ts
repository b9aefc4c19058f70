import { isLate } from '../runtime/awaitPictures';
import { once } from '../runtime/once';
import { awaitAll } from '../runtime/Patience';
import type { OBitmap } from './OBitmap';

/** Calls back when pictures know their sizes, be it at once. One that can't be had has none. */
export function whenMeasured(pictures: readonly OBitmap[], goOn: () => void): void {
  const measure = (picture: OBitmap, done: () => void) => {
    const told = once(done);
    picture.successCB = told;
    picture.failCB = told;
    if (picture.width || !picture.imageUrl || isLate(picture.imageUrl)) told();
  };
  awaitAll(pictures, measure, goOn);
}
