import { afterEach, expect, it } from 'vitest';
import { Work } from '../works/writer/Work';
import { openWork, type WorkReader } from './kit/WorkReader';

const EXPLANATION = 'A crown made of ice.';

let reader: WorkReader;

afterEach(() => reader.close());

it('a term is explained when the reader first meets it and when he taps it, not when he comes back', async () => {
  const work = new Work('Glossary', { id: '7', version: 1 });
  const crown = work.term('frost', EXPLANATION);
  work.terms[0].term_first_show = 1;
  const ada = work.role('Ada', { stands: 'main' });
  work.chapter('One').tells(ada.says(`My ${crown}!`), ada.says(`Again the ${crown}.`));

  reader = await openWork(work);
  const isExplained = () => reader.stage.sees(EXPLANATION);
  await reader.stage.wait(1000);
  expect(isExplained()).toBe(true);
  await reader.stage.wait(4000);
  expect(isExplained()).toBe(false);
  await reader.stage.tapText('frost');
  expect(isExplained()).toBe(true);
  // Beside the window.
  await reader.stage.tap(540, 100);
  expect(isExplained()).toBe(false);

  await reader.tap();
  reader = await reader.reopen();
  while (!reader.line().startsWith('Again')) await reader.tap();
  await reader.stage.wait(1000);
  expect(isExplained()).toBe(false);
});
