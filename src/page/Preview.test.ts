/*
 * Plays a small work of two chapters through the `preview` run mode and checks which chapter is
 * shown, what is logged and how the reader gets past a file that can't be read. `beforeEach` fills
 * `work` with sound files, a test may spoil one, and `start` opens a stage whose network answers
 * from that table. The engine's managers are singletons that outlive a test, which is why
 * `afterEach` clears them.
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
import { PlainCore } from '../../tests/kit/PlainCore';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { bringUp } from '../engine/bringUp';
import { CoreMgr } from '../engine/corePack/CoreMgr';
import { CoreObserver } from '../engine/corePack/CoreObserver';
import { coreRegistry } from '../engine/corePack/core/coreRegistry';
import { ScriptDataMgr } from '../engine/corePack/createScript/ScriptDataMgr';
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { LoadWorkFile } from '../engine/corePack/file/LoadWorkFile';
import { GloablData } from '../engine/decodeChapterData/GloablData';
import { EngineInterface } from './EngineInterface';
import { registerRunModes } from './registerRunModes';

/**
 * `workFolder` ends an address in the project's id and the version, here 1 and 11. What follows
 * this prefix is a file name, and so a key of `work`.
 */
const PATH = '/resource/v3/project/1/11/';

let stage: Stage;
let work: Record<string, Answer>;
const error = vi.spyOn(console, 'error');

beforeEach(() => {
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  error.mockReset().mockImplementation(() => {});
  // The 2 is the key under which `start` registers `PlainCore`.
  const entry = (chapter_id: string, chapter_type: number) => ({
    chapter_id,
    chapter_name: chapter_id,
    chapter_type,
    chapter_expression: { s_id: 2 },
  });
  // Chapter b stands first in the list, yet a start without a `chapter_id` is expected in a, the
  // one of type 0. The position in the list can't be what decides.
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
  stage.close();
});

/** Starts the packaged work on the real stage, with the local platform behind it. */
async function start(startData = {}): Promise<void> {
  const platform = new Platform(allRoutes, settings.folders, new StateFile(join(tmpdir(), 'none.json')));
  stage = await openStage({
    // Files of the work come from the table, the rest from the local platform. A failure is a bare
    // number in both cases: a test's 404 in place of a file, or the platform's status when it
    // isn't 200.
    answer({ method, url }) {
      const { pathname, search } = new URL(url);
      if (pathname.startsWith(PATH)) return work[pathname.slice(PATH.length)];
      const { status, body } = platform.answer({ method, url: pathname + search });
      return status === 200 ? body : status;
    },
  });
  bringUp();
  registerRunModes();
  coreRegistry.set(2, PlainCore);
  EngineInterface.start(1080, 1920, 'my_canvas', 'test', 'preview', { w_index: '7', ...startData });
  await stage.frames(5);
}

const shownChapter = () => CoreMgr.instance.core?.chapterId;

it('reads the packaged work from its published files, and behaves as a preview', async () => {
  await start();
  expect([shownChapter(), ProjectMgr.wIndex, ProjectMgr.projectName]).toEqual(['a', '7', 'Snow']);
  const { CURRENT_PLAT, SYS_PLAT, PLAT_CLIENTPREVIEW } = ScriptDataMgr;
  // `Preview` begins with `PLAT_SUPERVIEW` and changes to this one only if `ProjectMgr.isAlone`
  // holds, so the check covers that branch too.
  expect([CURRENT_PLAT, SYS_PLAT]).toEqual([PLAT_CLIENTPREVIEW, 1]);
  expect(error).not.toHaveBeenCalled();
});

// The text "null" counts as no version: `Preview` then takes the version of the work itself, and
// the requests still go to folder 11.
it.each([
  [{ chapter_id: 'b' }, 'b', '/11/'],
  [{ w_ver: 'null' }, 'a', '/11/'],
])('starts with %j in chapter %s', async (data, chapterId, version) => {
  await start(data);
  expect(shownChapter()).toBe(chapterId);
  expect(stage.machine.network.requests.some(({ url }) => url.includes(version))).toBe(true);
});

describe('when a file can’t be used', () => {
  it.each([
    ['workinfo.bin', 404, 'workinfo.bin: the file should be a record, not nothing'],
    ['values.bin', '{"broken', 'values.bin: the file should be a record, not nothing'],
    ['workinfo.bin', { project_id: '1', work_name: 'Snow' }, 'workinfo.bin: works_template_info should be'],
    ['chapter_a.bin', 500, 'chapter_a.bin'],
  ])('%s, the reader is told and can try again', async (name, broken, logged) => {
    const sound = work[name];
    work[name] = broken;
    await start();
    expect(stage.sees(`${name} 无法读取`)).toBe(true);
    expect(error.mock.calls.flat().join('\n')).toContain(logged);
    // `answer` looks into `work` at each request, so the retry finds the sound file.
    work[name] = sound;
    await stage.tapText('重试');
    await stage.frames(5);
    expect([shownChapter(), stage.sees('重试')]).toEqual(['a', false]);
  });

  it('a chapter that doesn’t load leaves the old one, and the story isn’t held', async () => {
    await start();
    const old = CoreMgr.instance.core;
    const { 'chapter_b.bin': sound } = work;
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
    // The start in b is what gives the last check its meaning: a story that began in a could end
    // there without any restart.
    await start({ chapter_id: 'b' });
    CoreObserver.instance.dispachChangerChange('gone');
    await stage.frames(5);
    expect(stage.sees('章节id不合法')).toBe(true);
    await stage.tapText('从头开始');
    await stage.frames(5);
    expect(shownChapter()).toBe('a');
  });
});
