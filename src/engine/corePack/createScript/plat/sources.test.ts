/*
 * Checks where a work's files come from and what is delivered when they are missing, damaged or
 * late. A fake host answers network requests from `files` within the call, so most tests can ask
 * and compare in one turn. Editors and apps are played by stubs on `windowInfo` and by a captured
 * message listener, through which a test sends its answers by hand. Settings and caches outlive a
 * single source, so they are put back after each test.
 */
import { deflateSync, gzipSync, strToU8, zlibSync } from 'fflate';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type FakeHost, fakeHost } from '../../../../../tests/kit/fakeHost';
import { packageSettings } from '../../../../packageSettings';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { material } from '../../../utils/misc';
import type { IGamePrivewData } from '../IGamePrivewData';
import { ScriptDataMgr } from '../ScriptDataMgr';
import { AndroidPreview } from './client/AndroidPreview';
import { H5LocalPreview } from './client/H5LocalPreview';
import { IOSPreview } from './client/IOSPreview';
import { H5Preview } from './H5Preview';
import { SuperPreview } from './SuperPreview';

let host: FakeHost;
/** What the network has, by the end of the address; a number is a bare status. */
let files: Record<string, unknown>;

beforeEach(() => {
  files = {};
  host = fakeHost({
    SAL_setVisibleChangeListener: () => {},
    SAL_wallTime: () => 0,
    SAL_request: (url, _method, _type, callback) => {
      // Addresses are matched by their end, and the first fitting key wins. The key '' therefore
      // answers every address, which the tests of the service rely on.
      const name = Object.keys(files).find(each => url.endsWith(each));
      const file = name === undefined ? 404 : files[name];
      // A number reaches the callback as a status without a file: 404 for an unknown name, or -1
      // where a test wants the request to fail.
      if (typeof file === 'number') callback(file);
      else callback(200, file);
    },
  });
  vi.stubGlobal('windowInfo', { plat: 'h5' });
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

// These values belong to modules and not to a source, so a changed one would leak into the next
// test.
afterEach(() => {
  Object.assign(material, { compressedFiles: 0, compressedPictures: 0, resolution: 1080 });
  packageSettings.embeddingOrigin = '';
  NqCommon.isRealPreview = false;
  ScriptDataMgr.dispose();
  WindowStatic.GameInfo = undefined;
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const asked = () => host.of('SAL_request').map(([url]) => String(url));

/** What an operation delivers; none of these waits for a later turn. */
function delivered(ask: (done: (file: unknown) => void) => void): unknown {
  const done = vi.fn();
  ask(done);
  // Fails both when nothing is delivered and when something is delivered twice.
  expect(done).toHaveBeenCalledTimes(1);
  return done.mock.calls[0][0];
}

const values = (source: IGamePrivewData) => delivered(done => source.getValues(done as never));
const roles = (source: IGamePrivewData) => delivered(done => source.getRoleList(done as never));
const fileMap = (source: IGamePrivewData) => delivered(done => source.getFileMap(done as never));
const chapterOf = (source: IGamePrivewData, id: string) =>
  delivered(done => source.getChapterDataById(id, done as never));

describe('published files', () => {
  const open = () => new SuperPreview('https://cdn.example/1/11/');

  it('are plain unless the work’s are compressed', () => {
    files = { '/values.bin': { plain: 1 } };
    expect(values(open())).toEqual({ plain: 1 });
    expect(asked()).toEqual(['https://cdn.example/1/11/values.bin']);
  });

  // The fox takes four bytes in UTF-8 and two units in a string, so a reader that takes bytes for
  // characters would fail here.
  const json = strToU8('{"name":"狐狸🦊"}');
  // What can't be unpacked or parsed is delivered as undefined, and the callback still runs. The
  // empty text is a sound zlib stream whose content is no JSON.
  it.each([
    ['zlib', zlibSync(json), { name: '狐狸🦊' }],
    ['gzip', gzipSync(json), { name: '狐狸🦊' }],
    ['a bare stream', deflateSync(json), undefined],
    ['what is cut off', zlibSync(json).slice(0, 12), undefined],
    ['an empty text', zlibSync(new Uint8Array()), undefined],
    ['an empty file', new Uint8Array(), undefined],
    ['a missing file', 404, undefined],
  ])('compressed ones are read from %s', (_form, data, content) => {
    material.compressedFiles = 1;
    // `slice` copies the bytes into a buffer of exactly their length; the `buffer` of a view could
    // hold more than the view shows.
    files = { '/values_mini.bin': typeof data === 'number' ? data : data.slice().buffer };
    expect(values(open())).toEqual(content);
  });

  it('have a file map for each resolution, and the common one where that is missing', () => {
    const source = open();
    material.compressedPictures = 1;
    files = { 'filemap_1080.bin': { map: 1080 }, 'filemap_720.bin': { map: 720 }, 'filemap.bin': { map: 0 } };
    // The second 1080 comes from memory, so its file is requested once. For 540 there is no file:
    // the common map is delivered, and the next call tries `filemap_540.bin` again, which makes
    // two requests.
    const maps = [1080, 720, 540, 1080, 540].map(resolution => {
      material.resolution = resolution;
      return fileMap(source);
    });
    expect(maps).toEqual([{ map: 1080 }, { map: 720 }, { map: 0 }, { map: 1080 }, { map: 0 }]);
    const names = asked().map(url => url.split('/').at(-1));
    expect(names.filter(name => name === 'filemap_1080.bin')).toHaveLength(1);
    expect(names.filter(name => name === 'filemap_540.bin')).toHaveLength(2);
  });
});

describe('the authoring service', () => {
  const open = () =>
    new H5Preview({ baseURL: 'https://tool.example/files', project_id: '5', chapter_id: '9', token: 'a+b' });
  const reply = (...texts: (string | undefined)[]) => ({
    data: [{ structureContent_v3: texts[0], structureContent: texts[1] }],
  });

  // The name is sent as a JSON list of one, then encoded. The token goes into the address as it
  // was given, with its plus sign unescaped.
  it('is asked for a file by name', () => {
    chapterOf(open(), 'ä');
    const name = encodeURIComponent('["chapter_ä.bin"]');
    expect(asked()).toEqual([`https://tool.example/files?project_id=5&token=a+b&structure_name=${name}`]);
  });

  // `structureContent_v3` goes first, and an empty one gives way to `structureContent`. Broken
  // JSON, an answer without entries and a failed request all mean an empty object, so a caller
  // gets no undefined here.
  it.each([
    [reply('{"v":3}', '{"v":2}'), { v: 3 }],
    [reply('', '{"v":2}'), { v: 2 }],
    [reply('{"v":'), {}],
    [{ data: [] }, {}],
    [{}, {}],
    [-1, {}],
  ])('answers %j, which means %j', (answer, content) => {
    files = { '': answer };
    expect(values(open())).toEqual(content);
  });

  it('is asked again for a list that didn’t come, and for every list in the live preview', () => {
    const source = open();
    files = { '': -1 };
    expect(roles(source)).toEqual({});
    files = { '': reply('{"roles":[1]}') };
    expect([roles(source), roles(source)]).toEqual([{ roles: [1] }, { roles: [1] }]);
    // Three calls made two requests: the failed one wasn't remembered, the second was, and the
    // third was answered from memory. In the live preview the remembered list is passed over,
    // which the changed roles below show.
    expect(asked()).toHaveLength(2);
    NqCommon.isRealPreview = true;
    files = { '': reply('{"roles":[1,2]}') };
    expect(roles(source)).toEqual({ roles: [1, 2] });
  });

  it('shares the engine’s own descriptions among all sources', () => {
    files = { 'sysUIData.json?version=10': { own: 1 } };
    // Each call opens a new source, so the single request shows that the memory isn't held by the
    // source.
    const common = () => delivered(done => open().getCommonUIData(done));
    expect([common(), common(), asked().length]).toEqual([{ own: 1 }, { own: 1 }, 1]);
  });
});

describe('an editor', () => {
  const ORIGIN = 'https://editor.example';
  // Requests in the order in which they were sent; a test echoes one as `target` to answer it.
  let sent: { key: string; callBackName: string; data: { name: string } }[];
  let receive: (message: { origin: string; data: unknown }) => void;

  const open = (start = {}) => new H5LocalPreview({ baseURL: 'https://tool.example/files', ...start });
  const send = (message: object, origin = ORIGIN) => receive({ origin, data: JSON.stringify(message) });

  // The parent notes only what is addressed to the editor's origin, so a message posted to another
  // origin would leave `sent` empty.
  beforeEach(() => {
    sent = [];
    packageSettings.embeddingOrigin = ORIGIN;
    windowInfo.parent = {
      postMessage: (text, origin) => origin === ORIGIN && sent.push(JSON.parse(String(text))),
    };
    // Only the latest listener is kept, so a source must be opened before a test can send
    // anything.
    vi.stubGlobal('addEventListener', (_type: string, listener: typeof receive) => {
      receive = listener;
    });
    vi.stubGlobal('removeEventListener', (_type: string, listener: typeof receive) => {
      // Messages sent after the removal go nowhere, as in a real window.
      if (listener === receive) receive = () => {};
    });
  });

  it('answers each request once, in any order, and only from its own page', () => {
    const source = open();
    const done = [vi.fn(), vi.fn()];
    source.getValues(done[0]);
    source.getRoleList(done[1]);
    // The request for roles must still be waiting after this message from another origin, or the
    // real answer two lines on would find no callback.
    send({ target: sent[1], data: 'forged' }, 'https://other.example');
    receive({ origin: ORIGIN, data: 'no JSON' });
    send({ target: sent[1], data: { roles: [] } });
    send({ target: sent[0], data: { values: 1 } });
    send({ target: sent[0], data: 'again' });
    expect(done.map(({ mock }) => mock.calls)).toEqual([[[{ values: 1 }]], [[{ roles: [] }]]]);
    source.getValues(done[0]);
    source.dispose();
    // The third request was open when the source was disposed, so the count stays at the one
    // answer from before.
    send({ target: sent[2], data: 'late' });
    expect(done[0]).toHaveBeenCalledTimes(1);
  });

  const saved = { cmd_sequence_list: ['saved'] };
  // The service has the saved chapter in all three cases, so what is delivered shows whether it
  // was asked. An undefined `data` is left out of the JSON text altogether.
  it.each([
    ['an empty chapter is looked for on the service', {}, { cmd_sequence_list: [] }, saved],
    [
      'a chat’s history is enough',
      {},
      { cmd_sequence_list_history: [1] },
      { cmd_sequence_list_history: [1] },
    ],
    ['without a network it stays empty', { needNetWork: false }, undefined, undefined],
  ])('%s', (_case, start, data, expected) => {
    files = { '': { data: [{ structureContent_v3: JSON.stringify(saved) }] } };
    const source = open(start);
    // The answer is sent within the operation because `delivered` counts the calls as soon as it
    // returns.
    const got = delivered(done => {
      source.getChapterDataById('3', done);
      send({ target: sent[0], data });
    });
    expect(got).toEqual(expected);
  });

  // With no parent the request can't be sent. The file map then comes from the service, while the
  // values have no such way and the promise is rejected with their name.
  it('that isn’t there leaves to the service what the service can answer', async () => {
    windowInfo.parent = undefined;
    WindowStatic.GameInfo = { plat: 'h5' };
    files = { '': { data: [{ structureContent_v3: '{"saved":1}' }] } };
    ScriptDataMgr.init(ScriptDataMgr.PLAT_CLIENTPREVIEW, { baseURL: 'https://tool.example/files' });
    expect(ScriptDataMgr.plat).toBeInstanceOf(H5LocalPreview);
    expect(await ScriptDataMgr.getFileMap()).toEqual({ saved: 1 });
    await expect(ScriptDataMgr.getValuse()).rejects.toThrow('values');
  });

  it('sends live previews and record commands', () => {
    const heard: unknown[][] = [];
    const { observe } = PublicWatch.instance;
    for (const name of [PublicWatch.REAL_VIEW_DATA, PublicWatch.START_RECORD, PublicWatch.END_RECORD]) {
      // The observer is shared by the whole program, so watchers left from elsewhere are removed
      // before the test adds its own.
      observe.removeAllWatch(name);
      observe.watch(name, (data: unknown) => heard.push([name, data]));
    }
    open();
    const live = (name: string) => ({ target: { key: 'realPreview', data: { name } }, data: { name: 'x' } });
    const record = (status: string) => ({ key: 'isRecord', target: { status } });
    // Two of the four messages are heard: "other" isn't the name of live data, and "stop" is no
    // known status, so it doesn't count as an end.
    for (const message of [live('realData'), live('other'), record('start'), record('stop')]) send(message);
    expect(heard).toEqual([
      [PublicWatch.REAL_VIEW_DATA, { data: { name: 'x' }, isRealView: 1 }],
      [PublicWatch.START_RECORD, record('start')],
    ]);
  });

  it('on the desktop speaks over its own channel', () => {
    const texts: string[] = [];
    let listener: ((event: unknown, text: string) => void) | undefined;
    windowInfo.ipcRenderer = {
      on: (_channel: string, on: typeof listener) => {
        listener = on;
      },
      removeEventListener: () => {
        listener = undefined;
      },
      sendToHost: (text: string) => texts.push(text),
    };
    const source = new H5LocalPreview({ baseURL: '' }, true);
    const got = delivered(done => {
      source.getValues(done as never);
      // The desktop passes an event first and the text second, and no origin is compared on this
      // way.
      listener!({}, JSON.stringify({ target: JSON.parse(texts[0]), data: { values: 2 } }));
    });
    expect(got).toEqual({ values: 2 });
    source.dispose();
    expect(listener).toBeUndefined();
  });
});

describe('an authoring app', () => {
  beforeEach(() => {
    files = { '': { data: [{ structureContent_v3: '{"from":"service"}' }] } };
  });

  // An empty text and one that is cut off both count as a missing file, so the service is asked.
  it.each([
    ['{"from":"app"}', { from: 'app' }],
    ['', { from: 'service' }],
    ['{"from', { from: 'service' }],
  ])('on Android has the text %j', (text, content) => {
    windowInfo.pel_box = { getPreviewData: () => text } as unknown as typeof windowInfo.pel_box;
    expect(chapterOf(new AndroidPreview({ baseURL: '' }), '4')).toEqual(content);
  });

  it('on iOS answers by a function of the file’s name, which stays until it has the file', () => {
    const posted: { callBack: string; data: unknown }[] = [];
    const postMessage = (message: unknown) => posted.push(message as (typeof posted)[0]);
    windowInfo.webkit = { messageHandlers: { iOSWKMethod: { postMessage } } };
    const done = vi.fn();
    new IOSPreview({ baseURL: '' }).getChapterDataById('4', done);
    expect(posted[0]).toMatchObject({
      callBack: 'chapter_4_callBack',
      data: { structureName: 'chapter_4.bin' },
    });
    // The function is looked up anew for each answer, so the second call would throw if the empty
    // answer had removed it.
    const answer = (structureContent: object) =>
      windowInfo.chapter_4_callBack({ structureName: 'chapter_4.bin', structureContent });
    answer({});
    answer({ from: 'app' });
    // The callback runs twice: the empty answer sends the request on to the service, and the app's
    // later file is delivered as well. Only that file removes the function.
    expect(done.mock.calls).toEqual([[{ from: 'service' }], [{ from: 'app' }]]);
    expect(windowInfo.chapter_4_callBack).toBeUndefined();
  });

  // Nothing here takes the message, so posting it fails, and the failure is handled like an answer
  // without content.
  it('on iOS that takes no messages leaves all to the service', () => {
    expect(values(new IOSPreview({ baseURL: '' }))).toEqual({ from: 'service' });
  });
});

describe('the choice of a source', () => {
  const start = { baseURL: 'https://cdn.example/1/' };

  // A second `init` for another platform keeps the first source, even after `CURRENT_PLAT` and
  // `projectPlat` have changed. Platform 0 leaves no source at all.
  it('is made once for a platform, whatever the engine behaves as later', () => {
    ScriptDataMgr.init(ScriptDataMgr.PLAT_SUPERVIEW, start);
    const source = ScriptDataMgr.plat;
    expect(source).toBeInstanceOf(SuperPreview);
    ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_CLIENTPREVIEW;
    windowInfo.projectPlat = 'pel';
    ScriptDataMgr.init(ScriptDataMgr.PLAT_CLIENTPREVIEW, start);
    expect([ScriptDataMgr.plat, ScriptDataMgr.PLAT]).toEqual([source, 1]);
    ScriptDataMgr.init(0, start);
    expect(ScriptDataMgr.plat).toBeUndefined();
  });

  it('comes before any request', async () => {
    await expect(ScriptDataMgr.getWorkInfo()).rejects.toThrow('no source');
  });
});

it.each([
  [{ switch_restore: 1, diff_change_text: 0, domain: ['a.example'] }, [true, false, ['a.example']]],
  [-1, [false, false, undefined]],
])('the feature switches are %j', async (answer, expected) => {
  // The cleanup after each test doesn't cover these switches, so each case sets its own starting
  // point. After a failed request they keep these values.
  Object.assign(NqCommon, { isEndingRestore: false, isChangeDiffText: false, cmd48JSON: undefined });
  fakeHost({
    SAL_wallTime: () => 5,
    SAL_request: (_url, _method, _type, callback) =>
      typeof answer === 'number' ? callback(answer) : callback(200, answer),
  });
  await ScriptDataMgr.getFunSwichFile();
  expect([NqCommon.isEndingRestore, NqCommon.isChangeDiffText, NqCommon.cmd48JSON?.domain]).toEqual(expected);
});
