import { createCanvas, loadImage } from '@napi-rs/canvas';
import { type Browser, chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import { TestPlatform } from './TestPlatform';

let platform: TestPlatform;
let browser: Browser;

beforeAll(async () => {
  platform = await TestPlatform.start();
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
});

async function colorAt(png: Buffer, x: number, y: number): Promise<number[]> {
  const picture = await loadImage(png);
  const pen = createCanvas(picture.width, picture.height).getContext('2d');
  pen.drawImage(picture, 0, 0);
  return [...pen.getImageData(x, y, 1, 1).data.slice(0, 3)];
}

it('the built page draws through the host', async () => {
  const page = await browser.newPage({ viewport: { width: 540, height: 960 } });
  const errors: Error[] = [];
  page.on('pageerror', error => errors.push(error));
  await page.goto(`${platform.url}/?demo`);
  const moon = { x: 400, y: 190 };
  await vi.waitFor(
    async () => expect(await colorAt(await page.screenshot(), moon.x, moon.y)).toEqual([255, 233, 189]),
    { timeout: 20_000, interval: 200 },
  );
  expect(await page.evaluate('SALContainer().constructor.name')).toBe('ContainerElement');
  expect(errors).toEqual([]);
  await page.close();
});
