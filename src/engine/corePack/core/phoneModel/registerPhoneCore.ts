/*
 * Makes chapters of the phone type open with the phone core, once this function has been called.
 */
import { CoreType } from '../../../config/CoreType';
import { coreRegistry } from '../coreRegistry';
import { PhoneCore } from './PhoneCore';

/** Phone calls become playable. */
export function registerPhoneCore(): void {
  coreRegistry.set(CoreType.PHONE_CORE, PhoneCore);
}
