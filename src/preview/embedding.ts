import { packageSettings } from '../packageSettings';
import type { ParentWindow } from './appObjects';

/** What the player reads of a window message. */
export interface WindowMessage {
  origin: string;
  data: unknown;
}

/** The window of the page that embeds the player's; absent when nothing does. */
export function embeddingWindow(): ParentWindow | undefined {
  const parent: unknown = windowInfo.parent;
  return parent && parent !== globalThis && parent !== windowInfo ? (parent as ParentWindow) : undefined;
}

/**
 * Listens to window messages until the function is called that it answers. Hosts that are no page offer them on
 * `windowInfo`, and some a second time on the global object.
 */
export function hearMessages(listener: (message: WindowMessage) => void): () => void {
  const window = typeof windowInfo.addEventListener === 'function' ? windowInfo : globalThis;
  window.addEventListener?.('message', listener);
  return () => window.removeEventListener?.('message', listener);
}

/**
 * The origin of the page whose messages the player takes. Empty when nobody may embed it: a page without an origin
 * of its own trusts none.
 */
export function embeddingOrigin(): string {
  const origin = packageSettings.embeddingOrigin || globalThis.location?.origin || '';
  return origin === 'null' ? '' : origin;
}
