import { expect, it } from 'vitest';
import type { Mode } from '../../works/writer/Chapter';
import { choice, goTo, repeat } from '../../works/writer/flow';
import { Work } from '../../works/writer/Work';
import { openWork, type WorkReader } from '../kit/WorkReader';

/** Until messages and pages have come to rest, in milliseconds. */
const REST = 1500;

/**
 * Lines and choices in a loop, in a child chapter on the same page and after two of their own, whose values change all the
 * time.
 */
function purse(mode: Mode): Work {
  const work = new Work('Purse');
  const coins = work.number('coins');
  const name = work.text();
  const fox = work.role(`${name}`, { stands: 'left' });
  const main = work.chapter('Main', { mode });
  const [same, own] = ['Same page', 'Own page'].map(title => work.child(title, { mode }));
  main.tells(
    name.set('Kit'),
    repeat(2, [coins.add(1), fox.says(`has ${coins}`), choice({ [`Take ${coins}`]: [], 'Take none': [] })]),
    name.set('Fox'),
    goTo(same, { keepsScreen: true }),
    coins.add(1),
    fox.says(`still has #v{${coins.path}}`),
    goTo(own),
    goTo(same),
    fox.says(`${coins} are left`),
  );
  same.tells(coins.add(1), fox.says(`finds the ${coins}rd`));
  own.tells(coins.add(7), fox.says(`finds ${coins} more`));
  return work;
}

/** What was told, without title and sender. */
async function told(reader: WorkReader): Promise<string> {
  await reader.stage.wait(REST);
  return reader.stage
    .texts()
    .filter(text => /\d/.test(text) || text === 'Kit' || text === 'Fox')
    .join(' ');
}

it.each<[Mode, page: string]>([
  ['chat', 'Kit has 1 Kit has 2 Fox finds the 3rd Fox still has 4 Fox 12 are left'],
  ['pictureBook', 'Kit has 1 Take 1 Kit has 2 Take 2 Fox finds the 3rd Fox still has 4 Fox 12 are left'],
  ['article', 'Kit has 1 Kit has 2 Fox still has 3 Fox 3 are left'],
])('%s: lines keep the values with which they were told', async (mode, page) => {
  const reader = await openWork(purse(mode));
  let seen = '';
  while (!reader.hasEnded) {
    seen = await told(reader);
    await reader.bookmark(1);
    await reader.openBookmark(1);
    expect(await told(reader)).toBe(seen);
    await reader.next(reader.options().length > 0 ? 0 : undefined);
  }
  expect(seen).toBe(page);
  reader.close();
});
