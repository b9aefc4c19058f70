import { environment } from '../config/environment';

const IOS = /\(i[^;]*;( U;)? CPU.*Mac OS X/;

/** Finds the page that offers the app for the reader's device. */
export class ClientCheckUtil {
  static getClientJumpUrl(): string {
    const { android, ios, other } = environment.installPage;
    const agent = globalThis.navigator?.userAgent;
    if (!agent) return android;
    if (IOS.test(agent) || /MicroMessenger/i.test(agent)) return ios;
    return /Android|Adr/.test(agent) ? android : other;
  }
}
