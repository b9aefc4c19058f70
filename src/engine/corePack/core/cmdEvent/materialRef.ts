import { baseDecode } from '../../../../../codec/base64';
import { upper } from '../../../upper';

const MATERIAL = 'material://';

/**
 * The address of a picture that a text refers to; any other text is an address already. Behind the prefix stands
 * the Base64 form of "key!{...}", for a role's picture of "key!{name|style|size|mood}".
 */
export function materialSrc(text: string): string {
  if (!text.includes(MATERIAL)) return text;
  const reference = baseDecode(text.replace(MATERIAL, ''));
  if (!reference.includes('roleImg')) return srcOf(reference.split('!{')[0]);
  const [key, details = ''] = reference.split('!');
  const fields = /\{(.*?)\}/s.exec(details)?.[1].split('|') ?? [];
  return srcOf(key, fields.length === 4 ? fields[3] : 0, fields[2]);
}

function srcOf(key: string, mood: number | string = 0, size?: string): string {
  return upper.fileMap?.getSrc(key, mood, size) ?? '';
}
