import { CoreType } from '../../config/CoreType';
import { BustlCore } from './BustlCore';
import { coreRegistry } from './coreRegistry';

/** The bust dialogue becomes playable. */
export function registerBustCore(): void {
  coreRegistry.set(CoreType.BUSTCORE, BustlCore);
}
