import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium, type Page } from 'playwright-core';
import { serve } from '../platform/serve';
import { settings } from '../platform/settings';
import { buildPages } from '../scripts/build';
import { findBrowser } from '../scripts/findBrowser';
import { lastFerry } from '../works/lastFerry';
import { choice } from '../works/writer/flow';
import { detailOf, publishTo } from '../works/writer/publish';
import { closeScene } from '../works/writer/Scene';
import { sceneButton } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { type Figure, typical } from './Figure';

const WIDTH = 1080;
const HEIGHT = 1920;
const ROUNDS = 300;
const WARM_UP = 50;
/** A frame is too short for the browser's clock: so many are timed together, few enough to be left alone. */
const FRAMES = 15;
/** Frames in which the host takes up that the buttons have come or gone. */
const SETTLING = 3;
/** Milliseconds until all pictures are there and nothing moves any more. */
const REST = 4000;

/** What holdFilm.js offers in the page. */
declare const film: { stop(): void; time(frames: number): number };

/** Somebody at his door who waits for an answer, with all the buttons that a reader can have. */
function screen(): Work {
  const work = new Work('Door', { material: lastFerry.material });
  const liang = work.role('老梁', { picture: work.figure('liang.svg') });
  const sections = [{ name: '生人', to: 6, colour: '#7f93c4' }];
  work.barNumber('信任', { start: 2, sections, gauge: 'name' });
  work.button(work.illustration('badge.svg'), work.scene('Messages').begins(closeScene()));
  work
    .chapter('Door', { background: work.background('landing.svg') })
    .tells(sceneButton(true), liang.says('来了。是不是我家漏水？'), choice({ 没有漏水: [], 有一点: [] }));
  return work;
}

/** Times frames with the buttons, and as many without them. */
function timeBoth([settling, frames]: number[]): [whole: number, alone: number] {
  const buttons = windowInfo.coreMgr!.customUIView!;
  const stage = buttons.parent!;
  film.time(settling);
  const whole = film.time(frames);
  stage.removeChild(buttons, false);
  film.time(settling);
  const alone = film.time(frames);
  stage.addChild(buttons);
  return [whole, alone];
}

async function openScreen(page: Page, url: string): Promise<void> {
  await page.addInitScript({ path: fileURLToPath(new URL('holdFilm.js', import.meta.url)) });
  await page.goto(url);
  await page.waitForTimeout(REST);
  await page.mouse.click(WIDTH / 4, HEIGHT / 8);
  await page.waitForTimeout(REST);
}

/** What the buttons of the reading screen cost in each frame, in a browser. */
export async function measureButtons(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'player-bench-'));
  settings.folders['/'] = join(folder, 'pages');
  settings.folders['/resource/'] = join(folder, 'works');
  await buildPages(settings.folders['/']);
  const work = screen();
  settings.works[1] = detailOf(work);
  publishTo(settings.folders['/resource/'], work);
  const platform = await serve(0, join(folder, 'state.json'));
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage({ viewport: { width: WIDTH / 2, height: HEIGHT / 2 } });
  await openScreen(page, platform.url);
  const times: [whole: number, alone: number][] = [];
  await page.evaluate(() => film.stop());
  for (let round = 0; round < WARM_UP + ROUNDS; round++)
    times.push(await page.evaluate(timeBoth, [SETTLING, FRAMES]));
  await browser.close();
  platform.close();
  rmSync(folder, { recursive: true });
  const [whole, alone] = [0, 1].map(side => typical(times.slice(WARM_UP).map(pair => pair[side])));
  const name = 'a frame of the reading screen with all its buttons, against the same scene without them';
  return [{ name, value: whole / alone, bound: 1.1 }];
}
