import { packageSettings } from '../packageSettings';
import type { ParentWindow } from './appObjects';

/** The window of the page that embeds the player's; absent when nothing does. */
export function embeddingWindow(): ParentWindow | undefined {
  const { parent } = windowInfo;
  return parent && (parent as unknown) !== globalThis ? parent : undefined;
}

/**
 * The origin of the page whose messages the player takes. Empty when nobody may embed it: a page without an origin
 * of its own trusts none.
 */
export function embeddingOrigin(): string {
  const origin = packageSettings.embeddingOrigin || globalThis.location?.origin || '';
  return origin === 'null' ? '' : origin;
}
