/*
 * Drives chapter starts through the observer's notices or by direct calls and checks what reaches
 * the stage. Script requests stay open until a test answers them, which lets it put other changes
 * in between. The fake stage joins the arguments of `startRun` to the chapter given to `useCore`,
 * so an entry of `shown` reads chapter, node, option. `checkParseGame` is the real one, so the
 * tests see whether a start still holds the story.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { GloablData } from '../../decodeChapterData/GloablData';
import { upper } from '../../upper';
import { CoreObserver } from '../CoreObserver';
import type { ChapterDetail } from '../createScript/chapterScript';
import { ScriptDataMgr } from '../createScript/ScriptDataMgr';
import { ParseGameView } from '../ParseGameView';
import { StoryChange } from '../StoryChange';
import { ChapterInfoList } from './ChapterInfoList';
import { ChapterStart } from './ChapterStart';

/** A link into the work leads to node "link", option 3. */
class LinkedStart extends ChapterStart {
  protected override startSId = 'link';
  protected override startSelectIndex = 3;
}

let loader: ChapterStart;
/** What the stage was told to show: the chapter, and where in it. */
let shown: unknown[][];
/** Answers to chapter files that are still under way. */
let answers: Map<string, (detail?: Partial<ChapterDetail>) => void>;

/**
 * A timer fires after the promise callbacks already queued, so chains of awaits have run as far as
 * they can without an answer.
 */
const settle = () => new Promise(resolve => setTimeout(resolve));
const { dispachChangerChange: change } = CoreObserver.prototype;
const changeTo = (...args: Parameters<typeof change>) => CoreObserver.instance.dispachChangerChange(...args);

/**
 * The first wait lets the request put its resolver into `answers`; the second lets the chapter
 * reach the stage. Passing undefined gives the default detail, so a missing file has to be
 * answered through `answers` directly.
 */
async function arrive(id: string, detail: Partial<ChapterDetail> | undefined = { chapter_id: id }) {
  await settle();
  answers.get(id)!(detail);
  await settle();
}

beforeEach(() => {
  fakeHost({
    SAL_setVisibleChangeListener: () => {},
    SAL_wallTime: () => 0,
    SAL_getStorage: (_key, callback) => callback(null),
    SAL_request: (_url, _method, _type, callback) => callback(200, {}),
  });
  vi.stubGlobal('windowInfo', {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  shown = [];
  answers = new Map();
  vi.spyOn(ScriptDataMgr, 'getChapterDataById').mockImplementation(
    id => new Promise(resolve => answers.set(id, resolve as never)),
  );
  let place: unknown[] = [];
  fakeUpper({
    coreMgrFun: {
      checkParseGame: ParseGameView.checkParseGame,
      startRun: (...args: unknown[]) => {
        place = args;
      },
      getCoreClass: (mode: number) => (mode === 2 ? class {} : undefined),
      useCore: async (_core: unknown, detail: ChapterDetail) =>
        void shown.push([detail.chapter_id, ...place]),
      initProgress: () => {},
    },
  });
  const entry = (chapter_id: string, s_id = 2) => ({
    chapter_id,
    chapter_name: '',
    chapter_type: chapter_id === 'a' ? 0 : 1,
    chapter_expression: { s_id },
  });
  ChapterInfoList.instance.init({ chapter_list: [entry('a'), entry('b'), entry('odd', 9)] });
  loader = new LinkedStart();
  loader.init();
});

afterEach(() => {
  GloablData.instance.rebackTitle();
  ChapterInfoList.instance.dispose();
  CoreObserver.instance.dispose();
  fakeUpper({ coreMgrFun: undefined });
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

// Option 3 counts only in the last case, where the work begins again and no node is named. With
// '7' the end flag changes nothing, and the option is -1.
it.each([
  ['a chapter’s first node', ['b'], 'b', [undefined, -1]],
  ['the node that is named', ['b', '7'], 'b', ['7', -1]],
  ['the node that is named, at an end too', ['b', '7', true], 'b', ['7', -1]],
  ['the link into the work, when it begins again', [undefined, undefined, true], 'a', ['link', 3]],
] as const)('a change leads to %s', async (_case, args, chapterId, place) => {
  changeTo(...(args as unknown as Parameters<typeof change>));
  await arrive(chapterId);
  expect(shown).toEqual([[chapterId, ...place]]);
  expect(ParseGameView.checkParseGame()).toBe(false);
});

it('while chapters change, other changes pass by, but the return to the start doesn’t', async () => {
  changeTo('b');
  // The start of 'b' holds the story, so the callback in `init` drops this change and 'a' isn't
  // even fetched.
  changeTo('a', '5');
  await settle();
  expect([...answers.keys()]).toEqual(['b']);
  // What the return to the start does before it sends its notice; somebody else still holds the story.
  StoryChange.giveUp();
  const other = ParseGameView.parseGameView();
  // Without an id and with the end flag set, the change skips the check of the hold. Were 'b'
  // still the current change, this call would just wait for it instead of starting 'a'.
  changeTo(undefined, undefined, true);
  await arrive('a');
  // This late answer belongs to the change that was given up, so 'b' must not reach the stage.
  await arrive('b');
  expect(shown.map(([id]) => id)).toEqual(['a']);
  expect(ParseGameView.checkParseGame()).toBe(true);
  ParseGameView.resumeGameView(other);
  expect(ParseGameView.checkParseGame()).toBe(false);
});

it('whoever starts a chapter meanwhile waits for the one under way', async () => {
  const ended: string[] = [];
  loader.getChapterDataById('a').then(() => ended.push('a'));
  // `_begin` sets the current start before its first await, so this call already finds it and
  // joins its waiters; 'b' is never fetched.
  loader.getChapterDataById('b').then(() => ended.push('b'));
  await settle();
  expect(ended).toEqual([]);
  await arrive('a');
  expect([ended, shown]).toEqual([['a', 'b'], [['a', 'link', 3]]]);
});

it.each([
  ['that the work lacks', 'unknown', false],
  ['in a mode that nothing shows', 'odd', false],
  ['without a file', 'b', false],
  ['whose view fails', 'b', true],
])('a chapter %s holds neither the story nor later starts', async (_case, id, hasFile) => {
  const asked: string[][] = [];
  CoreObserver.instance.watchConfrim(({ leftBtnTitle, rightBtnTitle }) =>
    asked.push([leftBtnTitle, rightBtnTitle]),
  );
  if (hasFile) vi.spyOn(upper.coreMgrFun!, 'useCore').mockRejectedValueOnce(new Error('no view'));
  changeTo(id);
  await settle();
  // 'unknown' is refused before a script is requested, so there may be no resolver to call.
  answers.get(id)?.(hasFile ? { chapter_id: id } : undefined);
  await settle();
  expect([asked, ParseGameView.checkParseGame(), shown]).toEqual([[['重试', '从头开始']], false, []]);
  changeTo('a');
  await arrive('a');
  expect(shown).toHaveLength(1);
});

it('a chapter at hand isn’t fetched again', async () => {
  const first = loader.getChapterData('a');
  await arrive('a');
  // The second call finds the script that the first one left in `GloablData`, hence the same
  // object and a single request.
  expect(await loader.getChapterData('a')).toBe(await first);
  expect(ScriptDataMgr.getChapterDataById).toHaveBeenCalledTimes(1);
  await expect(loader.getChapterData('none')).rejects.toMatchObject({ code: -2000 });
});
