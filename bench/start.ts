import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium } from 'playwright-core';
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
/** watchStart.js looks for this character, which stands in nothing else on the screen. */
const FIRST = '※';

/** One start, in milliseconds. */
interface Start {
  /** From the start call to the last of the work's files. */
  files: number;
  /** Scripts that ran from the start call to the first character of the first line. */
  engine: number;
  whole: number;
}

/** What watchStart.js notes down in the page. */
declare const noted: { isReady: boolean; start: number; line: number; begin(): void };

/** A scene with somebody in it who speaks at once. */
function shortWork(): Work {
  const work = new Work('Start', { material: snowyNight.material });
  const fox = work.role('狐狸', { stands: 'left', picture: work.figure('fox.svg') });
  work.chapter('Start').tells(background(work.background('office.svg')), fox.says(`${FIRST}晚上好。`));
  return work;
}

async function measureOnce(browser: Browser, url: string): Promise<Start> {
  const page = await browser.newPage({ viewport: { width: 540, height: 960 } });
  await page.addInitScript({ path: fileURLToPath(new URL('watchStart.js', import.meta.url)) });
  const inspector = await page.context().newCDPSession(page);
  await inspector.send('Performance.enable');
  const scriptTime = async () => {
    const { metrics } = await inspector.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000;
  };
  await page.goto(url);
  await page.waitForFunction(() => noted.isReady);
  const before = await scriptTime();
  await page.evaluate(() => noted.begin());
  await page.waitForFunction(() => noted.line > 0);
  const engine = (await scriptTime()) - before;
  const times = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const ends = requests.map(({ responseEnd }) => responseEnd).filter(end => end < noted.line);
    return { files: Math.max(...ends) - noted.start, whole: noted.line - noted.start };
  });
  await page.close();
  return { engine, ...times };
}

/** From the start call to the first character of the first line, in a browser, with the work's files on this machine. */
export async function measureStart(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'player-bench-'));
  const work = shortWork();
  settings.folders['/'] = join(folder, 'pages');
  settings.folders['/resource/'] = join(folder, 'works');
  settings.works[1] = detailOf(work);
  await buildPages(settings.folders['/']);
  publishTo(settings.folders['/resource/'], work);
  const platform = await serve(0, join(folder, 'state.json'));
  const browser = await chromium.launch({ executablePath: findBrowser() });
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
    {
      name: `from the start call to the first line: files ${files} ms, curtain ${curtain} ms, engine`,
      value: engine,
      bound: 200,
      unit: ' ms',
    },
  ];
}
