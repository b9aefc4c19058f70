import { upper } from '../upper';

/** Whether the work is read on its own page of the platform, and not in a package or preview. */
export function isOnWorkPage(): boolean {
  const source = upper.scriptDataMgr;
  return source !== undefined && source.CURRENT_PLAT === source.PLAT_SUPERVIEW;
}
