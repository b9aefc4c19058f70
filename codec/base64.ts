import { strFromU8, strToU8 } from 'fflate';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

const CODES = strToU8(ALPHABET);
const PADDING = '='.charCodeAt(0);

const NONE = 64;

/** The value of each character by its code. */
const VALUES = new Uint8Array(128).fill(NONE);
for (const [at, character] of [...ALPHABET, '-', '_'].entries()) {
  VALUES[character.charCodeAt(0)] = at < 64 ? at : at - 2;
}

/** Standard Base64 of the UTF-8 bytes of a text. */
export function base64Encode(text: string): string {
  const bytes = strToU8(text);
  const encoded = new Uint8Array(Math.ceil(bytes.length / 3) * 4).fill(PADDING);
  let place = 0;
  for (let at = 0; at < bytes.length; at += 3) {
    const left = bytes.length - at;
    const group = (bytes[at] << 16) | ((bytes[at + 1] ?? 0) << 8) | (bytes[at + 2] ?? 0);
    encoded[place] = CODES[group >> 18];
    encoded[place + 1] = CODES[(group >> 12) & 63];
    if (left > 1) encoded[place + 2] = CODES[(group >> 6) & 63];
    if (left > 2) encoded[place + 3] = CODES[group & 63];
    place += 4;
  }
  return strFromU8(encoded);
}

/** The text of Base64 in either alphabet; padding, blanks and anything else in between are passed over. */
export function baseDecode(encoded: string): string {
  const bytes = new Uint8Array(Math.floor((encoded.length * 3) / 4));
  let length = 0;
  let bits = 0;
  let held = 0;
  for (let at = 0; at < encoded.length; at++) {
    const value = VALUES[encoded.charCodeAt(at)] ?? NONE;
    if (value === NONE) continue;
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
