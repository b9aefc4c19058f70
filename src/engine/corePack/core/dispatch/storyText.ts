import { replaceVTX } from '../../../utils/textCodes';
import type { BaseCore } from '../BaseCore';

/** The text with the story's values in it, or with those of the earlier moment that the core shows. */
export function storyText(text: string | null | undefined, core?: BaseCore | null): string {
  return replaceVTX(text ?? '', core?.buttonDataStore ?? undefined);
}
