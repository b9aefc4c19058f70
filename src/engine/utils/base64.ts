import { strFromU8, strToU8 } from 'fflate';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

const VALUES = new Map([...ALPHABET, '-', '_'].map((character, at) => [character, at < 64 ? at : at - 2]));

/** Standard Base64 of the UTF-8 bytes of a text. */
export function base64Encode(text: string): string {
  const bytes = strToU8(text);
  let encoded = '';
  for (let at = 0; at < bytes.length; at += 3) {
    const left = bytes.length - at;
    const group = (bytes[at] << 16) | ((bytes[at + 1] ?? 0) << 8) | (bytes[at + 2] ?? 0);
    encoded += ALPHABET[group >> 18] + ALPHABET[(group >> 12) & 63];
    encoded += left > 1 ? ALPHABET[(group >> 6) & 63] : '=';
    encoded += left > 2 ? ALPHABET[group & 63] : '=';
  }
  return encoded;
}

/** The text of Base64 in either alphabet; padding, blanks and anything else in between are passed over. */
export function baseDecode(encoded: string): string {
  const bytes = new Uint8Array(Math.floor((encoded.length * 3) / 4));
  let length = 0;
  let bits = 0;
  let held = 0;
  for (const character of encoded) {
    const value = VALUES.get(character);
    if (value === undefined) continue;
    held = ((held << 6) | value) & 0xffff;
    bits += 6;
    if (bits < 8) continue;
    bits -= 8;
    bytes[length++] = held >> bits;
  }
  return textOf(bytes.subarray(0, length));
}

/** Callers try whatever they're given: bytes that are no text give an unreadable one. */
function textOf(bytes: Uint8Array): string {
  try {
    return strFromU8(bytes);
  } catch {
    return strFromU8(bytes, true);
  }
}
