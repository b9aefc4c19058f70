/*
 * Drives the one shared ResMgr against a faked host and checks what it fetches, how its use counts
 * move and when a picture is released. The spies set up before each test read `uses` and `listed`
 * and fill `freed` and `preloaded`, so a test plays the host by changing the first two and
 * inspects the other two. Resources are emptied after each test, but the protected addresses and
 * the system scene live on in the singleton, so tests that touch them affect later ones.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { CultivateData } from '../corePack/file/CultivateData';
import { FileMap } from '../corePack/file/FileMap';
import { LAudioSource } from '../root/LAudioSource';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { ResMgr } from './ResMgr';
import { sceneKey } from './Resource';

const { instance } = ResMgr;
/**
 * Missing addresses count as 0 uses, which means the host shows the picture nowhere.
 */
let uses: Record<string, number>;
let freed: string[];
let listed: string[];
let preloaded: string[][];

/** A host that counts the uses of its pictures, which the facade's own answers leave out. */
beforeEach(() => {
  // The spies look these variables up when they are called, so assigning new objects here, or in
  // the middle of a test, takes effect at once.
  [uses, freed, listed, preloaded] = [{}, [], [], []];
  const facade = SALInterface as unknown as Record<string, (...args: never[]) => unknown>;
  const override = (name: string, run: (...args: never[]) => unknown) =>
    vi.spyOn(facade, name).mockImplementation(run);
  override('SAL_getTextureUseage', (_canvas: unknown, url: string) => uses[url] ?? 0);
  override('SAL_releaseTexture', (_canvas: unknown, url: string) => freed.push(url));
  override('SAL_getTextureList', () => listed);
  // Reports full progress before the call returns, so `done` has already run when `loadResArr`
  // comes back and picture tests need no waiting.
  fakeHost({
    SAL_preload: (_canvas, urls, report) => {
      preloaded.push([...urls]);
      report?.(1);
    },
  });
});

afterEach(() => {
  // Has to come before the mocks are restored: it asks the facade for its texture list and
  // releases textures through it.
  instance.clearAllRes();
  CultivateData.instance.dispose();
  fakeUpper({ audioMgr: undefined, loadWorkFile: undefined, resMgr: undefined });
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const hold = (...urls: string[]) => {
  for (const url of urls) instance.setRes(url, 'texture');
};
/**
 * Makes texts of the counts at that moment, so later changes to the resources can't alter a result
 * already taken.
 */
const counts = () => instance.resources.values.map(({ path, useCount }) => `${path} ${useCount}`);

it("fetches pictures and sounds for the stage's canvas", () => {
  const host = fakeHost({ SAL_preload: () => {}, SALAudio: () => ({ isActive: false }) });
  fakeUpper({ resMgr: instance });
  instance.canvas = { kind: 'canvas' };
  instance.loadResArr(['a.png'], 'texture');
  new LAudioSource().load('a.mp3', () => {});
  expect(host.of('SAL_preload').map(([canvas, urls]) => [canvas, urls])).toEqual([
    [instance.canvas, ['a.png']],
    [instance.canvas, ['a.mp3']],
  ]);
  // `clearAllRes` leaves the canvas alone, so the test resets it for those that follow.
  instance.canvas = null;
});

it('gives a picture back when nobody needs it, and only once the host shows it nowhere', () => {
  hold('a', 'a', 'b');
  uses.b = 2;
  // Array entries are evaluated from left to right, so the counts are taken after the release: a
  // falls from 2 to 1 and is kept.
  expect([instance.clearRes('a'), counts(), freed]).toEqual([false, ['a 1', 'b 1'], []]);
  expect([instance.clearRes('a'), instance.clearRes('b')]).toEqual([true, false]);
  expect([counts(), freed]).toEqual([['b 0'], ['a']]);
  uses.b = 0;
  // An unknown key changes no count, but the sweep that follows still finds b at 0 and releases it
  // now that its uses are 0.
  expect([instance.clearRes('unknown'), counts(), freed]).toEqual([true, [], ['a', 'b']]);
});

it('a protected address covers the pictures that it contains', () => {
  instance.pushIgnoreTexture('kept.png?v=1');
  // The first address is part of the protected one and stays; the second is longer than it, so it
  // isn't covered and goes.
  hold('kept.png', 'kept.png?v=1&w=2');
  instance.resetAllUseCount();
  instance.clearAllUnuseRes();
  expect(counts()).toEqual(['kept.png 0']);
});

it('loads the pictures of a scene and those that it is opened with, and lets them go together', () => {
  const pictures = vi.spyOn(CultivateData.instance, 'getResBySceneId');
  pictures.mockImplementation(id => (id === '7' ? ['https://a.png', 'bgImg_1'] : undefined));
  FileMap.instance.init({
    file_list: { bgImg_1: { image_info_url: 'wood' }, cg_2: { image_info_url: 'sea' } },
  });
  const done = vi.fn();
  const scenes = [
    { id: '7', paramsInRes: ['cg_2'] },
    { id: '8', paramsInRes: ['cg_2'] },
  ];
  // A chapter of the same id is another resource.
  instance.setRes('7', 'chapterData');
  // The records must exist before loading, because `loadResArr` stores a scene's picture list only
  // in a record it finds.
  for (const { id } of scenes) instance.setRes(sceneKey(id), 'scene');
  instance.loadResArr(scenes, 'scene', done);
  const [, wood, sea] = preloaded[0];
  expect([wood, sea]).toEqual([expect.stringMatching(/^http.*wood/), expect.stringMatching(/^http.*sea/)]);
  // Scene 8 has no known pictures, so its `paramsInRes` is left out too and an empty list is
  // preloaded. That still counts as one scene finished, which brings the open count from 2 to 0
  // and calls `done` once.
  expect([preloaded[1], done.mock.calls.length]).toEqual([[], 1]);

  uses[wood] = 1;
  instance.clearRes(sceneKey('7'));
  // The scene's record is gone although wood is still shown; wood waits at 0 for a later sweep.
  expect(counts()).toEqual(['7 1', 'scene 8 1', `${wood} 0`]);
  uses[wood] = 0;
  instance.clearRes(sceneKey('8'));
  expect(counts()).toEqual(['7 1']);
  FileMap.instance.dispose();
});

it('fetches nothing ahead for a scene that the scene may not show', () => {
  vi.spyOn(CultivateData.instance, 'getResBySceneId').mockReturnValue(['https://a.example/a.png', 'b.png']);
  NqCommon.cmd48JSON = { domain: ['a.example'] };
  const scene = { id: '7', paramsInRes: ['http:\\\\b.example\\c.png'] };
  instance.loadResArr([scene], 'scene');
  // Reset before the assertion, so that a failure doesn't leave the domain list behind for other
  // tests.
  NqCommon.cmd48JSON = undefined;
  expect(preloaded).toEqual([['https://a.example/a.png', 'b.png']]);
});

it('a list of sounds is done once, when all of them are', async () => {
  const answers: Record<string, string> = { a: 'success', b: 'success', bad: 'error' };
  fakeUpper({ audioMgr: { loadVoice: async (url: string) => answers[url] } });
  const report = vi.fn();
  const load = (...urls: string[]) =>
    instance.loadResArr(
      urls,
      'sound',
      () => report('done'),
      () => report('failed'),
    );
  load('a', 'b');
  load('a', 'bad');
  // Promise callbacks that are already queued run before this resolves, so both lists have
  // reported by then.
  await new Promise(setImmediate);
  expect(report.mock.calls.flat()).toEqual(['done', 'failed']);
});

it('a chapter that arrives too late or not at all leaves nothing behind', async () => {
  const detail = { chapter_id: '1' };
  fakeUpper({
    loadWorkFile: {
      readStartSwitches() {},
      getChapterData: id =>
        id === 'none' ? Promise.reject({ code: -2000 }) : Promise.resolve(detail as never),
    },
  });
  const done = vi.fn();
  for (const id of ['1', '2']) instance.setRes(id, 'chapterData');
  instance.loadResArr(['1', '2'], 'chapterData', done);
  instance.loadResArr(['1', 'none'], 'chapterData', done);
  // Runs before the answers arrive, so the detail of chapter 2 finds no record and is dropped. The
  // list with the rejected chapter never reaches `done`, which leaves one call.
  instance.clearRes('2');
  await new Promise(setImmediate);
  expect([instance.getResData('1'), instance.getResData('2')]).toEqual([detail, undefined]);
  expect(done).toHaveBeenCalledOnce();
});

it('the main system scene stays through everything', () => {
  const pictures = vi.spyOn(CultivateData.instance, 'getResBySceneId');
  pictures.mockImplementation((id, isSystem) => (isSystem && id === '1' ? ['https://menu.png'] : undefined));
  instance.loadSystemScene(1, false);
  expect(preloaded).toEqual([]);
  instance.loadSystemScene();
  // Ignored, because one system scene is already stored; nothing empties that list, so a later
  // test couldn't load another.
  instance.loadSystemScene('2');
  expect(preloaded).toEqual([['https://menu.png']]);
  hold('a');
  uses = { a: 1, busy: 1 };
  listed = ['https://menu.png', 'busy', 'free'];
  instance.clearAllRes();
  // The held picture a is released in spite of its use count. Of the host's own list, menu.png is
  // kept as the system scene's, busy is still in use, and free goes.
  expect([freed, counts()]).toEqual([['a', 'free'], []]);
});
