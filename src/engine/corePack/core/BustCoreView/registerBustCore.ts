/*
 * Enters BustlCore in coreRegistry under CoreType.BUSTCORE, which takes effect only once
 * registerBustCore is called.
 */
import { CoreType } from '../../../config/CoreType';
import { coreRegistry } from '../coreRegistry';
import { BustlCore } from './BustlCore';

/** The bust dialogue becomes playable. */
export function registerBustCore(): void {
  coreRegistry.set(CoreType.BUSTCORE, BustlCore);
}
