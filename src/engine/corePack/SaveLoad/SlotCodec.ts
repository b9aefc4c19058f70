import { gzipSync, strFromU8, strToU8 } from 'fflate';
import { base64Encode, baseDecode } from '../../../../codec/base64';
import { inflateText } from '../../utils/inflate';

/** Texts in the packed form begin with this. */
const MARK = '#version_1#';

/** Packs a text: its gzip bytes are read as characters, and those are encoded once more. Other players do the same. */
export function zip(text: string): string {
  // Without a time the same saves always give the same file.
  return base64Encode(strFromU8(gzipSync(strToU8(text), { mtime: 0 }), true));
}

/** Throws for a text that isn't packed, or cut off. */
export function unzip(body: string): string {
  return inflateText(strToU8(baseDecode(body), true));
}

export function packJson(value: unknown): string {
  return MARK + zip(JSON.stringify(value));
}

export const isPacked = (text: string): boolean => text.includes(MARK);

/** What a stored text holds, packed or plain; null for one that can't be read. */
export function unpackJson<T extends object>(text?: string | null): T | null {
  if (!text) return null;
  try {
    const value = JSON.parse(isPacked(text) ? unzip(text.slice(MARK.length)) : text);
    return typeof value === 'object' ? value : null;
  } catch {
    return null;
  }
}
