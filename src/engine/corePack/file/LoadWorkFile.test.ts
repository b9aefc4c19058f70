import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type FakeHost, fakeHost } from '../../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { barRecord } from '../../../../works/writer/bar';
import { HTTPURL } from '../../config/HTTPURL';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { ScriptDataMgr } from '../createScript/ScriptDataMgr';
import { ProjectMgr } from '../data/ProjectMgr';
import { NqModel } from '../NqModel';
import { ChapterInfoList } from './ChapterInfoList';
import { CultivateData } from './CultivateData';
import { LoadWorkFile } from './LoadWorkFile';
import { UIData } from './UIData';
import { getRequestUi } from './uiDescriptions';
import type { ValueBarRecord } from './valueBarRecord';
import type { WorkPlay } from './workInfo';

let host: FakeHost;
/** Answers by the path they are asked for. */
let answers: Record<string, unknown>;
let bar: { isOpenPlay: boolean; progressData?: ValueBarRecord | null };
const initProgress = vi.fn();
const initSceneView = vi.fn();
const error = vi.spyOn(console, 'error');

beforeEach(() => {
  answers = {};
  host = fakeHost({
    SAL_setVisibleChangeListener: () => {},
    SAL_wallTime: () => 17,
    SAL_request: (url, _method, _type, callback) => callback(200, answers[url.split('?')[0]] ?? {}),
  });
  vi.stubGlobal('windowInfo', {});
  error.mockReset().mockImplementation(() => {});
  initProgress.mockReset();
  initSceneView.mockReset();
  bar = { isOpenPlay: true };
  fakeUpper({ dataProgressMgr: bar, coreMgrFun: { initProgress, initSceneView } });
});

afterEach(() => {
  fakeUpper({ dataProgressMgr: undefined, coreMgrFun: undefined });
  ChapterInfoList.instance.dispose();
  CultivateData.instance.dispose();
  LoadWorkFile.instance.dispose();
  WindowStatic.GameInfo = undefined;
  vi.unstubAllGlobals();
});

const barOf = (often_index: number, start = 0): ValueBarRecord => ({
  ...barRecord({ start, sections: [{ name: 'all', to: 100, colour: '#ffffff' }] }),
  often_index,
});

const take = (works_play?: WorkPlay, more = {}) =>
  LoadWorkFile.instance.setWrokInfoData({
    project_id: '9',
    work_name: 'Snow',
    works_template_info: { works_uistyle: { s_id: 0 }, works_play },
    ...more,
  });

describe('the value bar', () => {
  const own = barOf(-1, 5);
  it.each([
    ['is the work’s own', { s_id: 3, values: [own] }, true, own],
    ['may be written as a text', { s_id: 3, values: JSON.stringify([own]) }, true, own],
    ['stays as it was without a record', { s_id: 3, values: [] }, true, undefined],
    ['stays as it was when its text is broken', { s_id: 3, values: '[{' }, true, undefined],
    ['belongs to one play type', { s_id: 2, values: [own] }, false, undefined],
    ['stays as it was in a work without a play type', undefined, true, undefined],
  ])('%s', async (_case, play, isOpen, record) => {
    await take(play);
    expect(bar).toEqual(record ? { isOpenPlay: isOpen, progressData: record } : { isOpenPlay: isOpen });
    expect(host.of('SAL_request')).toEqual([]);
  });

  it('may be a preset of the platform', async () => {
    const presets = [barOf(1), barOf(2, 30), barOf(2, 40)];
    answers[HTTPURL.PROGRESS_DEFAULT_DATA] = {
      section_data: [{ section: presets.slice(0, 2) }, {}, { section: presets.slice(2) }],
    };
    await take({ s_id: 3, values: [barOf(2)] });
    expect([bar.progressData, initProgress.mock.calls.length]).toEqual([presets[2], 1]);
    expect(host.of('SAL_request')[0][0]).toBe(`${HTTPURL.PROGRESS_DEFAULT_DATA}?version=17`);
    await take({ s_id: 3, values: [barOf(8)] });
    expect(error).toHaveBeenCalledWith(expect.stringContaining('value bar 8'));
  });
});

it('a work says who it is and where its own material lies', async () => {
  await take({ s_id: 2 }, { data_ver: 9, pc_desktop_data: { project_material_path: '/home/works' } });
  expect([ProjectMgr.projectId, ProjectMgr.dataVer, ProjectMgr.localWorkPath]).toEqual([
    '9',
    9,
    'file:///home/works/Snow',
  ]);
  expect([UIData.style_id, UIData.play_id]).toEqual([1, 2]);
});

it('reads from the start data how the stage will be built', () => {
  const init = vi.fn();
  fakeUpper({ videoMgr: { init } });
  WindowStatic.GameInfo = { isRecord: 'true', isWideScreen: '1' };
  LoadWorkFile.instance.readStartSwitches();
  expect([NqCommon.model, NqCommon.isSpecialShowShowUI, init.mock.calls.length]).toEqual([
    NqModel.RECORD,
    true,
    1,
  ]);
  expect(WindowStatic.SPECIAL_SCALE).toBe(2);
  NqCommon.model = NqModel.NORMAL;
  NqCommon.isSpecialShowShowUI = false;
  fakeUpper({ videoMgr: undefined });
});

it('the system package gets its data once', async () => {
  const fetch = vi.spyOn(ScriptDataMgr, 'getCultivate').mockResolvedValue({});
  await new Promise<void>(resolve => LoadWorkFile.instance.loadCultivateData(resolve));
  const again = vi.fn();
  LoadWorkFile.instance.loadCultivateData(again);
  expect([again, fetch, initSceneView].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
  fetch.mockRestore();
});

describe('the look of a picture book', () => {
  const look = () => ({ aside: {}, cg: {}, role: { main_talk: {}, main_name: {} } });
  const box = {
    font_color: '#111',
    min_width: 10,
    max_width: 20,
    pic_src: 'box.png',
    font_size: 30,
    font_space: 2,
    size_grid_group: '1,2,3,4',
    talk_text_area: '5,6',
  };

  const open = async (answer: object, description: object = look()) => {
    answers[`${HTTPURL.CDN_URL}ui/picture-book.json`] = description;
    answers[HTTPURL.GET_TALK_NAME_UI] = answer;
    const chapter_expression = { s_id: 4, talk_name: { id: 7 }, aside_color: '#222', talk_color: '#333' };
    const chapter = { chapter_id: 'a', chapter_name: '', chapter_type: 0, chapter_expression };
    ChapterInfoList.instance.init({ chapter_list: [chapter] });
    UIData.play_id = 2;
    const before = UIData.coreUiData(4);
    await getRequestUi(4, 'a');
    // The chapter may only have been fetched ahead.
    expect(UIData.coreUiData(4)).toBe(before);
    UIData.startChapter('a');
    return UIData.coreUiData(4);
  };

  it('takes the chapter’s colours and name box', async () => {
    expect(await open({ isOk: true, data: box })).toMatchObject({
      aside: { label_color: '#222' },
      cg: { label_color: '#222' },
      role: {
        main_talk: { font_color: '#333' },
        main_name: { ...box, size_grid_group: [1, 2, 3, 4], talk_text_area: [5, 6] },
      },
    });
  });

  it.each([
    ['no name box comes', { isOk: false }, look()],
    ['the look has no place for one', { isOk: true, data: box }, { cg: {} }],
  ])('stays plain when %s', async (_case, answer, description) => {
    expect(await open(answer, description)).toEqual({ ...description, pic_src: expect.any(String) });
  });
});

it('a host with a console of its own hears only errors and warnings until it opens the log', () => {
  const written: string[] = [];
  const log = (name: string) => () => written.push(name);
  vi.stubGlobal('console', { log: log('log'), info: log('info'), warn: log('warn'), error: log('error') });
  windowInfo.console = { log: log('own') };
  const scope = globalThis as unknown as Record<string, () => void>;
  const speak = () => {
    for (const write of [console.log, console.info, console.warn, console.error, windowInfo.console.log])
      write();
    return written.splice(0);
  };
  LoadWorkFile.instance;
  scope.__$closeConsole();
  expect(speak()).toEqual(['warn', 'error']);
  scope.__$openConsole();
  expect(speak()).toEqual(['log', 'info', 'warn', 'error']);
});
