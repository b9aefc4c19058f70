import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { type Browser, chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import { folderOf } from '../../works/writer/publish';
import { Work } from '../../works/writer/Work';
import { TestPlatform } from './TestPlatform';

/** Whoever runs it as the platform's own page has all saves and the purse. */
const DRAWING = `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="1800" onload="take()">
  <rect width="1200" height="1800" fill="#336699"/>
  <script>function take() { localStorage.setItem('taken', 'all'); document.documentElement.id = 'run'; }</script>
</svg>`;

let folder: string;
let platform: TestPlatform;
let browser: Browser;
const work = new Work('Snow');

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'drawings-'));
  writeFileSync(join(folder, 'hut.svg'), DRAWING);
  Object.assign(work, { material: pathToFileURL(`${folder}/`) });
  work.chapter('Hut', { background: work.background('hut.svg') }).tells('It snows.');
  platform = await TestPlatform.start(work);
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
  rmSync(folder, { recursive: true });
});

it('a drawing of a work is shown, also by itself, and nothing that it holds is run', async () => {
  const page = await browser.newPage();
  await page.goto(`${platform.url}/js/test_back.html`);
  const address = `${platform.url}/resource/${folderOf(work)}hut_1080.svg`;
  const width = await page.evaluate<number>(`new Promise((shown, lost) => {
    const image = new Image();
    Object.assign(image, { onload: () => shown(image.width), onerror: lost, src: '${address}' });
  })`);
  expect(width).toBe(1200);
  await page.goto(address);
  expect(await page.locator('rect').count()).toBe(1);
  expect(await page.locator('#run').count()).toBe(0);
  await page.goto(`${platform.url}/js/test_back.html`);
  expect(await page.evaluate("localStorage.getItem('taken')")).toBeNull();
});
