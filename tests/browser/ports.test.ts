import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { RunningPlatform } from '../../platform/serve';
import { findBrowser } from '../../scripts/findBrowser';
import { TestPlatform } from './TestPlatform';

let platform: TestPlatform;
let other: RunningPlatform;
let browser: Browser;
let context: BrowserContext;

beforeAll(async () => {
  platform = await TestPlatform.start();
  other = await platform.atAnotherPort();
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  other?.close();
  platform?.close();
});

beforeEach(async () => {
  context = await browser.newContext();
});

afterEach(() => context.close());

/** A page that has a host and no work. */
async function open({ url }: { url: string }): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`${url}/?demo`);
  await page.waitForFunction('globalThis.SAL_getStorage');
  return page;
}

const keep = (page: Page, key: string, text: string) =>
  page.evaluate(`SAL_setStorage(${JSON.stringify(key)}, ${JSON.stringify(text)})`);
const forget = (page: Page, key: string) => page.evaluate(`SAL_removeStorage(${JSON.stringify(key)})`);
const kept = (page: Page, key: string) =>
  page.evaluate<string>(`new Promise(found => SAL_getStorage(${JSON.stringify(key)}, found))`);

/** Closes the page as soon as what it has said is on the platform. */
async function leave(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle');
  await page.close();
}

it('what is kept at one port is there at another, and so is what was removed', async () => {
  const large = '雪'.repeat(1_000_000);
  const first = await open(platform);
  await keep(first, 'place', 'the hut');
  await keep(first, 'place', 'the door');
  await keep(first, 'bookmarks', large);
  await keep(first, '__proto__', 'a key like any other');
  await leave(first);

  const second = await open(other);
  expect(await kept(second, 'place')).toBe('the door');
  expect((await kept(second, 'bookmarks')) === large).toBe(true);
  expect(await kept(second, '__proto__')).toBe('a key like any other');
  await forget(second, 'bookmarks');
  await keep(second, 'place', 'the stove');
  await expect(keep(second, 'place', 'x'.repeat(2e7))).rejects.toThrow('quota');
  await leave(second);

  const third = await open(platform);
  expect([await kept(third, 'place'), await kept(third, 'bookmarks')]).toEqual(['the stove', '']);
});

it('what earlier players have kept comes along, and what other pages keep stays theirs', async () => {
  const earlier = await context.newPage();
  await earlier.goto(`${platform.url}/js/test_back.html`);
  await earlier.evaluate(
    "localStorage.setItem('auto_save_1', 'the hut'); localStorage.setItem('token', 'secret')",
  );
  await leave(earlier);
  await leave(await open(platform));
  const page = await open(other);
  expect([await kept(page, 'auto_save_1'), await kept(page, 'token')]).toEqual(['the hut', '']);
});

it('what could not be sent is sent at the next start, and a page that is shown again takes it over', async () => {
  const page = await open(other);
  const lost = await open(platform);
  await lost.route('**/kept/*', route => route.abort());
  await keep(lost, 'place', 'the hut');
  await leave(lost);
  await leave(await open(platform));
  expect(await kept(page, 'place')).toBe('');
  await page.evaluate("document.dispatchEvent(new Event('visibilitychange'))");
  await vi.waitFor(async () => expect(await kept(page, 'place')).toBe('the hut'));
});

it('a platform that is late holds nobody up', async () => {
  const first = await open(platform);
  await keep(first, 'place', 'the hut');
  await leave(first);
  let letGo = () => {};
  const answer = new Promise<void>(resolve => {
    letGo = resolve;
  });
  await context.route('**/kept/compare', async route => {
    await answer;
    await route.continue();
  });
  const page = await open(other);
  expect(await kept(page, 'place')).toBe('');
  letGo();
  await vi.waitFor(async () => expect(await kept(page, 'place')).toBe('the hut'));
});

it('without such a platform the page keeps all by itself, and asks only once', async () => {
  let requests = 0;
  await context.route('**/kept/*', route => {
    requests++;
    return route.fulfill({ status: 405 });
  });
  const page = await open(platform);
  await keep(page, 'place', 'the hut');
  await page.reload();
  await page.waitForFunction('globalThis.SAL_getStorage');
  expect([await kept(page, 'place'), requests]).toEqual(['the hut', 2]);
});
