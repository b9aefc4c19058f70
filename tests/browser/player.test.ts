import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { type Browser, chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type RunningPlatform, serve } from '../../platform/serve';
import { buildPages } from '../../scripts/build';
import { findBrowser } from '../../scripts/findBrowser';

const folder = mkdtempSync(join(tmpdir(), 'player-'));
let platform: RunningPlatform;
let browser: Browser;

beforeAll(async () => {
  await buildPages();
  platform = await serve(0, join(folder, 'state.json'));
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
  rmSync(folder, { recursive: true });
});

async function colorAt(png: Buffer, x: number, y: number): Promise<number[]> {
  const picture = await loadImage(png);
  const pen = createCanvas(picture.width, picture.height).getContext('2d');
  pen.drawImage(picture, 0, 0);
  return [...pen.getImageData(x, y, 1, 1).data.slice(0, 3)];
}

it.each(['/?demo', '/?demo&canvas'])('the built page draws through the host: %s', async path => {
  const page = await browser.newPage({ viewport: { width: 540, height: 960 } });
  const errors: Error[] = [];
  page.on('pageerror', error => errors.push(error));
  await page.goto(platform.url + path);
  const moon = { x: 400, y: 190 };
  await vi.waitFor(
    async () => expect(await colorAt(await page.screenshot(), moon.x, moon.y)).toEqual([255, 233, 189]),
    { timeout: 20_000, interval: 200 },
  );
  expect(await page.evaluate('SALContainer().constructor.name')).toBe('ContainerElement');
  expect(errors).toEqual([]);
  await page.close();
});
