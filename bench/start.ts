import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium, type Page } from 'playwright-core';
import { serve } from '../platform/serve';
import { settings } from '../platform/settings';
import { buildPages } from '../scripts/build';
import { findBrowser } from '../scripts/findBrowser';
import { snowyNight } from '../works/snowyNight';
import { detailOf, publishTo } from '../works/writer/publish';
import { background } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { type Figure, typical } from './Figure';

const STARTS = 7;
/** How many times slower than this machine a phone is. */
const PHONE = 4;
/** watchStart.js looks for this character, which stands in nothing else on the screen. */
const FIRST = '※';
/** What ends the sample story's first line; its titles have none. */
const FULL_STOP = '。';

/** One start, in milliseconds. */
interface Start {
  /** From the start call to the last of the work's files. */
  files: number;
  /** Processor time of scripts from the start call to the first character of the first line. */
  engine: number;
  whole: number;
}

/** What watchStart.js notes down in the page. */
declare const noted: { awaited: string; isReady: boolean; start: number; line: number; begin(): void };

/** A scene with somebody in it who speaks at once. */
function shortWork(): Work {
  const work = new Work('Start', { material: snowyNight.material });
  const fox = work.role('狐狸', { stands: 'left', picture: work.figure('fox.svg') });
  work.chapter('Start').tells(background(work.background('office.svg')), fox.says(`${FIRST}晚上好。`));
  return work;
}

function publishAlone(work: Work): void {
  settings.works[1] = detailOf(work);
  publishTo(settings.folders['/resource/'], work);
}

async function openPage(browser: Browser): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 540, height: 960 } });
  await page.addInitScript({ path: fileURLToPath(new URL('watchStart.js', import.meta.url)) });
  return page;
}

async function readFirstLine(page: Page): Promise<void> {
  await page.evaluate(() => noted.begin());
  await page.waitForFunction(() => noted.line > 0);
}

async function measureOnce(browser: Browser, url: string): Promise<Start> {
  const page = await openPage(browser);
  const inspector = await page.context().newCDPSession(page);
  // What else the machine does at the time doesn't count.
  await inspector.send('Performance.enable', { timeDomain: 'threadTicks' });
  await inspector.send('Emulation.setCPUThrottlingRate', { rate: PHONE });
  const scriptTime = async () => {
    const { metrics } = await inspector.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000;
  };
  await page.goto(url);
  await page.waitForFunction(() => noted.isReady);
  const before = await scriptTime();
  await readFirstLine(page);
  const engine = (await scriptTime()) - before;
  const times = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const ends = requests.map(({ responseEnd }) => responseEnd).filter(end => end < noted.line);
    return { files: Math.max(...ends) - noted.start, whole: noted.line - noted.start };
  });
  await page.close();
  return { engine, ...times };
}

/** Kilobytes that a page fetches until the sample story's first line is written. No line waits for its music. */
async function measureFetched(browser: Browser, url: string): Promise<number> {
  const page = await openPage(browser);
  await page.goto(url);
  await page.waitForFunction(() => noted.isReady);
  await page.evaluate(awaited => {
    noted.awaited = awaited;
  }, FULL_STOP);
  await readFirstLine(page);
  const bytes = await page.evaluate(() => {
    const files = performance.getEntries() as Partial<PerformanceResourceTiming>[];
    const awaited = files.filter(({ name }) => !name?.includes('.mp3'));
    return awaited.reduce((sum, { transferSize = 0 }) => sum + transferSize, 0);
  });
  await page.close();
  return bytes / 1000;
}

/** A start in a browser, with the work's files on this machine: what it fetches, and what it takes a phone. */
export async function measureStart(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'player-bench-'));
  settings.folders['/'] = join(folder, 'pages');
  settings.folders['/resource/'] = join(folder, 'works');
  await buildPages(settings.folders['/']);
  const platform = await serve(0, join(folder, 'state.json'));
  const browser = await chromium.launch({ executablePath: findBrowser() });
  publishAlone(snowyNight);
  const fetched = await measureFetched(browser, platform.url);
  publishAlone(shortWork());
  const starts: Start[] = [];
  for (let i = 0; i < STARTS; i++) starts.push(await measureOnce(browser, platform.url));
  await browser.close();
  platform.close();
  rmSync(folder, { recursive: true });
  const usual = (part: keyof Start) => typical(starts.map(start => start[part]));
  const engine = usual('engine');
  const files = Math.round(usual('files'));
  const curtain = Math.round(usual('whole') - engine - files);
  return [
    { name: 'fetched until the first line', value: fetched, bound: 700, unit: ' KB' },
    {
      name: `from the start call to the first line on a phone: files ${files} ms, curtain ${curtain} ms, engine`,
      value: engine,
      bound: 700,
      unit: ' ms',
    },
  ];
}
