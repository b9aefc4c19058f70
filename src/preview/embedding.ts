import type { ParentWindow } from './appObjects';

/** The window of the page that embeds the player's; absent when nothing does. */
export function embeddingWindow(): ParentWindow | undefined {
  const { parent } = windowInfo;
  return parent && (parent as unknown) !== globalThis ? parent : undefined;
}
