/*
 * Starts the player in its different run modes on a stage with a simulated network, and checks
 * what is shown, requested, logged and told to the host. `start` does the whole launch: it opens
 * the stage, registers modes and core, starts the engine and lets five frames pass. Its network
 * reads `work` and `lost` at each request, so a test can break or mend a file or the connection
 * while the player runs. Modes, managers and flags live in modules and outlast a test, so
 * `afterEach` resets what the next one would inherit.
 */
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Answer } from '../../host/node/FileNetwork';
import { Platform } from '../../platform/Platform';
import { allRoutes } from '../../platform/routes/all';
import { StateFile } from '../../platform/StateFile';
import { settings } from '../../platform/settings';
import { chapter, line } from '../../tests/kit/chapters';
import { tokenOf } from '../../tests/kit/fakeReader';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { PlainCore } from '../../tests/kit/views/PlainCore';
import { bringUp } from '../engine/bringUp';
import { CoreMgr } from '../engine/corePack/CoreMgr';
import { CoreObserver } from '../engine/corePack/CoreObserver';
import { coreRegistry } from '../engine/corePack/core/coreRegistry';
import { ScriptDataMgr } from '../engine/corePack/createScript/ScriptDataMgr';
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { LoadWorkFile } from '../engine/corePack/file/LoadWorkFile';
import { GloablData } from '../engine/decodeChapterData/GloablData';
import { PublicWatch } from '../engine/root/PublicWatch';
import { WindowStatic } from '../engine/root/WindowStatic';
import { NqCommon } from '../engine/sal/NqCommon';
import { NetworkMgr } from '../engine/utils/NetworkMgr';
import { EngineInterface } from './EngineInterface';
import { registerRunModes } from './registerRunModes';

/**
 * The folder of project 1 in version 11. The editor test expects the same 11 as `ProjectMgr.wVer`.
 */
const PATH = '/resource/v3/project/1/11/';

let stage: Stage;
/**
 * Serves two kinds of request: the published files below `PATH`, and the structures that are asked
 * for by name.
 */
let work: Record<string, Answer>;
/** The addresses that can't be reached. */
let lost: RegExp | null = null;
/**
 * The spy is made once for the module; the reset in `beforeEach` drops earlier calls, so "not
 * called" speaks of the current test alone.
 */
const error = vi.spyOn(console, 'error');

beforeEach(() => {
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  error.mockReset().mockImplementation(() => {});
  const entry = (chapter_id: string, chapter_type: number) => ({
    chapter_id,
    chapter_name: chapter_id,
    chapter_type,
    chapter_expression: { s_id: 2 },
  });
  work = {
    'workinfo.bin': {
      project_id: '1',
      work_name: 'Snow',
      works_template_info: { works_uistyle: { s_id: 1 } },
    },
    'values.bin': {},
    'rolelist.bin': {},
    'filemap.bin': {},
    'cultivate.bin': {},
    'chapterinfo.bin': { chapter_list: [entry('b', 1), entry('a', 0)] },
    'chapter_a.bin': chapter('a', [line('Who is at the door?')]),
    'chapter_b.bin': chapter('b', [line('A fox, of all things.')]),
  };
});

afterEach(() => {
  CoreMgr.instance.destroy();
  GloablData.instance.rebackTitle();
  LoadWorkFile.instance.dispose();
  ScriptDataMgr.dispose();
  // These flags sit on a shared object, so without the reset a later test would start with
  // whatever a preview mode had left in them.
  Object.assign(NqCommon, { isRealView: false, isRealPreview: false });
  NetworkMgr.instance.removeAllWatch();
  stage.close();
});

/** Starts the packaged work on the real stage, with the local platform behind it. */
async function start(startData = {}, pageType = 'preview', info = {}): Promise<void> {
  const platform = new Platform(allRoutes, settings.folders, new StateFile(join(tmpdir(), 'none.json')));
  stage = await openStage({
    windowInfo: info,
    // The order matters: a lost address fails before anything can answer it, then come structures
    // by name, then published files, and the local platform gets the rest.
    answer({ method, url }) {
      // Throwing stands for a connection that fails, unlike a status such as 404, which is still
      // an answer.
      if (lost?.test(url)) throw new Error('no connection');
      const { host, pathname, search, searchParams } = new URL(url);
      // The parameter holds a JSON list, of which the first name counts: `["values.bin"]` gives
      // "values.bin". Without the parameter the list is empty, `name` is undefined and the request
      // goes on to the checks below.
      const [name] = JSON.parse(searchParams.get('structure_name') ?? '[]');
      // The content travels as JSON text inside the JSON reply, so it is turned into text here. A
      // name that `work` doesn't have gives an empty list, not an error status.
      if (name) return { data: name in work ? [{ structureContent_v3: JSON.stringify(work[name]) }] : [] };
      if (pathname.startsWith(PATH)) return work[pathname.slice(PATH.length)];
      const { status, body } = platform.answer({ method, host, url: pathname + search });
      return status === 200 ? body : status;
    },
  });
  bringUp();
  registerRunModes();
  coreRegistry.set(2, PlainCore);
  // A test's own entries come after `w_index` and so replace the 7; the editor tests ask for work
  // 1 or 8 this way.
  EngineInterface.start(1080, 1920, 'my_canvas', 'test', pageType, { w_index: '7', ...startData });
  await stage.frames(5);
}

const shownChapter = () => CoreMgr.instance.core?.chapterId;

it('reads the packaged work from its published files, and behaves as a preview', async () => {
  await start();
  expect([shownChapter(), ProjectMgr.wIndex, ProjectMgr.projectName]).toEqual(['a', '7', 'Snow']);
  const { CURRENT_PLAT, SYS_PLAT, PLAT_CLIENTPREVIEW } = ScriptDataMgr;
  expect([CURRENT_PLAT, SYS_PLAT]).toEqual([PLAT_CLIENTPREVIEW, 1]);
  // System scenes check the addresses of their pictures against these.
  expect(NqCommon.cmd48JSON?.domain).toEqual(['localhost:8080']);
  expect(error).not.toHaveBeenCalled();
});

it('its folder says whose saves are its own, and its file names no folder of the machine', async () => {
  const other = {
    project_id: '7',
    pc_desktop_data: { project_material_path: '//evil.example/share' },
  };
  const published = work['workinfo.bin'] as object;
  // `other` is spread last, so its `project_id` of 7 wins over the published 1. The folder in the
  // address still says 1, and that is the id expected below.
  work['workinfo.bin'] = { ...published, ...other };
  await start();
  const { projectId, localWorkPath } = ProjectMgr;
  expect([projectId, localWorkPath]).toEqual(['1', 'http://localhost:8080/Snow']);
  // `join` makes one text of all the calls, and the `s` flag lets the dots cross line breaks. The
  // two complaints may thus be in separate calls, but must come in this order.
  expect(error.mock.calls.join()).toMatch(/project_id is "7".*project_material_path/s);
});

// The second row covers a version that arrives as the text "null": it counts as none, and the
// work's own version names the folder.
it.each([
  [{ chapter_id: 'b' }, 'b', '/11/'],
  [{ w_ver: 'null' }, 'a', '/11/'],
])('starts with %j in chapter %s', async (data, chapterId, version) => {
  await start(data);
  expect(shownChapter()).toBe(chapterId);
  expect(stage.machine.network.requests.some(({ url }) => url.includes(version))).toBe(true);
});

it('a player who begins anew keeps the reader and the work that its host has named since', async () => {
  await start({ token: tokenOf('5') });
  UserMgr.token = tokenOf('6');
  ProjectMgr.wIndex = '12';
  CoreMgr.instance.destroy();
  // The same start data go in again. `takeReaderAndWork` knows them by identity and returns early,
  // so the old reader 5 and index 7 don't overwrite 6 and 12. A copy of the data would count as
  // new.
  EngineInterface.start(1920, 1080, 'my_canvas', 'test', 'preview', WindowStatic.GameInfo!);
  await stage.frames(5);
  expect([UserMgr.userId, ProjectMgr.wIndex]).toEqual(['6', '12']);
  // `afterEach` doesn't clear the token, so the reader would stay logged in for the next test.
  UserMgr.clearToken();
});

describe('in the web editor', () => {
  // The query of the first request for the work's details, or undefined if none was sent.
  const details = () =>
    stage.machine.network.requests.find(({ url }) => url.includes('find/detail'))?.url.split('?')[1];

  it('the platform says which version of the work is shown', async () => {
    await start({ w_index: '1', token: 'a+b&c=d' }, 'editorpreview');
    // The token has to be escaped: a bare `&` would end it after "a+b" and begin another
    // parameter, and a bare `+` can be read as a space.
    expect(details()).toBe('token=a%2Bb%26c%3Dd&w_index=1');
    expect([shownChapter(), ScriptDataMgr.SYS_PLAT, ProjectMgr.wVer]).toEqual(['a', 3, 11]);
  });

  it('a lost connection keeps nobody from the work: what found none is sent again, or the author asked', async () => {
    lost = /find\/detail/;
    await start({ w_index: '1' }, 'editorpreview');
    expect(CoreMgr.instance.core).toBeFalsy();
    // The details can be reached from here on, and no tap asks for them: the wait gives the player
    // time to send that request again by itself. The chapter list fails now instead, which is what
    // brings up the question.
    lost = /chapterinfo/;
    await stage.wait(3000);
    // The first retry still meets the lost chapter list, so the question has to come back for the
    // second.
    await stage.tapText('重试');
    lost = null;
    // Sooner, it would be the second of two taps in a row.
    await stage.wait(400);
    await stage.tapText('重试');
    await stage.frames(5);
    expect([shownChapter(), stage.sees('重试')]).toEqual(['a', false]);
  });

  it('an unknown work is reported', async () => {
    await start({ w_index: '8' }, 'editorpreview');
    expect(error).toHaveBeenCalledWith(expect.stringContaining('the platform knows no work 8'));
    // The next tests expect a stage.
    CoreMgr.instance.initCanvas('my_canvas');
  });
});

describe('a client preview', () => {
  const options = { chapter_id: 'b', s_id: 'b-2', select_index: '1' };

  it('begins at the node and option of the start data', async () => {
    const begin = vi.spyOn(LoadWorkFile.prototype, 'start');
    // Three starts in one test, to tell the empty values apart: 0 is a real option and stays 0, an
    // empty text means no option, and the text "1" becomes the number 1.
    for (const select_index of [0, '', '1']) await start({ ...options, select_index }, 'clientpreview');
    expect(begin.mock.calls).toEqual([0, undefined, 1].map(option => ['b', 'b-2', option]));
    expect([shownChapter(), ScriptDataMgr.SYS_PLAT]).toEqual(['b', 2]);
  });

  it('waits for its loading screen', async () => {
    // The spy sits on the prototype, which the test above uses too; `mockClear` drops any calls
    // left from there.
    const begin = vi.spyOn(LoadWorkFile.prototype, 'start').mockClear();
    const { observe } = PublicWatch.instance;
    const seen: number[] = [];
    // Notes how many loads had begun when the loading screen reported ready. The expected `[0]`
    // means one report, ahead of the single load.
    const isCovered = () => seen.push(begin.mock.calls.length);
    observe.watch(PublicWatch.LOADING_SPRITE_OK, isCovered);
    await start(options, 'clientpreview');
    observe.removeWatch(PublicWatch.LOADING_SPRITE_OK, isCovered);
    expect([seen, begin.mock.calls.length, shownChapter()]).toEqual([[0], 1, 'b']);
  });
});

it('the live preview shows what its host chooses', async () => {
  const postMessage = vi.fn();
  const heard = vi.fn();
  // `RealPreview` posts its message and installs `readyPreviewComplete` only when `plat` is "ios";
  // the other calls are there for any host.
  await start({}, 'realview', { plat: 'ios', webkit: { messageHandlers: { iOSWKMethod: { postMessage } } } });
  // Watched only after the start, so the list below holds just what the two host calls cause.
  PublicWatch.instance.observe.watch(PublicWatch.REAL_VIEW_DATA, heard);
  expect(postMessage.mock.calls[0][0]).toMatchObject({
    key: 'readyPreview',
    callBack: 'readyPreviewComplete',
  });
  windowInfo.readyPreviewComplete({ chapter_id: '4' });
  // The host's `s_id` and `i_id` reach the watchers as `sid` and `iid`, one level deeper than the
  // chapter.
  windowInfo.previewChangeSId({ chapter_id: '4', s_id: '7', i_id: 'x', isOtherView: 2 });
  expect(heard.mock.calls).toMatchObject([
    [{ data: { name: 'realInit', chapterId: '4' } }],
    [
      {
        data: {
          name: 'changePreviewData',
          chapterId: '4',
          data: { iid: 'x', sid: '7', isOtherView: 2 },
        },
      },
    ],
  ]);
  PublicWatch.instance.observe.removeWatch(PublicWatch.REAL_VIEW_DATA, heard);
});

it('a hidden page ends fast-forward, and needn’t be there', async () => {
  const listeners: (() => void)[] = [];
  const document = {
    title: '',
    hidden: true,
    // The event's name is ignored: whatever listeners the player adds are kept, and all of them
    // are called below.
    addEventListener: (_: string, on: () => void) => listeners.push(on),
  };
  await start({}, 'preview', { document });
  NqCommon.isQuickSkip = true;
  for (const listener of listeners) listener();
  expect(NqCommon.isQuickSkip).toBe(false);
});

describe('notices', () => {
  it('centred toasts come one after another, others beside them', async () => {
    await start();
    const { instance } = CoreObserver;
    for (const text of ['first', 'second']) instance.toast(text, 500, 'center');
    // Without a position this toast doesn't queue behind the centred ones. It shows at once beside
    // "first", and both are over after 600, when "second" has taken its turn.
    instance.toast('below', 500);
    await stage.frames();
    expect(['first', 'second', 'below'].map(text => stage.sees(text))).toEqual([true, false, true]);
    await stage.wait(600);
    expect(['first', 'second', 'below'].map(text => stage.sees(text))).toEqual([false, true, false]);
  });

  it('a question goes away when it’s answered or taken back', async () => {
    await start();
    const left = vi.fn();
    const question = CoreObserver.instance.confirm('Title', 'Go on?', 'Yes', 'No', left);
    const other = CoreObserver.instance.confirm('Title', 'Really?', 'Sure', '');
    // The question asked last is answered first, and the tap on "Yes" must still reach the earlier
    // one: each closes on its own.
    await stage.tapText('Sure');
    await stage.tapText('Yes');
    expect([left.mock.calls.length, question.show, other.show]).toEqual([1, false, false]);
    const open = CoreObserver.instance.confirm('Title', 'Still there?', 'Yes', '');
    // Taking a question back needs no answer: `show` is set to false, and the next frame no longer
    // draws it.
    open.show = false;
    await stage.frames();
    expect(stage.sees('Still there?')).toBe(false);
  });
});

it('needs little of a work and of its chapters', async () => {
  work['workinfo.bin'] = { project_id: '1' };
  // Chapter b has no `chapter_type` and stands first, yet the story begins in a, whose type is 0.
  // A missing type must not pass for 0.
  work['chapterinfo.bin'] = {
    chapter_list: [
      { chapter_id: 'b', chapter_expression: { s_id: 2 } },
      { chapter_id: 'a', chapter_type: 0, chapter_expression: { s_id: 2 } },
    ],
  };
  await start();
  expect(shownChapter()).toBe('a');
  CoreObserver.instance.dispachChangerChange('b');
  await stage.wait(1000);
  expect(shownChapter()).toBe('b');
  expect(error).not.toHaveBeenCalled();
});

describe('when a file can’t be used', () => {
  // A 404 and text that isn't valid JSON are both logged as "nothing": the check sees no record in
  // either case.
  it.each([
    ['workinfo.bin', 404, 'workinfo.bin: the file should be a record, not nothing'],
    ['values.bin', '{"broken', 'values.bin: the file should be a record, not nothing'],
    ['workinfo.bin', { work_name: 'Snow' }, 'workinfo.bin: project_id should be an id, not nothing'],
    ['chapter_a.bin', 500, 'chapter_a.bin'],
  ])('%s, the reader is told and can try again', async (name, broken, logged) => {
    const sound = work[name];
    work[name] = broken;
    await start();
    expect(stage.sees(`${name} 无法读取`)).toBe(true);
    expect(error.mock.calls.flat().join('\n')).toContain(logged);
    work[name] = sound;
    await stage.tapText('重试');
    await stage.frames(5);
    expect([shownChapter(), stage.sees('重试')]).toEqual(['a', false]);
  });

  // Here the file itself is readable and only a part is wrong. The log names that part by its
  // path, with list positions from 0, as in `roles.0.image_style_list.0`, and the story starts
  // without a retry.
  it.each([
    ['values.bin', { values: [null], term_list: {} }, 'values.0 should be a record, not nothing'],
    ['values.bin', { values: [], system_value: [{}] }, 'system_value.0.index should be an id, not nothing'],
    ['rolelist.bin', { roles: {} }, 'roles should be a list, not a record'],
    ['rolelist.bin', { roles: [{ role_id: 1, image_style_list: [2] }] }, 'roles.0.image_style_list.0 should'],
    ['cultivate.bin', { constant_lib: [{ data: {} }] }, 'constant_lib.0.data should be a list, not a record'],
    [
      'chapter_a.bin',
      { ...chapter('a', []), cmd_sequence_list: [{}] },
      'cmd_sequence_list.0.s_id should be an id, not nothing',
    ],
  ])('the work goes on without what is wrong in %s: %j', async (name, content, told) => {
    work[name] = content;
    await start();
    expect(shownChapter()).toBe('a');
    expect(error.mock.calls.flat().join('\n')).toContain(`${name}: ${told}`);
  });

  it('a chapter that doesn’t load leaves the old one, and the story isn’t held', async () => {
    await start();
    const old = CoreMgr.instance.core;
    const { 'chapter_b.bin': sound } = work;
    // From here the lookup for chapter b gives undefined, until the sound file is put back before
    // the retry.
    delete work['chapter_b.bin'];
    CoreObserver.instance.dispachChangerChange('b');
    await stage.frames(5);
    expect([CoreMgr.instance.core, CoreMgr.instance.checkGameViewUpdate()]).toEqual([old, true]);
    work['chapter_b.bin'] = sound;
    await stage.tapText('重试');
    await stage.wait(1000);
    expect(shownChapter()).toBe('b');
  });

  it('the reader can begin again instead', async () => {
    await start({ chapter_id: 'b' });
    CoreObserver.instance.dispachChangerChange('gone');
    await stage.frames(5);
    expect(stage.sees('章节id不合法')).toBe(true);
    const { core } = CoreMgr.instance;
    // This tap only asks for confirmation. "取消" leads back to the first question with the same
    // core in place; the second round confirms with a button of the same text, and only then does
    // the story restart in a.
    await stage.tapText('从头开始');
    await stage.wait(500);
    await stage.tapText('取消');
    expect([stage.sees('重试'), CoreMgr.instance.core === core]).toEqual([true, true]);
    await stage.wait(500);
    await stage.tapText('从头开始');
    await stage.wait(500);
    await stage.tapText('从头开始');
    await stage.frames(5);
    expect(shownChapter()).toBe('a');
  });
});
