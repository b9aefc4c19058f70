import { expect, it, vi } from 'vitest';
import { openWork } from '../../tests/kit/WorkReader';
import { goTo } from '../../works/writer/flow';
import { Work } from '../../works/writer/Work';

const NO_CONNECTION = 0;
/** How long a reader who has closed the offer to retry is left alone, in milliseconds. */
const LEFT_ALONE = 31_000;

it('a story that finds the connection again by itself takes back the question that it stood still with', async () => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const hills = Array.from({ length: 14 }, (_, at) => `Hill ${at + 1}`);
  const work = new Work('Journey');
  const tunnel = work.chapter('Tunnel').tells(...hills);
  tunnel.tells(goTo(work.chapter('Valley').tells('Valley')));
  let isOffline = false;
  const reader = await openWork(work, {
    withoutViews: true,
    trouble: () => (isOffline ? NO_CONNECTION : undefined),
  });
  const isAsked = () => reader.stage.sees('重试');

  isOffline = true;
  while (!isAsked()) await reader.tap();
  await reader.stage.tapText('×');
  while (reader.line() !== hills.at(-1)) await reader.tap();
  expect(isAsked()).toBe(false);
  await reader.tap();
  expect(isAsked()).toBe(true);

  isOffline = false;
  await reader.stage.wait(LEFT_ALONE);
  expect([reader.line(), isAsked()]).toEqual(['Valley', false]);
  reader.close();
});
