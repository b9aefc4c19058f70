import type { BaseCore } from '../BaseCore';

/** How long a picture fades, in milliseconds: in fast-forward, and where a screen is worked out at once, it doesn't. */
export function fadeTime(scripted?: number | string | null, core?: BaseCore | null): number {
  return core?.isAtOnce ? 0 : Number(scripted) || 0;
}
