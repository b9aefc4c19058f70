/*
 * Enters HalfCore in the registry under its core type, when called, not on import.
 */
import { CoreType } from '../../../config/CoreType';
import { coreRegistry } from '../coreRegistry';
import { HalfCore } from './HalfCore';

/** The half-body scene becomes playable. */
export function registerHalfCore(): void {
  coreRegistry.set(CoreType.HALFCORE, HalfCore);
}
