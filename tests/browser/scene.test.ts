import '../../host/node/navigator';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { type Browser, chromium } from 'playwright-core';
import type { ViteDevServer } from 'vite';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Host } from '../../host/Host';
import { NodeMachine } from '../../host/node/NodeMachine';
import { makeCanvas, preparePixi } from '../../host/node/pixiInNode';
import { findBrowser } from '../../scripts/findBrowser';
import { showParts } from './sceneParts';
import { serveSources } from './serveSources';

const WIDTH = 300;
const HEIGHT = 240;
/** Edges of turned and round parts are smoothed differently: so many pixels of the 72,000 may differ. */
const EDGES = 1000;

let server: ViteDevServer;
let browser: Browser;

beforeAll(async () => {
  preparePixi();
  server = await serveSources('howler', 'pixi.js', 'pixi.js/filters');
  browser = await chromium.launch({
    executablePath: findBrowser(),
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader'],
  });
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

async function pixels(picture: string | Buffer): Promise<Uint8ClampedArray> {
  const context = createCanvas(WIDTH, HEIGHT).getContext('2d');
  context.fillStyle = '#fff';
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.drawImage(await loadImage(picture), 0, 0);
  return context.getImageData(0, 0, WIDTH, HEIGHT).data;
}

/** The scene as Node draws it. */
async function expected(): Promise<Uint8ClampedArray> {
  const machine = new NodeMachine();
  const host = await Host.create(machine);
  showParts(host.api, host.api.SAL_getCanvas('scene', false, WIDTH, HEIGHT), makeCanvas);
  await machine.settled();
  machine.clock.frame();
  return pixels(machine.surfaces[0].canvas.toBuffer('image/png'));
}

function differences(one: Uint8ClampedArray, other: Uint8ClampedArray): number {
  let count = 0;
  for (let i = 0; i < one.length; i += 4) {
    const distance = Math.max(...[0, 1, 2].map(channel => Math.abs(one[i + channel] - other[i + channel])));
    if (distance > 24) count++;
  }
  return count;
}

it.each(['webgl', 'canvas'])('draws and captures in a page with %s what it draws in Node', async mode => {
  const page = await browser.newPage({ viewport: { width: WIDTH, height: HEIGHT } });
  const heard: string[] = [];
  page.on('console', line => heard.push(line.text()));
  page.on('pageerror', error => heard.push(error.message));
  const body = '<!doctype html><body><script type="module" src="/tests/browser/scenePage.ts"></script>';
  await page.route('**/scene', route => route.fulfill({ contentType: 'text/html', body }));
  await page.goto(`${server.resolvedUrls!.local[0]}scene#${mode}`);
  await vi.waitFor(() => expect(heard).toContain('ready'), 20_000);

  const node = await expected();
  const capture = await page.evaluate(() => (window as unknown as { capture(): string }).capture());
  expect(heard).toEqual(['ready']);
  expect(differences(node, await pixels(await page.screenshot()))).toBeLessThan(EDGES);
  expect(differences(node, await pixels(capture))).toBeLessThan(EDGES);
  await page.close();
});
