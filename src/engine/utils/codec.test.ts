/*
 * Decodes characters of one, two and three bytes, and makes two ids with the clock held at 0,
 * where only their random part can differ.
 */
import { expect, it, vi } from 'vitest';
import { _utf8_decode, createId } from './codec';

it('bytes given as characters become the text they encode', () => {
  expect(_utf8_decode(Buffer.from('Aé中').toString('latin1'))).toBe('Aé中');
});

it('ids made in the same second differ', () => {
  vi.stubGlobal('SAL_wallTime', () => 0);
  const [first, second] = [createId(), createId()];
  expect(first).toMatch(/^[0-9a-f]{16}$/);
  expect(second).not.toBe(first);
});
