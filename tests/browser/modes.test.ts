import { type Browser, type CDPSession, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import type { Mode } from '../../works/writer/Chapter';
import { choice, goTo } from '../../works/writer/flow';
import { background, illustration } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { complaintsOf, placeOn } from './reading';
import { TestPlatform } from './TestPlatform';

/** All that the player shows. */
const MODES: readonly Mode[] = ['scene', 'phone', 'chat', 'bust', 'pictureBook', 'article'];
const FIRST = '1';
const SCREEN = { width: 270, height: 480 };
/** Where the reader taps in turn, as parts of the screen's height: lines, options, and what stands at the foot. */
const HEIGHTS = [0.3, 0.45, 0.52, 0.59, 0.66, 0.73, 0.8, 0.87, 0.94];
/** Every so many taps the reader scrolls. */
const DRAG_EVERY = 4;
/** When so many lead nowhere, he leaves: the arrow above an article is all that leads on from its end. */
const PATIENCE = 20;
const ARROW = { x: 18, y: 16 };

let platform: TestPlatform;
let browser: Browser;

/** A chapter in each mode, one leading into the next. */
function tour(): Work {
  const work = new Work('Tour', { material: new URL('../../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg', 'fox-happy.svg') });
  const mei = work.role('Mei', {
    stands: 'main',
    picture: work.figure('xiaoman.svg', 'xiaoman-smiling.svg'),
  });
  const [hut, sky] = ['hut.svg', 'sky.svg'].map(work.background);
  const letter = work.illustration('letter.svg');
  const look = { roles: [{ role_id: fox.id }] };
  const chapters = MODES.map(mode => work.chapter(mode, { mode, background: hut, look }));
  for (const [at, chapter] of chapters.entries()) {
    const next = chapters[at + 1];
    chapter.tells(
      fox.says('Good evening.'),
      mei.says('A long story begins. '.repeat(12), { mood: 1 }),
      'Snow falls.',
      background(sky),
      illustration(letter, 'A letter.'),
      choice({ Open: [fox.says('It is for you.')], Wait: [mei.says('Not yet.')] }),
      fox.says('Goodbye.'),
      ...(next ? [goTo(next)] : []),
    );
  }
  return work;
}

beforeAll(async () => {
  platform = await TestPlatform.start(tour());
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
});

/** A finger that moves up the screen. */
async function drag(page: Page, finger: CDPSession): Promise<void> {
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', height?: number) => {
    const touchPoints = height === undefined ? [] : [{ x: SCREEN.width / 2, y: SCREEN.height * height }];
    return finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  await touch('touchStart', 0.7);
  for (const height of [0.6, 0.5, 0.4, 0.3]) {
    await touch('touchMove', height);
    await page.waitForTimeout(16);
  }
  await touch('touchEnd');
}

it('a chapter of each mode is read through taps and drags, and nothing complains', {
  timeout: 240_000,
}, async () => {
  const context = await browser.newContext({ viewport: SCREEN, hasTouch: true });
  const page = await context.newPage();
  const finger = await context.newCDPSession(page);
  const complaints = complaintsOf(page);
  await page.goto(platform.url);
  const read = new Set<string>();
  let [node, still] = ['', 0];
  for (let taps = 0; ; taps++) {
    const place = await placeOn(page);
    still = place?.node === node ? still + 1 : 0;
    node = place?.node ?? '';
    if (place) read.add(place.chapter);
    // The page of the end leads back to the beginning.
    if (read.size === MODES.length && (place?.hasEnded || place?.chapter === FIRST)) break;
    if (taps % DRAG_EVERY === 0) await drag(page, finger);
    if (still > PATIENCE) await page.touchscreen.tap(ARROW.x, ARROW.y);
    else await page.touchscreen.tap(SCREEN.width / 2, SCREEN.height * HEIGHTS[taps % HEIGHTS.length]);
  }
  expect(complaints).toEqual([]);
  await context.close();
});

it('a phone that lay when the page opened has no bands beside the next chapter', async () => {
  const { width, height } = SCREEN;
  // The browser's own bars take more of the upright screen.
  const lying = { width: height, height: width - 30 };
  const upright = { width, height: height - 90 };
  const context = await browser.newContext({ viewport: lying, screen: SCREEN, hasTouch: true });
  const page = await context.newPage();
  const complaints = complaintsOf(page);
  const bandOf = async () => (await page.locator('canvas').boundingBox())!.x;
  await page.goto(platform.url);
  await vi.waitFor(async () => expect((await placeOn(page))?.chapter).toBe(FIRST), 20_000);
  await page.setViewportSize(upright);
  expect(await bandOf()).toBeGreaterThan(10);
  for (let taps = 0; (await placeOn(page))?.chapter === FIRST; taps++) {
    await page.touchscreen.tap(width / 2, upright.height * HEIGHTS[taps % HEIGHTS.length]);
  }
  await vi.waitFor(async () => expect(await bandOf()).toBe(0), 10_000);
  await vi.waitFor(async () => expect((await placeOn(page))?.chapter).toBe('2'), 10_000);
  expect(complaints).toEqual([]);
  await context.close();
});
