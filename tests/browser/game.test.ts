import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { settings } from '../../platform/settings';
import { findBrowser } from '../../scripts/findBrowser';
import { lateBowl as work } from '../../works/lateBowl';
import { digestOf } from '../../works/writer/game/digest';
import { complaintsOf } from './reading';
import { TestPlatform } from './TestPlatform';

const SCREEN = { width: 640, height: 360 };
/** Nothing that a work shows stands there but its text. */
const FOOT = { x: SCREEN.width / 2, y: SCREEN.height - 8 };
/** How its story begins. */
const [FIRST, SECOND, THIRD] = ['阿婆摔了一跤。', '她说不严重。', '严重的是，今晚我看摊。'];
/** Milliseconds in which a reader sees what he taps. */
const LOOK = 400;
/** Milliseconds in which a line is written out, also on a busy machine: only then a tap reads on. */
const LINE = 3000;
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
    const found = (await seenOn(page)).filter(each => each.what.endsWith(what)).at(-1);
    if (!found) throw new Error(`"${what}" isn't on show`);
    return found;
  }, PATIENCE);
  await page.waitForTimeout(LOOK);
  await page.mouse.click(x, y, { delay: 50 });
}

/** Whether a line is on show, in one text or in several. */
const isTold = async (page: Page, line: string) =>
  (await seenOn(page))
    .map(({ what }) => what)
    .join('')
    .includes(line);

/** Reads on until a line is there. */
const readTo = (page: Page, line: string) =>
  vi.waitFor(
    async () => {
      if (await isTold(page, line)) return;
      await page.mouse.click(FOOT.x, FOOT.y, { delay: 50 });
      throw new Error(`"${line}" doesn't come`);
    },
    { timeout: 10 * LINE, interval: LINE },
  );

/** Opens the work and begins it. */
async function begin(page: Page): Promise<void> {
  await page.addInitScript(LOOK_AT_CANVAS);
  await page.goto(`${platform.url}/game/`);
  const [button] = work.look.title.buttons;
  await tap(page, digestOf(work.fileAt(`Graphics/Button/${button.style.normal}`)));
}

/** Whether the work goes on at this line. */
async function goesOn(page: Page, line: string): Promise<void> {
  await tap(page, '继续观看');
  await vi.waitFor(async () => expect(await isTold(page, line)).toBe(true), PATIENCE);
}

it('a work is read, left by a reload, gone on with here and at another port, and nothing complains', async () => {
  const page = await browser.newPage({ viewport: SCREEN });
  const complaints = complaintsOf(page);
  await begin(page);
  for (const line of [FIRST, SECOND]) await readTo(page, line);
  await page.reload();
  await goesOn(page, SECOND);
  await readTo(page, THIRD);
  const { url, close } = await platform.atAnotherPort();
  await page.goto(`${url}/game/`);
  await goesOn(page, THIRD);
  expect(complaints).toEqual([]);
  await page.close();
  close();
});

it('a phone’s way back closes the settings; taken twice in a second it leads out of the page', async () => {
  const SPEED = '文字速度';
  const page = await browser.newPage({ viewport: SCREEN });
  // Browsers soon forget the page before: it's asked for again, and takes longer than the second.
  const before = `${platform.url}/before`;
  await page.route(before, async route => {
    await page.waitForTimeout(1500);
    await route.fulfill({ contentType: 'text/html', body: 'Before' });
  });
  await page.goto(before);
  await page.addInitScript(LOOK_AT_CANVAS);
  await page.goto(`${platform.url}/game/`);
  const settings = digestOf(work.fileAt(`Graphics/Button/${work.look.title.buttons[4].style.normal}`));
  await vi.waitFor(async () => expect(await isTold(page, settings)).toBe(true), PATIENCE);
  // Safari passes by whatever is added to the history before the first tap.
  await page.goBack();
  expect(page.url()).toBe(before);
  await page.goForward();
  for (let time = 0; time < 2; time++) {
    await tap(page, settings);
    await vi.waitFor(async () => expect(await isTold(page, SPEED)).toBe(true), PATIENCE);
    await page.goBack();
    await vi.waitFor(async () => expect(await isTold(page, SPEED)).toBe(false), PATIENCE);
    await page.waitForTimeout(1500);
  }
  await page.goBack();
  // Whoever goes back by keys presses them in the page.
  await page.keyboard.press('Alt');
  await page.goBack();
  expect(page.url()).toBe(before);
  await page.close();
});

it('a browser that keeps nothing for its pages shows the work all the same, and knows its reader as long', async () => {
  const page = await browser.newPage({ viewport: SCREEN });
  await page.addInitScript(`Object.defineProperty(globalThis, 'localStorage', {
    get() { throw new DOMException('Access is denied.', 'SecurityError'); },
  })`);
  await begin(page);
  for (const line of [FIRST, SECOND]) await readTo(page, line);
  const name = page.getByRole('textbox');
  await tap(page, 'game_menu3_web.png');
  await name.fill('Ada');
  await page.keyboard.press('Enter');
  await name.waitFor({ state: 'detached' });
  await tap(page, 'game_menu3_web.png');
  expect(await name.inputValue()).toBe('Ada');
  await page.close();
});

it('asks for a name in a box of its own, and no key that is pressed there reaches the story', async () => {
  const page = await browser.newPage({ viewport: SCREEN });
  const complaints = complaintsOf(page);
  await begin(page);
  await readTo(page, FIRST);
  const name = page.getByRole('textbox');
  await tap(page, 'game_menu3_web.png');
  await name.waitFor();
  // C opens the menu elsewhere.
  await page.keyboard.type('cz');
  await page.keyboard.press('Enter');
  await name.waitFor({ state: 'detached' });
  await tap(page, 'game_menu3_web.png');
  expect(await name.inputValue()).toBe('cz');
  await page.keyboard.press('Escape');
  await name.waitFor({ state: 'detached' });
  expect(await isTold(page, FIRST)).toBe(true);
  expect(complaints).toEqual([]);
  await page.close();
});

it('a file that gets lost comes later, and the page tells of it in a note that nobody has to close', async () => {
  const page = await browser.newPage({ viewport: SCREEN });
  const dialogs: string[] = [];
  page.on('dialog', dialog => {
    dialogs.push(dialog.message());
    void dialog.dismiss();
  });
  const story = `**/${digestOf(work.files['data/game.bin'])}`;
  await page.route(story, route => route.abort());
  const note = page.locator('.seen', { hasText: '资源载入失败' });
  const opening = begin(page);
  await note.waitFor({ timeout: PATIENCE.timeout });
  await page.unroute(story);
  await opening;
  await readTo(page, FIRST);
  await note.waitFor({ state: 'detached', timeout: PATIENCE.timeout });
  expect(dialogs).toEqual([]);
  await page.close();
});

it('whoever has played enough for today can leave for the title', async () => {
  const page = await browser.newPage({ viewport: SCREEN });
  await begin(page);
  settings.playTime = 0;
  try {
    await page.evaluate(`localStorage.setItem('reader', 'Ada')`);
    await page.reload();
    await vi.waitFor(async () => expect(await isTold(page, '防沉迷提醒')).toBe(true), PATIENCE);
    settings.playTime = undefined;
    await tap(page, '退出');
    const [button] = work.look.title.buttons;
    const picture = digestOf(work.fileAt(`Graphics/Button/${button.style.normal}`));
    await vi.waitFor(async () => expect(await isTold(page, picture)).toBe(true), PATIENCE);
  } finally {
    settings.playTime = undefined;
  }
  await page.close();
});

it('a phone is asked to turn as long as it is held otherwise than the work lies', async () => {
  const [width, height] = [375, 667];
  const context = await browser.newContext({ viewport: { width, height }, isMobile: true, hasTouch: true });
  const page = await context.newPage();
  await page.goto(`${platform.url}/game/`);
  const hint = page.getByText('把手机横过来');
  await hint.waitFor();
  await page.setViewportSize({ width: height, height: width });
  await hint.waitFor({ state: 'hidden' });
  await context.close();
});
