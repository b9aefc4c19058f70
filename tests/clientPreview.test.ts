import { basename } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import { settings } from '../platform/settings';
import { goTo } from '../works/writer/flow';
import { detailOf, publish } from '../works/writer/publish';
import { Work } from '../works/writer/Work';
import { loadEngine } from './kit/engine';
import { openStageFor, WorkReader } from './kit/WorkReader';

const SCREEN = { width: 270, height: 480, drawsOnDemand: true };
const UPRIGHT = { width: 360, height: 780 };

let work: Work;
let store: MemoryStore;
let reader: WorkReader | undefined;

beforeEach(() => {
  work = new Work('Written', { id: '7' });
  const [road, inn] = [work.chapter('Road'), work.chapter('Inn')];
  road.tells('1.', '2.', '3.', '4.', goTo(inn));
  inn.tells('5.', '6.', '7.');
  store = new MemoryStore();
});

afterEach(() => reader?.close());

/** The player anew on the author's device, with what the page names as the start. */
async function open(start: Record<string, string> = {}, pageType = 'clientpreview'): Promise<string> {
  reader?.close();
  const stage = await openStageFor(work, { ...SCREEN, store });
  const files = publish(work);
  settings.readFile = path => files[basename(path)] as string;
  const engine = await loadEngine();
  engine.environment.work = detailOf(work);
  engine.packageSettings.pageType = pageType;
  engine.packageSettings.startData = { project_id: work.id, w_ver: work.version, token: '', ...start };
  startRun(SCREEN.width, SCREEN.height, 'h5');
  await Promise.resolve();
  reader = new WorkReader(stage, engine, work, {});
  await reader.untilWaiting();
  return reader.line();
}

/** The place of a line of the first chapter. */
const node = (at: number) => ({ chapter_id: '1', s_id: work.chapters[0].script.cmd_sequence_list[at].s_id });

it('a preview begins where its page says, as often as it’s opened; without a word, where it was left', async () => {
  for (let times = 0; times < 2; times++) {
    expect(await open(node(1))).toBe('2.');
    await reader!.tap();
    expect(reader!.line()).toBe('3.');
    await reader!.tap();
    await reader!.tap();
  }
  expect(await open({ chapter_id: '2' })).toBe('5.');
  await reader!.tap();
  await reader!.tap();
  expect(await open()).toBe('6.');
  expect(await open({ s_id: node(2).s_id })).toBe('3.');
});

it('who reads goes on where he was, whatever the page names', async () => {
  await open({}, 'preview');
  await reader!.tap();
  await reader!.tap();
  expect(await open({ chapter_id: '2' }, 'preview')).toBe('2.');
});

it('a turned screen takes the author from nowhere', async () => {
  await open(node(1));
  windowInfo.fitAnew = () => {
    windowInfo.fitAnew = undefined;
    return UPRIGHT;
  };
  const isUpright = () => reader!.stage.host.canvases[0]?.width === UPRIGHT.width && reader!.isWaiting;
  while (!isUpright()) await reader!.tap();
  expect(reader!.line()).toBe('5.');
});
