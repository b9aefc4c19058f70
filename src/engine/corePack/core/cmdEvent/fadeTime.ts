import { NqCommon } from '../../../sal/NqCommon';

/** How long a picture fades, in milliseconds: in fast-forward, and where a screen is worked out at once, it doesn't. */
export function fadeTime(scripted?: number | string | null): number {
  return NqCommon.isQuickSkip || NqCommon.isRealView ? 0 : Number(scripted) || 0;
}
