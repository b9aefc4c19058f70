/*
 * Feeds OByteReader small byte arrays written by hand and pins what it gives for whole, broken and
 * cut-off data. Broken text throws, while reads past the end give zeros or empty values and show
 * in isCutOff.
 */
import { expect, it } from 'vitest';
import { OByteReader } from './OByteReader';

const reader = (...bytes: number[]) => new OByteReader(new Uint8Array(bytes));

it('numbers are signed, their lowest byte first', () => {
  const numbers = reader(1, 0, 0, 0x80, 0, 1, 0, 0, 255, 255, 255, 255);
  expect([numbers.readInt32(), numbers.readInt32(), numbers.readInt32()]).toEqual([-2147483647, 256, -1]);
});

it('texts of every script come back', () => {
  // Ten bytes a round, one to four per character, so 30000 in all: far beyond the short texts that
  // are read byte by byte.
  const text = 'Aé中😀'.repeat(3000);
  const bytes = new TextEncoder().encode(text);
  expect(new OByteReader(bytes).decodeUTF8(bytes)).toBe(text);
  expect(reader(2, 0, 0, 0, 0x4e, 0x2d).readString()).toBe('N-');
  expect(reader(0x2d, 0x4e).readUString()).toBe('中');
});

it('a broken text says what is wrong', () => {
  // 0xe4 calls for two more bytes and has one; the message lists what is left from there.
  expect(() => reader(0xe4, 0xb8).readCString(2)).toThrow('228,184');
  expect(() => reader(0x80).readCString(1)).toThrow('Illegal starting byte: 128');
});

it('a file that ends between two entries of a list is cut off, as far as that list goes', () => {
  const cut = reader(1, 0, 0, 0, 2, 0, 0, 0, 5, 0, 0, 0);
  cut.readInt32();
  // The cursor ends at 13 of 12 bytes: one for the missing entry.
  expect([cut.readList(each => each.readInt32()), cut.isCutOff]).toEqual([[5], true]);
  // isCutOff follows from the cursor, so jumping back clears it.
  cut.cursor = 0;
  expect([cut.readInt32(), cut.isCutOff]).toEqual([1, false]);
});

it('what lies past the end is nothing, and no count makes it more', () => {
  // The count is 2147483647; the last entry has one byte, and its other three count as 0.
  const cut = reader(255, 255, 255, 127, 5, 0, 0, 0, 6);
  expect(cut.readList(each => each.readInt32())).toEqual([5, 6]);
  expect(cut.isCutOff).toBe(true);
  expect(cut.readInt32()).toBe(0);
  expect(cut.readString()).toBe('');
  // As a signed number this count is -2.
  expect(reader(254, 255, 255, 255, 1).readList(each => each.readInt32())).toEqual([]);
});
