import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import { snowyNight } from '../../works/snowyNight';
import { complaintsOf, type Place, placeOn } from './reading';
import { TestPlatform } from './TestPlatform';

const [door, stove] = snowyNight.chapters;
const SCREEN = { width: 270, height: 480 };
/** Where a tap goes on from a line, as a part of the screen's height; options and buttons lie further down. */
const LINE = 0.3;
/** He taps a little left of the middle, where questions have the button that leads on. */
const COLUMN = 0.4;
const BUTTONS = { from: 0.42, to: 0.92, step: 0.03 };
/** Where he taps in turn while a scene is open, as parts of the screen: on every pigeonhole, and on every pane. */
const TOYS = [0.25, 0.5, 0.75].flatMap(y => [0.2, 0.5, 0.8].map(x => [x, y]));
/** He looks what each tap does, in milliseconds. */
const THOUGHT = 200;
/** Nodes after which the reader closes the page. */
const HALF = 40;

let platform: TestPlatform;
let browser: Browser;
let context: BrowserContext;
let page: Page;
let failures: string[];

beforeAll(async () => {
  // Of the second chapter only the first moments are told: its end is the end of the reading.
  const { script } = stove;
  const cmd_sequence_list = script.cmd_sequence_list.slice(0, 2);
  vi.spyOn(stove, 'script', 'get').mockReturnValue({ ...script, cmd_sequence_list });
  platform = await TestPlatform.start(snowyNight);
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
});

beforeEach(async () => {
  context = await browser.newContext({ viewport: SCREEN, hasTouch: true });
  page = await context.newPage();
  failures = complaintsOf(page);
});

afterEach(() => context.close());

const place = () => placeOn(page);

/** Taps until the reader has come to such a place. Answers the nodes on the way. */
async function tapUntil(isThere: (place: Place, nodes: Set<string>) => boolean): Promise<Set<string>> {
  const nodes = new Set<string>();
  let height = LINE;
  for (let taps = 0; ; taps++) {
    const now = await place();
    if (now) nodes.add(now.node);
    if (now && isThere(now, nodes)) return nodes;
    if (now?.isPlaying) {
      const [x, y] = TOYS[taps % TOYS.length];
      await page.touchscreen.tap(SCREEN.width * x, SCREEN.height * y);
      await page.waitForTimeout(THOUGHT);
      continue;
    }
    // Down from above: the first option is the first that's hit.
    const isButton = now?.isChoosing || now?.hasEnded;
    if (!isButton) height = LINE;
    else height = height < BUTTONS.from || height > BUTTONS.to ? BUTTONS.from : height + BUTTONS.step;
    await page.touchscreen.tap(SCREEN.width * COLUMN, SCREEN.height * height);
  }
}

it('the first chapter is read through taps alone, with a break in its middle', {
  timeout: 240_000,
}, async () => {
  await page.goto(platform.url);
  const before = await tapUntil((_place, nodes) => nodes.size === HALF);
  await page.reload();
  await vi.waitFor(async () => expect(await place()).not.toBeNull(), 10_000);
  // The line that was being read, or the one before it.
  expect([...before].slice(-2)).toContain((await place())!.node);

  const after = await tapUntil(({ chapter }) => chapter !== door.id);
  expect(after.size).toBeGreaterThan(HALF / 2);
  await tapUntil(({ hasEnded }) => hasEnded);
  // The page of the end leads back to the beginning.
  await tapUntil(({ chapter }) => chapter === door.id);
  expect(failures).toEqual([]);
});
