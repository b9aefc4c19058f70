import { environment } from '../config/environment';
import { pictures } from './pictures';

/** Addresses of the engine's own pictures, by exact key: a leading "./" belongs to it. */
export class STATIC_RES {
  static readonly dic = new Map<string, string>(
    Object.entries(pictures).map(([key, file]) => [key, environment.pictures + file]),
  );

  /** The picture's address; a key without one is logged and gives the empty text. */
  static get(key: string): string {
    const address = STATIC_RES.dic.get(key);
    if (!address) console.warn(`找不到图片 ${key}`);
    return address ?? '';
  }

  static set(key: string, address: string): void {
    STATIC_RES.dic.set(key, address);
  }
}
