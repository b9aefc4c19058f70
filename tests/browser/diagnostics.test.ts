import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import { TestPlatform } from './TestPlatform';

let platform: TestPlatform;
let browser: Browser;
let page: Page;
let failures: string[];
let alerts: string[];

beforeAll(async () => {
  platform = await TestPlatform.start();
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
});

beforeEach(async () => {
  failures = [];
  alerts = [];
  page = await browser.newPage();
  page.on('pageerror', error => failures.push(error.message));
  page.on('response', reply => {
    if (reply.status() >= 400) failures.push(`${reply.status()} ${reply.url()}`);
  });
  page.on('dialog', dialog => {
    alerts.push(dialog.message());
    dialog.accept();
  });
});

afterEach(async () => {
  await page.close();
  expect(failures).toEqual([]);
});

const open = (name: string) => page.goto(`${platform.url}/js/${name}.html`);
const press = (title: string) => page.getByRole('button', { name: title, exact: true }).click();
const text = () => page.locator('#text').inputValue();
/** Waits for words on the page. */
const shows = (words: string) => page.getByText(words).first().waitFor({ timeout: 10_000 });
/** Waits until an expression of the page is true. */
const holds = (expression: string) => page.waitForFunction(expression, null, { timeout: 10_000 });

it('reads and writes the files of the app', async () => {
  await open('test');
  await press('png测试');
  await press('jpg测试');
  await press('加载音频');
  await holds('img_png.naturalWidth > 0 && img_png.src.startsWith("data:image/png")');
  await holds('img_jpg.naturalWidth > 0 && img_jpg.src.startsWith("data:image/jpeg")');
  await holds('ve.duration > 0');
  expect(alerts).toEqual([expect.stringMatching(/^\d+ ms$/)]);

  await press('file_write');
  await press('file_read');
  expect(JSON.parse(await text())).toMatchObject({ data: { id: 40, ver_code: 21 }, isOk: true });
  await press('获取AndroidID 测试');
  expect(await text()).toMatch(/^[\da-f-]{36}$/);
});

it('asks the object of the app where there is one', async () => {
  await page.addInitScript('window.pel_box = { getDeviceId: () => "a1b2" }');
  await open('test');
  await press('获取AndroidID 测试');
  expect(await text()).toBe('a1b2');
});

it('counts, stores and reports', async () => {
  await open('test_back');
  await press('add');
  await press('add');
  expect(await text()).toBe('2');

  await open('test_lcoalStorage');
  await press('写入');
  await shows('key_1 = 11111111111111111');
  expect(await page.evaluate('localStorage.key_1')).toBe('1'.repeat(17));

  await page.addInitScript('window.pel_box = { reportData: record => { window.reported = record; } }');
  await open('test_report_um_data');
  await press('时长上报测试');
  const reported = await page.evaluate<string>('reported');
  expect(JSON.parse(reported)).toMatchObject({ event_name: 'option', hesitate_time: 12, is_free: '0' });
  expect(JSON.parse(await text())).toEqual(JSON.parse(reported));
});

it('probes WebGL and loads files that the app keeps', async () => {
  await open('test_webgl');
  expect(await page.evaluate('isWebGl() === Boolean(isWebGl2())')).toBe(true);
  expect(await page.locator('#canvas').count()).toBe(1);

  await open('test_down');
  await holds('picture.naturalWidth > 0');
  await vi.waitFor(
    async () => expect(await page.getByText(/已加载 .*\?loc=2&f_n=aa/).count()).toBe(2),
    10_000,
  );
});

it('runs the host through masks, timers, a request and messages', async () => {
  await page.goto(`${platform.url}/?demo`);
  await page.getByRole('link', { name: 'host' }).click();
  await press('testMX');
  await shows('!!!!!');
  await shows('请求回调200');
  expect((await page.locator('#log').innerText()).match(/~~~~~\d+/g)).toHaveLength(21);
  await press('testLocal');
  await page.waitForLoadState('networkidle');
  await press('startRun');
  await shows('nqum {"event_name":"run_time_event"');
  expect((await page.locator('#log').innerText()).match(/^nqum/gm)).toHaveLength(3);
});
