import { HTTPURL } from '../../../config/HTTPURL';
import { wallTime } from '../../../sal/wallTime';

/** The community has portraits in several places, and names them in as many ways. */
export class HeaderUrlCollector {
  /** The address that a portrait loads from. */
  static getUrl(address?: string | null): string {
    if (address?.startsWith('http')) return address;
    if (address?.startsWith('resource')) return `${HTTPURL.CDN_URL}${address}?`;
    // The time keeps an older portrait from coming out of a cache.
    if (address?.startsWith('//')) return `${address}?timeStamp=${wallTime()}`;
    console.warn('HeaderUrlCollector：社区头像地址不能正常解析');
    return address ?? '';
  }
}
