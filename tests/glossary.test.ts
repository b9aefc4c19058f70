import { afterEach, describe, expect, it } from 'vitest';
import { goTo } from '../works/writer/flow';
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

it('an explanation that comes late stays away from the next line', async () => {
  const work = new Work('Glossary');
  work.chapter('One').tells(`My ${work.term('frost', EXPLANATION)}!`, 'More.');
  for (const isReadOn of [false, true]) {
    reader = await openWork(work, { drawsOnDemand: true, pictureDelay: 3000 });
    await reader.stage.tapText('frost');
    if (isReadOn) await reader.tap();
    await reader.stage.wait(6000);
    expect(reader.stage.sees(EXPLANATION)).toBe(!isReadOn);
    if (!isReadOn) reader.close();
  }
});

describe('reading by itself goes on, however the explanation was left', () => {
  const AUTO_PLAY = '自动中';

  it.each<[way: string, leave: () => unknown]>([
    ['by a tap beside it', () => reader.stage.tap(540, 100)],
    ['for another chapter', () => reader.engine.CoreObserver.instance.dispachChangerChange('2')],
    ['for a bookmark', () => reader.engine.SaveLoad.instance.restore(0)],
    ['by a new start', () => reader.engine.CoreMgrFun.rebackTitle()],
    ['by a new start that the host wants', () => reader.engine.CoreMgr.instance.rebackTitle()],
    ['by a login', () => windowInfo.refreshRestoreCmd()],
    [
      'for another term',
      () => {
        reader.engine.PublicWatch.instance.observe.notice('showTermModal', 0);
        return reader.stage.tap(540, 100);
      },
    ],
  ])('%s', async (_way, leave) => {
    const work = new Work('Glossary');
    const crown = work.term('frost', EXPLANATION);
    const long = 'And so on. '.repeat(8);
    const [first, next] = [work.chapter('One'), work.chapter('Two')];
    first.tells(`My ${crown}! ${long}`, 'More.', goTo(next));
    next.tells(long, 'End.');
    reader = await openWork(work, { drawsOnDemand: true });
    await reader.bookmark(0);
    reader.engine.NqCommon.setAutoPlayStory(true);
    await reader.until(() => reader.stage.sees('frost'));
    await reader.stage.tapText('frost');
    expect([reader.stage.sees(EXPLANATION), reader.stage.sees(AUTO_PLAY)]).toEqual([true, false]);
    void leave();
    await reader.stage.wait(2500);
    expect([reader.stage.sees(EXPLANATION), reader.stage.sees(AUTO_PLAY)]).toEqual([false, true]);
  });
});
