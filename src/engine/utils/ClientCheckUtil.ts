import { CommonUtils } from '../../preview/CommonUtils';
import { environment } from '../config/environment';

/** Finds the page that offers the app for the reader's device. */
export class ClientCheckUtil {
  static getClientJumpUrl(): string {
    const { android, ios, other } = environment.installPage;
    const isMessenger = /MicroMessenger/i.test(globalThis.navigator?.userAgent ?? '');
    if (CommonUtils.isIOS() || isMessenger) return ios;
    return CommonUtils.isAndroid() ? android : other;
  }
}
