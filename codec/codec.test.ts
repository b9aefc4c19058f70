import { createHash } from 'node:crypto';
import { describe, expect, it } from 'vitest';
import { base64Encode, baseDecode } from './base64';
import { MD5 } from './md5';

describe('the digest', () => {
  it.each([0, 1, 3, 55, 56, 63, 64, 65, 119, 120, 5000])('of %i bytes is the published one', length => {
    const text = Array.from({ length }, (_, i) => String.fromCharCode((i * 37) % 256)).join('');
    const expected = createHash('md5').update(text, 'latin1').digest('hex');
    expect(MD5(text, 32)).toBe(expected);
    expect(MD5(text, '32')).toBe(expected);
    for (const bit of [16, 8, '8', undefined]) expect(MD5(text, bit)).toBe(expected.slice(8, 24));
  });

  it('tells texts of any script apart', () => {
    expect(MD5('第一章', 32)).not.toBe(MD5('第二章', 32));
  });
});

it.each(['', 'a', 'ab', '雪夜', 'fox 🦊!'])('Base64 of "%s" is standard and comes back', text => {
  expect(base64Encode(text)).toBe(Buffer.from(text).toString('base64'));
  expect(baseDecode(base64Encode(text))).toBe(text);
});

it('decoding takes the address-safe alphabet, blanks and missing padding', () => {
  const text = '>>>???ÿ';
  const encoded = Buffer.from(text).toString('base64url');
  expect(baseDecode(`${encoded.slice(0, 5)}\n ${encoded.slice(5)}`)).toBe(text);
});
