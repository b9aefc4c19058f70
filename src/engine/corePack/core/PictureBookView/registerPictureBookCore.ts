/*
 * Makes the picture book core available under its core type when the exported function is called.
 */
import { CoreType } from '../../../config/CoreType';
import { coreRegistry } from '../coreRegistry';
import { PictureBookCore } from './PictureBookCore';

/** Picture books become playable. */
export function registerPictureBookCore(): void {
  coreRegistry.set(CoreType.BOOKCORE, PictureBookCore);
}
