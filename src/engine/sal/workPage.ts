import { upper } from '../upper';

const READING_PLATFORM = 0;

/** Whether the work is read on its own page of the platform, and not in a package or preview. */
export function isOnWorkPage(): boolean {
  const source = upper.scriptDataMgr;
  return source !== undefined && source.CURRENT_PLAT === source.PLAT_SUPERVIEW;
}

/** Whether that page belongs to the reading platform, which has no shops. */
export function isOnReadingPage(): boolean {
  return isOnWorkPage() && upper.scriptDataMgr.PLAT === READING_PLATFORM;
}
