import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import { lastFerry } from '../../works/lastFerry';
import { snowyNight } from '../../works/snowyNight';
import { placeOn } from './reading';
import { Start } from './Start';

const SNOWY_NIGHT = 'works/snowyNight.ts';
const LAST_FERRY = 'works/lastFerry.ts';
const PORT = 18080;
const SCREEN = { width: 270, height: 480 };
/** Where a tap reads on from any line, as parts of the screen. */
const TEXT = { x: 0.5, y: 0.3 };
/** The app that leads on from the telephone's home screen, with which the second story begins. */
const MESSAGES = { x: 0.2, y: 0.84 };
/** The node with which a story opens, or its first one, which follows by itself. */
const BEGINNING = /first|^0*10*1$/;
/** The reader looks what each tap does, and whether the story goes on by itself; in milliseconds. */
const THOUGHT = 200;
const REST = 2000;
const TIME = { timeout: 180_000 };

let browser: Browser;
let context: BrowserContext;
let folder: string;
let running: Start[];

beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(() => browser?.close());

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'evenings-'));
  running = [];
  context = await browser.newContext({ viewport: SCREEN, hasTouch: true });
});

afterEach(async () => {
  await context.close();
  await stopAll();
  rmSync(folder, { recursive: true });
});

async function start(work: string): Promise<string> {
  const run = await Start.of(work, PORT, folder);
  running.push(run);
  return run.url;
}

async function stopAll(): Promise<void> {
  for (const run of running.splice(0)) await run.stop();
}

async function nodeOn(page: Page): Promise<string> {
  await page.waitForFunction('globalThis.windowInfo?.coreMgr?.core?.currentSid');
  return (await placeOn(page))!.node;
}

/** Opens a story; answers the page and the node at which it begins. */
async function open(url: string): Promise<[page: Page, node: string]> {
  const page = await context.newPage();
  await page.goto(url);
  return [page, await nodeOn(page)];
}

/**
 * Taps until the story has gone on so many times, and lets it come to rest. Answers the last two nodes: a line is kept
 * once it's there.
 */
async function read(page: Page, steps: number, { x, y } = TEXT): Promise<string[]> {
  const nodes = [await nodeOn(page)];
  const hasGoneOn = async (pause: number) => {
    await page.waitForTimeout(pause);
    const node = await nodeOn(page);
    return node !== nodes.at(-1) && nodes.push(node);
  };
  while (nodes.length <= steps) {
    await page.touchscreen.tap(SCREEN.width * x, SCREEN.height * y);
    await hasGoneOn(THOUGHT);
  }
  while (await hasGoneOn(REST));
  return nodes.slice(-2);
}

it(
  'one story after the other at one address: each begins at its start, and goes on where it was left',
  TIME,
  async () => {
    const url = await start(SNOWY_NIGHT);
    const [night] = await open(url);
    const left = await read(night, 5);
    await night.close();
    await stopAll();

    expect(await start(LAST_FERRY)).toBe(url);
    const [ferry, beginning] = await open(url);
    expect([await ferry.title(), beginning]).toEqual([lastFerry.name, expect.stringMatching(BEGINNING)]);
    await read(ferry, 1, MESSAGES);
    await ferry.close();
    await stopAll();

    await start(SNOWY_NIGHT);
    const [again, place] = await open(url);
    expect([await again.title(), left]).toEqual([snowyNight.name, expect.arrayContaining([place])]);
  },
);

it('two stories side by side, which change their ports overnight', TIME, async () => {
  const [night] = await open(await start(SNOWY_NIGHT));
  const [ferry] = await open(await start(LAST_FERRY));
  const inNight = await read(night, 3);
  const onFerry = await read(ferry, 1, MESSAGES);
  for (const page of [night, ferry]) await page.reload();
  expect(inNight).toContain(await nodeOn(night));
  expect(onFerry).toContain(await nodeOn(ferry));
  for (const page of [night, ferry]) await page.close();
  await stopAll();
  expect(readdirSync(folder).filter(name => name.startsWith('story-player'))).toEqual([]);

  const [, ferryNode] = await open(await start(LAST_FERRY));
  const [, nightNode] = await open(await start(SNOWY_NIGHT));
  expect(onFerry).toContain(ferryNode);
  expect(inNight).toContain(nightNode);
});
