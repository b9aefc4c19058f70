/*
 * Builds a benchmark page into a temporary folder, serves it locally and opens it in Chromium,
 * where functions that the page offers do the timing. Their numbers come back through Playwright
 * and leave as figures with bounds. The measurements run one after another, so that no two compete
 * for the machine.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { build, preview } from 'vite';
import { findBrowser } from '../scripts/findBrowser';
import type { Figure } from './Figure';
import type { Measurements } from './page';

const PLATFORM = fileURLToPath(new URL('../platform', import.meta.url));

/**
 * Exists in the page, not in Node: only callbacks given to evaluate may use it, since they run
 * over there.
 */
declare const measurements: Measurements;

/** What is measured where readers are: in a browser. Each measurement gets a page of its own. */
export async function measureInBrowser(): Promise<Figure[]> {
  const root = fileURLToPath(new URL('.', import.meta.url));
  const outDir = mkdtempSync(join(tmpdir(), 'player-bench-'));
  const settings = {
    configFile: false,
    root,
    logLevel: 'error',
    build: {
      outDir,
      emptyOutDir: true,
      rolldownOptions: { input: join(root, 'page.html'), output: { keepNames: true } },
    },
  } as const;
  await build(settings);
  // Port 0 lets the system choose a free one; resolvedUrls tells which. Sharing the settings makes
  // the server look into the folder just built.
  const server = await preview({ ...settings, preview: { port: 0 } });
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const openPage = async () => {
    const page = await browser.newPage();
    // Answers from the platform's folder: /ui/a.svg becomes platform/ui/a.svg. It has to stand
    // before goto, or requests made while loading would slip past.
    await page.route('**/ui/**', route =>
      route.fulfill({ path: `${PLATFORM}${new URL(route.request().url()).pathname}` }),
    );
    await page.goto(`${server.resolvedUrls!.local[0]}page.html`);
    await page.waitForFunction(() => 'measurements' in globalThis);
    return page;
  };
  try {
    const frame = await (await openPage()).evaluate(() => measurements.measureFrame());
    const texts = await (await openPage()).evaluate(() => measurements.measureTexts());
    const savePage = await (await openPage()).evaluate(() => measurements.measureSavePage());
    return [
      { name: 'opening the save page, against the same page by PixiJS alone', value: savePage, bound: 2 },
      { name: 'frame of 300 nodes, against bare PixiJS', value: frame, bound: 1.3 },
      { name: '300 known characters, added to a frame', value: texts.known, bound: 8, unit: ' ms' },
      // Each is drawn once by the browser, and then put in its place. An idle machine says 1.09 to 1.14, a busy one 1.25.
      { name: '300 new characters, against the browser drawing them', value: texts.fresh, bound: 1.3 },
    ];
  } finally {
    // Runs when a measurement throws, too. The folder goes last, as the server reads from it.
    await browser.close();
    await server.close();
    rmSync(outDir, { recursive: true, force: true });
  }
}
