import { MD5 } from '../../../codec/md5';
import { wallTime } from '../sal/wallTime';

/** The text whose UTF-8 bytes are the characters given; characters of four bytes aren't known to it. */
export function _utf8_decode(bytes: string): string {
  let text = '';
  for (let i = 0; i < bytes.length; ) {
    const first = bytes.charCodeAt(i++);
    if (first < 128) {
      text += String.fromCharCode(first);
    } else if (first >= 192 && first <= 223) {
      text += String.fromCharCode(((first & 31) << 6) | (bytes.charCodeAt(i++) & 63));
    } else {
      const second = bytes.charCodeAt(i++) & 63;
      text += String.fromCharCode(((first & 15) << 12) | (second << 6) | (bytes.charCodeAt(i++) & 63));
    }
  }
  return text;
}

/** A fresh id of 16 hexadecimal digits. */
export function createId(): string {
  const random = Math.floor(Math.random() * 899999) + 100000;
  return MD5(`${new Date(wallTime())}${random}`, 16);
}
