import '../../host/node/navigator';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { type Browser, chromium, type Page } from 'playwright-core';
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
/** Red for half a second, then blue: a canvas that a browser's `MediaRecorder` has filmed, as VP8. */
const FILM = '/tests/browser/redToBlue.webm';
/** Edges of turned and round parts are smoothed differently: so many pixels of the 72,000 may differ. */
const EDGES = 1000;

let server: ViteDevServer;
let browser: Browser;

beforeAll(async () => {
  preparePixi();
  server = await serveSources('howler', 'pixi.js', 'pixi.js/filters');
  browser = await chromium.launch({
    executablePath: findBrowser(),
    // Films are held as strictly as on phones.
    args: [
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--autoplay-policy=user-gesture-required',
    ],
  });
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/** A picture on white, in its own size or another one. */
async function pixels(picture: string | Buffer, size = 1): Promise<Uint8ClampedArray> {
  const context = createCanvas(WIDTH, HEIGHT).getContext('2d');
  context.fillStyle = '#fff';
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.imageSmoothingQuality = 'high';
  context.drawImage(await loadImage(picture), 0, 0, WIDTH * size, HEIGHT * size);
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

async function openScene(mode: string): Promise<{ page: Page; heard: string[] }> {
  const page = await browser.newPage({ viewport: { width: WIDTH, height: HEIGHT } });
  const heard: string[] = [];
  page.on('console', line => heard.push(line.text()));
  page.on('pageerror', error => heard.push(error.message));
  const body = '<!doctype html><body><script type="module" src="/tests/browser/scenePage.ts"></script>';
  await page.route('**/scene', route => route.fulfill({ contentType: 'text/html', body }));
  await page.goto(`${server.resolvedUrls!.local[0]}scene#${mode}`);
  await vi.waitFor(() => expect(heard).toContain('ready'), 20_000);
  return { page, heard };
}

it.each([
  ['webgl', EDGES],
  ['canvas', EDGES],
  // Grown pictures have soft edges inside, too.
  ['fine', 2 * EDGES],
])('draws and captures in a page (%s) what it draws in Node', async (mode, edges) => {
  const { page, heard } = await openScene(mode);
  const node = await expected();
  const [capture, small] = await page.evaluate<string[]>(
    `[1, 4].map(part => host.SAL_getCapture(canvas, ${WIDTH} / part, ${HEIGHT} / part))`,
  );
  expect(heard).toEqual(['ready']);
  expect(differences(node, await pixels(await page.screenshot()))).toBeLessThan(edges);
  expect(differences(node, await pixels(capture))).toBeLessThan(edges);
  expect(differences(await pixels(capture, 1 / 4), await pixels(small, 1 / 4))).toBeLessThan(10);
  await page.close();
});

it.each(['webgl', 'canvas'])(
  'no line runs through stretched pictures, whatever their place: %s',
  async mode => {
    const { page, heard } = await openScene(mode);
    await page.evaluate(`
    const tile = Object.assign(document.createElement('canvas'), { width: 60, height: 60 });
    tile.getContext('2d').fillRect(0, 0, 60, 60);
    for (const [at, angle] of [0, 90, 20].entries()) {
      const box = host.SALSprite(tile.toDataURL());
      host.SAL_ninePartDivide(box, [20, 20, 20, 20], 150, 130);
      host.SAL_setElementScale(box, 0.53, 0.53);
      host.SAL_setRotate(box, angle);
      host.SAL_setPosition(box, 10.3 + 90 * at, 90.6);
      host.SAL_setElementIndex(canvas, box, 1);
    }
  `);
    const lightestAround = async (x: number, y: number) => {
      const seen = await pixels(await page.screenshot());
      const reds = Array.from({ length: 60 }, (_, i) => [
        seen[((y + i - 30) * WIDTH + x) * 4],
        seen[(y * WIDTH + x + i - 30) * 4],
      ]);
      return Math.max(...reds.flat());
    };
    for (const x of [50, 140, 230])
      await vi.waitFor(async () => expect(await lightestAround(x, 125)).toBe(0), 10_000);
    expect(heard).toEqual(['ready']);
    await page.close();
  },
);

it.each(['webgl', 'canvas'])('plays a video to its end in a page with %s', async mode => {
  const { page, heard } = await openScene(mode);
  const finished = await page.evaluate(`
    video = host.SALVideo();
    host.SAL_setElementIndex(canvas, video, 1);
    host.SAL_setPosition(video, 100, 100);
    host.SAL_setElementSize(video, 160, 120);
    host.SAL_playVideo(video, '${FILM}');
    host.SAL_VideoFinish(video);
  `);
  expect(finished).toBe(false);
  const isBlue = async () => {
    const at = (210 * WIDTH + 250) * 4;
    const [red, , blue] = (await pixels(await page.screenshot())).subarray(at);
    return red < 50 && blue > 200;
  };
  await vi.waitFor(async () => expect(await page.evaluate('host.SAL_VideoFinish(video)')).toBe(true), 20_000);
  await vi.waitFor(async () => expect(await isBlue()).toBe(true), 10_000);
  await page.evaluate('host.SAL_destroyElement(video)');
  await vi.waitFor(async () => expect(await isBlue()).toBe(false), 10_000);
  expect(heard).toEqual(['ready']);
  await page.close();
});

it('films have their sound, however long ago the last tap was', async () => {
  const { page, heard } = await openScene('canvas');
  await page.mouse.click(1, 1);
  // Browsers remember a tap for five seconds, and take our scripts for one.
  await page.evaluate(`
    const play = films => {
      const onPicture = ({ muted }) => console.log(muted ? 'silent' : 'with sound');
      const onEnd = () => {
        film.stop();
        if (films > 1) play(films - 1);
      };
      const film = machine.playVideo({ url: '${FILM}', onPicture, onEnd });
    };
    setTimeout(play, 6000, 3);
  `);
  await vi.waitFor(() => expect(heard.length).toBe(4), 20_000);
  expect(heard).toEqual(['ready', 'with sound', 'with sound', 'with sound']);
  await page.close();
});

it('a film that gets lost on the way is asked for again; one that never comes is over after a while', async () => {
  const { page, heard } = await openScene('webgl');
  await page.clock.install();
  let asked = 0;
  let way: 'lost' | 'silent' | 'open' = 'lost';
  await page.route(`**${FILM}`, async route => {
    asked++;
    if (way === 'lost') await route.abort();
    else if (way === 'open') await route.continue();
  });
  const isFinished = () => page.evaluate('host.SAL_VideoFinish(video)');
  const play = () =>
    page.evaluate(`
    video = host.SALVideo();
    host.SAL_setElementIndex(canvas, video, 1);
    host.SAL_playVideo(video, '${FILM}');
  `);
  await play();
  await vi.waitFor(() => expect(asked).toBeGreaterThan(1), 20_000);
  await page.clock.runFor(5000);
  expect(await isFinished()).toBe(false);
  way = 'open';
  await page.clock.runFor(3000);
  await vi.waitFor(async () => expect(await isFinished()).toBe(true), 20_000);
  expect(heard.filter(line => line.includes("can't be played"))).toEqual([]);

  way = 'silent';
  await play();
  await page.clock.runFor(20_000);
  expect(await isFinished()).toBe(false);
  await page.clock.runFor(5000);
  expect(await isFinished()).toBe(true);
  await page.close();
});
