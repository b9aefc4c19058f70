import { strToU8, zlibSync } from 'fflate';
import { describe, expect, it } from 'vitest';
import { base64Encode } from '../../../../codec/base64';
import { packJson, unpackJson, unzip, zip } from './SlotCodec';

const TEXT = JSON.stringify({ word: '狐狸 🦊', list: Array.from({ length: 300 }, (_, at) => at * 7) });

describe('packed texts', () => {
  it('come back as they were, from gzip and from zlib', () => {
    expect(unzip(zip(TEXT))).toBe(TEXT);
    const characters = Array.from(zlibSync(strToU8(TEXT)), byte => String.fromCharCode(byte)).join('');
    expect(unzip(base64Encode(characters))).toBe(TEXT);
  });

  it('are gzip bytes that were read as characters before they were encoded', () => {
    const packed = Buffer.from(Buffer.from(zip('{}'), 'base64').toString('utf8'), 'latin1');
    expect([packed[0], packed[1]]).toEqual([0x1f, 0x8b]);
  });

  it.each([
    ['packed', packJson({ a: 1 }), { a: 1 }],
    ['plain', '{"a":1}', { a: 1 }],
    ['no text', '', null],
    ['cut off', packJson({ text: TEXT }).slice(0, -200), null],
    ['cut off plain', '{"a":', null],
    ['foreign', '#version_1#what is this', null],
    ['no record', '7', null],
  ])('%s are read, or are nothing', (_kind, text, value) => {
    expect(unpackJson(text)).toEqual(value);
  });
});
