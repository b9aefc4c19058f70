import { afterEach, expect, it } from 'vitest';
import { snowyNight } from '../works/snowyNight';
import { openWork, type WorkReader } from './kit/WorkReader';

let reader: WorkReader;

afterEach(() => reader.close());

const WAIT = '听他讲山里的事';

it.each([
  {
    way: '爪印旁边画着一扇门。门是开着的。',
    isPacked: false,
    choices: ['从窗缝里看一眼', '开门', '请他到炉边坐', '添一块柴', '给他念信', '照着念完', WAIT],
  },
  {
    way: '“春天。”',
    isPacked: true,
    choices: ['开门', '“取信要看证件。”', WAIT, WAIT, '给他念信', '把最后一行念成“春天再见”'],
  },
  {
    way: '信也不见了。他到底还是带着一封不认得的信走了。',
    isPacked: false,
    choices: ['“邮局打烊了！”', '开门', '请他到炉边坐', WAIT, WAIT, WAIT],
  },
  {
    way: '信留在柜台上，折得整整齐齐，像是托我保管。',
    isPacked: true,
    choices: ['开门', '“取信要看证件。”', '给他念信', '照着念完', '添一块柴', '添一块柴'],
  },
])('the night ends with $way', async ({ way, isPacked, choices }) => {
  reader = await openWork(snowyNight, { isPacked });
  const lines = await reader.read(...choices);
  expect(lines).toContain(way);
  expect(reader.hasEnded).toBe(true);
  // Codes never reach the reader's eyes; terms do, as the views know them.
  expect(lines.filter(line => /#(?!t\[\{)/.test(line))).toEqual([]);
});
