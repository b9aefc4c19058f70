import type { DButton } from '../data/DRecords';
import { hasFileItem } from '../runtime/files';

/**
 * The pictures of an option, at rest and pressed, by its button style. One that the work lacks counts as none, and a
 * single one serves for both. Nobody could tap an option without any.
 */
export function choicePictures(look: DButton | undefined): [normal: string, pressed: string] | undefined {
  const pictures = [look?.image1, look?.image2]
    .map(image => `Graphics/Button/${image ?? ''}`)
    .filter(hasFileItem);
  return pictures.length ? [pictures[0], pictures.at(-1)!] : undefined;
}
