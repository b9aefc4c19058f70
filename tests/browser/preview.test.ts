import { fileURLToPath } from 'node:url';
import { type Browser, chromium, type Page } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, beforeEach, expect, inject, it, vi } from 'vitest';
import { findBrowser } from '../../scripts/findBrowser';
import type { RoleListFile } from '../../src/engine/corePack/file/RoleList';
import type { Mode } from '../../works/writer/Chapter';
import { choice, goTo } from '../../works/writer/flow';
import { publish } from '../../works/writer/publish';
import { background, illustration } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { TestPlatform } from './TestPlatform';

const MODES: readonly Mode[] = ['scene', 'phone', 'chat', 'bust', 'pictureBook', 'article'];
/** The files by the names under which the player asks the editor for them. */
const FILES: Record<string, string> = {
  workInfo: 'workinfo.bin',
  fileMap: 'filemap.bin',
  chaptersInfo: 'chapterinfo.bin',
  roleList: 'rolelist.bin',
  values: 'values.bin',
};
/** The page of the editor: it hands out what the author is writing, and says where he is. */
const EDITOR = `<!doctype html><iframe src="/livePage.html" width="270" height="480"></iframe><script>
  const send = message => frames[0].postMessage(JSON.stringify(message), location.origin);
  const show = data => send({ target: { key: 'realPreview', data: { name: 'realData' } }, data });
  addEventListener('message', async ({ data }) => {
    const request = typeof data === 'string' ? JSON.parse(data) : {};
    if (request.key === 'getFile') send({ target: request, data: await fileOf(request.data) });
  });
</script>`;

let platform: TestPlatform;
let browser: Browser;
let page: Page;
let files: Record<string, unknown>;
/** Chapters that the editor hands over late, in milliseconds. */
let delays: Record<string, number>;

/** The same chapter in each mode. */
function tour(): Work {
  const work = new Work('Tour', { material: new URL('../../works/snowyNight/', import.meta.url) });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg', 'fox-happy.svg') });
  const [hut, sky] = ['hut.svg', 'sky.svg'].map(work.background);
  const letter = work.illustration('letter.svg');
  for (const mode of MODES) {
    work
      .chapter(mode, { mode, background: hut, look: { roles: [{ role_id: fox.id }] } })
      .tells(
        fox.says('Good evening.'),
        background(sky),
        'Snow falls.',
        illustration(letter, 'A letter.'),
        choice({ Open: [fox.says('For you.')], Wait: [] }),
        fox.says('Goodbye.'),
      );
  }
  for (const [at, next] of work.chapters.slice(1).entries()) work.chapters[at].tells(goTo(next));
  return work;
}

beforeAll(async () => {
  const root = fileURLToPath(new URL('.', import.meta.url));
  await build({
    configFile: fileURLToPath(new URL('../../vite.config.ts', import.meta.url)),
    root,
    logLevel: 'warn',
    publicDir: false,
    build: {
      outDir: inject('pages'),
      emptyOutDir: false,
      rolldownOptions: { input: `${root}livePage.html` },
    },
  });
  platform = await TestPlatform.start(tour());
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  platform?.close();
});

beforeEach(async () => {
  files = Object.fromEntries(
    Object.entries(written)
      .filter(([name]) => /^[a-z]+(_\d+)?\.bin$/.test(name))
      .map(([name, text]) => [name, JSON.parse(String(text))]),
  );
  delays = {};
  page = await browser.newPage({ viewport: { width: 300, height: 500 } });
  await page.exposeFunction('fileOf', async ({ name, id }: { name: string; id?: string }) => {
    const file = FILES[name] ?? `chapter_${id}.bin`;
    const content = structuredClone(files[file]);
    await new Promise(resolve => setTimeout(resolve, delays[file] ?? 0));
    return content;
  });
  await page.route('**/editor', route => route.fulfill({ contentType: 'text/html', body: EDITOR }));
  await page.goto(`${platform.url}/editor`);
  await vi.waitFor(async () => expect(await texts()).toEqual([]), 20_000);
  return () => page.close();
});

const texts = () => page.frames()[1].evaluate<string[]>('texts()');

/** Waits until the author sees these texts, and none of the others. */
const sees = (shown: string[], hidden: string[] = []) =>
  vi.waitFor(async () => {
    const all = await texts();
    expect(all).toEqual(expect.arrayContaining(shown));
    expect(all.filter(text => hidden.includes(text))).toEqual([]);
  }, 10_000);

const tell = (...messages: object[]) =>
  page.evaluate(`for (const message of ${JSON.stringify(messages)}) show(message)`);

const written = publish(tour());
const chapter = (chapterId: string) => ({ name: 'realInit', chapterId });
const node = (chapterId: string, at: number) => {
  const { cmd_sequence_list } = JSON.parse(String(written[`chapter_${chapterId}.bin`]));
  const { s_id, i_id } = cmd_sequence_list[at];
  return { name: 'changePreviewData', chapterId, data: { sid: s_id, iid: i_id, isOtherView: 1 } };
};

it('every mode shows the end of the chapter that the author opens, and each node at which he points', async () => {
  for (const [at, mode] of MODES.entries()) {
    const id = String(at + 1);
    await tell(chapter(id));
    await sees(['Goodbye.']);
    for (const [place, text] of ['Good evening.', 'Snow falls.', 'A letter.', 'Wait'].entries()) {
      await tell(node(id, place));
      // An article stands around its node, the others end with it.
      await sees([text], mode === 'article' ? [] : ['Goodbye.']);
    }
  }
});

it('what is broken is named until the next message, which mends it', async () => {
  await tell(chapter('1'));
  await sees(['Goodbye.']);
  const fault = 'chapter_2.bin 无法读取';
  const { 'chapter_2.bin': sound } = files;
  files['chapter_2.bin'] = undefined;
  await tell(chapter('2'));
  await sees([fault]);
  files['chapter_2.bin'] = sound;
  await tell(node('2', 1));
  await sees(['Snow falls.'], [fault]);

  // The chapter on the stage breaks, and the author's button asks for it again.
  files['chapter_2.bin'] = { chapter_id: '2' };
  await tell(node('2', 0));
  await sees(['Snow falls.', fault]);
  files['chapter_2.bin'] = sound;
  const button = await page.frames()[1].evaluate<{ x: number; y: number }>('find("重试")');
  const frame = (await page.locator('iframe').boundingBox())!;
  await page.mouse.click(frame.x + button.x, frame.y + button.y);
  await sees(['Good evening.'], ['Snow falls.', fault]);
});

it('a quick succession ends at the newest message, whatever comes late', async () => {
  await tell(chapter('1'), node('1', 0), chapter('2'), node('2', 0), chapter('4'), node('4', 1));
  await sees(['Snow falls.']);
  delays['chapter_4.bin'] = 700;
  await tell(node('4', 0));
  await page.waitForTimeout(100);
  delays = {};
  await tell(node('4', 2));
  await sees(['A letter.'], ['Snow falls.']);
  await page.waitForTimeout(1000);
  await sees(['A letter.'], ['Good evening.']);
});

it('what the author changes elsewhere is read with each node, and a lost file takes nothing away', async () => {
  await tell(chapter('1'));
  await sees(['Fox', 'Goodbye.']);
  (files['rolelist.bin'] as RoleListFile).roles![0].role_name = 'Wolf';
  files['filemap.bin'] = undefined;
  files['values.bin'] = {};
  await tell(node('1', 0));
  await sees(['Wolf', 'Good evening.']);
});
