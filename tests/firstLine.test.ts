import { expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import { snowyNight } from '../works/snowyNight';
import { goTo } from '../works/writer/flow';
import { detailOf } from '../works/writer/publish';
import { Work } from '../works/writer/Work';
import { loadEngine } from './kit/engine';
import { openStageFor, openWork } from './kit/WorkReader';

/** Milliseconds from a request to its answer on a slow phone; the pictures are there already. */
const ROUND = 500;
const answerDelay = (url: string) => (/\.(bin|json|xml)/.test(url) ? ROUND : 0);

it('fetches what the first line doesn’t need once the reader has had it', async () => {
  const reader = await openWork(snowyNight);
  const later = [
    'ui/menu.png',
    'engine/bubble/frame-1.png',
    'engine/quick-skip/ring.png',
    'engine/term/panel.png',
  ];
  const fetched = () =>
    later.filter(file => reader.stage.machine.network.requests.some(({ url }) => url.endsWith(file)));
  await reader.until(() => reader.sees('雪下了三天。'));
  expect(fetched()).toEqual([]);
  await reader.tap();
  expect(fetched()).toEqual(later);
  reader.close();
});

it('after the work’s own files, all that a chapter needs comes in one round: the first, or that of the save', async () => {
  const work = new Work('Two', { id: '7' });
  const [dusk, night, inn] = [work.chapter('Dusk'), work.chapter('Night'), work.child('Inn')];
  dusk.tells('Dusk.', goTo(night));
  night.tells('Night.', 'Later.', goTo(inn));
  inn.tells('An inn.', 'A bed.');
  const store = new MemoryStore();

  /** The chapter scripts that were fetched, and how long it took until the story had begun. */
  const start = async () => {
    const stage = await openStageFor(work, { store, drawsOnDemand: true, answerDelay });
    const { CoreMgr, environment, packageSettings } = await loadEngine();
    environment.work = detailOf(work);
    packageSettings.startData = { w_index: work.id, w_ver: work.version, token: '' };
    startRun(1080, 1920, 'h5');
    await stage.until(() => CoreMgr.instance.core?.current_cmd?.core);
    const { clock, network } = stage.machine;
    const rounds = Math.floor(clock.now() / ROUND);
    const scripts = network.requests.flatMap(({ url }) => /chapter_\d/.exec(url) ?? []);
    stage.close();
    return { rounds, scripts: scripts.sort() };
  };
  // With the first chapter on the stage, the next one is on its way.
  expect(await start()).toEqual({ rounds: 2, scripts: ['chapter_1', 'chapter_2', 'chapter_3'] });

  let reader = await openWork(work, { store });
  await reader.tap();
  await reader.tap();
  reader.close();
  expect(await start()).toEqual({ rounds: 2, scripts: ['chapter_2', 'chapter_3'] });

  // A child chapter leads back into the one around it.
  reader = await openWork(work, { store });
  while (reader.line() !== 'A bed.') await reader.tap();
  reader.close();
  expect(await start()).toEqual({ rounds: 2, scripts: ['chapter_2', 'chapter_3'] });
});
