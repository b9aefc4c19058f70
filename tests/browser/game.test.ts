import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import { lateBowl as work } from '../../works/lateBowl';
import { digestOf } from '../../works/writer/game/digest';
import { complaintsOf } from './reading';
import { TestPlatform } from './TestPlatform';

const SCREEN = { width: 640, height: 360 };
/** Nothing that a work shows stands there but its text. */
const FOOT = { x: SCREEN.width / 2, y: SCREEN.height - 8 };
const TAPS = 3;
const PATIENCE = { timeout: 20_000, interval: 200 };

/** Something on the player's canvas, in pixels of the page. */
interface Seen {
  /** A text, or the address of a picture. */
  what: string;
  x: number;
  y: number;
}

/** Runs in the page before the player: keeps the canvas that the player asks for, so that a test can look at it. */
const LOOK_AT_CANVAS = `
  let getCanvas;
  Object.defineProperty(globalThis, 'SAL_getCanvas', {
    get: () => getCanvas,
    set: original => {
      getCanvas = (...size) => (globalThis.seenCanvas = original(...size));
    },
  });
  globalThis.lookAtCanvas = () => {
    const seen = [];
    const look = (element, opacity) => {
      if (!element.visible || opacity * element.opacity < 0.9) return;
      const { x, y, width, height } = element.view.getBounds();
      const zoom = innerWidth / seenCanvas.width;
      const what = element.text || element.url;
      if (what) seen.push({ what, x: (x + width / 2) * zoom, y: (y + height / 2) * zoom });
      for (const child of element.children ?? []) look(child, opacity * element.opacity);
    };
    if (globalThis.seenCanvas) look(seenCanvas, 1);
    return seen;
  };`;

let platform: TestPlatform;
let browser: Browser;

beforeAll(async () => {
  platform = await TestPlatform.start(work);
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
});

const seenOn = (page: Page) => page.evaluate<Seen[]>('lookAtCanvas()');

/** Taps a text or a picture as soon as it's there. */
async function tap(page: Page, what: string): Promise<void> {
  const { x, y } = await vi.waitFor(async () => {
    const found = (await seenOn(page)).findLast(each => each.what.endsWith(what));
    if (!found) throw new Error(`"${what}" isn't on show`);
    return found;
  }, PATIENCE);
  await page.mouse.click(x, y, { delay: 50 });
}

/** Whatever the story says at the moment, once nothing more is written. */
function textOn(page: Page): Promise<string> {
  let last = '';
  return vi.waitFor(async () => {
    const text = (await seenOn(page)).map(({ what }) => (what.startsWith('http') ? '' : what)).join('');
    const isWritten = text !== '' && text === last;
    last = text;
    if (!isWritten) throw new Error('the story says nothing');
    return text;
  }, PATIENCE);
}

it('a work is read, left by a reload and gone on with, and nothing complains', async () => {
  const page = await browser.newPage({ viewport: SCREEN });
  const complaints = complaintsOf(page);
  await page.addInitScript(LOOK_AT_CANVAS);
  await page.goto(`${platform.url}/game/`);
  const [begin] = work.look.title.buttons;
  await tap(page, digestOf(work.fileAt(`Graphics/Button/${begin.style.normal}`)));
  const opening = await textOn(page);
  for (let taps = 0; taps < TAPS; taps++) {
    await page.mouse.click(FOOT.x, FOOT.y, { delay: 50 });
    await textOn(page);
  }
  const left = await textOn(page);
  expect(left).not.toBe(opening);
  await page.reload();
  await tap(page, '继续观看');
  await vi.waitFor(async () => expect(await textOn(page)).toBe(left), PATIENCE);
  expect(complaints).toEqual([]);
  await page.close();
});
