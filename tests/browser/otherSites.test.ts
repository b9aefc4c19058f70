import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type Browser, chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { TestPlatform } from './TestPlatform';

let platform: TestPlatform;
let browser: Browser;
let site: Server;
let complaints: string[];

const at = (address: string) => platform.url + new URL(address).pathname;

/** What a page of another site can send without asking: a form, a picture, a script and a bare request. */
const page = () => `<!doctype html>
  <img src="${at(`${HTTPURL.PEL_HOME_URL}pay`)}"><script src="${at(HTTPURL.BUY_GOODS)}"></script>
  <script>fetch('${at(`${HTTPURL.PEL_HOME_URL}pay`)}', { mode: 'no-cors' })</script>
  <iframe name="answer"></iframe>
  <form method="post" target="answer" action="${at(HTTPURL.ADD_INFO)}">
    <input name="uid" value="x"><input name="projectId" value="a.html"><input name="fileStr" value="<script>">
  </form>
  <script>document.forms[0].submit()</script>
  <iframe src="${platform.url}/?demo"></iframe>`;

beforeAll(async () => {
  vi.spyOn(console, 'error').mockImplementation(line => complaints.push(line));
  complaints = [];
  platform = await TestPlatform.start();
  browser = await chromium.launch({ executablePath: findBrowser() });
  site = createServer((_request, response) => {
    response.setHeader('Content-Type', 'text/html');
    response.end(page());
  });
  await new Promise<void>(resolve => site.listen(0, resolve));
});

afterAll(async () => {
  await browser?.close();
  site?.close();
  platform?.close();
  vi.restoreAllMocks();
});

it.each(['localhost', '127.0.0.1'])(
  'a page of %s at another port shows the player, and gets nothing else',
  async name => {
    complaints.length = 0;
    const tab = await browser.newPage();
    await tab.goto(`http://${name}:${(site.address() as AddressInfo).port}`);
    await vi.waitFor(() => expect(complaints).toHaveLength(4), 10_000);
    await tab.frameLocator('iframe >> nth=1').locator('canvas').waitFor();
    expect((await fetch(`${platform.url}/saves/x/a.html`)).status).toBe(404);
    const flowers = await (await fetch(at(HTTPURL.GET_MY_TOTAL_CONSUME_MONEY))).json();
    expect(flowers.data.coin2.coin_count).toBe(1000);
    await tab.close();
  },
);
