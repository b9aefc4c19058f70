import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { base64Encode, baseDecode } from '../../../../codec/base64';
import type { HostApi } from '../../../../host/HostApi';
import { fakeHost } from '../../../../tests/kit/fakeHost';
import { HTTPURL } from '../../config/HTTPURL';
import { NqCommon } from '../../sal/NqCommon';
import { CoreObserver } from '../CoreObserver';
import { ProjectMgr } from '../data/ProjectMgr';
import { UserMgr } from '../data/UserMgr';
import type { SaveRecord } from './SaveRecord';
import { packJson, unpackJson } from './SlotCodec';
import { SlotFile } from './SlotFile';

/** A save that only has a name. */
const save = (curSid: string) => ({ curSid }) as SaveRecord;

let stored: Map<string, string>;
let isFull: boolean;
let file: SlotFile;
let warn: ReturnType<typeof vi.spyOn>;

type Sent = Parameters<HostApi['SAL_request']>;
/** What the service answers: status and data by the address before the query. */
let service: Record<string, [status: number, data: unknown] | undefined>;
let sent: Sent[];
/** Answers are held back while this is set. */
let held: (() => void)[] | null;

beforeEach(() => {
  stored = new Map();
  isFull = false;
  service = {};
  sent = [];
  held = null;
  fakeHost({
    SAL_getStorage: (key, callback) => callback(stored.get(key)),
    SAL_setStorage: (key, text) => {
      if (isFull) throw new Error('full');
      stored.set(key, text);
      return true;
    },
    SAL_removeStorage: key => void stored.delete(key),
    SAL_request: (...request: Sent) => {
      sent.push(request);
      const answer = () => request[3](...(service[request[0].split('?')[0]] ?? [404, '']));
      if (held) held.push(answer);
      else answer();
    },
  });
  file = new SlotFile();
  warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => {
  ProjectMgr.isAlone = true;
  UserMgr.clearToken();
  warn.mockRestore();
  vi.unstubAllGlobals();
});

/** Lets all promises settle. */
const turn = () => new Promise(resolve => setTimeout(resolve));

const put = (key: string, text: string) => stored.set(key, base64Encode(text));
const slotFile = () => unpackJson(baseDecode(stored.get('save_0') ?? ''));

describe('the bookmarks of a packaged work', () => {
  it('are written whole and read back, the interval save beside them', async () => {
    expect(await file.getAllSaveData()).toBeNull();
    await file.uploadDataToServer(0, save('a'));
    expect(slotFile()).toEqual({ UserSave: [save('a')], intervalSave: null });

    put('interval_save_0', 'old');
    file.saveIntervalData(save('i'));
    // In the same turn: neither may cost the other.
    await file.uploadDataToServer(2, save('c'));
    expect(slotFile()).toEqual({ UserSave: [save('a'), null, save('c')], intervalSave: save('i') });
    expect(stored.has('interval_save_0')).toBe(false);

    const next = new SlotFile();
    expect(await next.getAllSaveData()).toEqual([save('a'), save('c')]);
    expect(await next.getIntervalData()).toEqual(save('i'));
  });

  it.each([
    ['plain JSON', JSON.stringify({ UserSave: [save('a')], intervalSave: null }), [save('a')], null],
    ['a list alone', packJson([null, save('a')]), [save('a')], null],
    ['an interval save alone', packJson({ UserSave: null, intervalSave: save('i') }), [], save('i')],
    ['a file cut off in the middle', packJson([save('a'.repeat(99))]).slice(0, 60), null, null],
  ])('are read from %s', async (_kind, text, slots, interval) => {
    put('save_0', text);
    expect(await file.getAllSaveData()).toEqual(slots);
    expect(await file.getIntervalData()).toEqual(interval);
  });

  it('show the interval save first, else the automatic one', async () => {
    expect(await file.getLocalSaveFile()).toBeNull();
    put('auto_save_0', '{"curSid":');
    expect(await file.getLocalSaveFile()).toBeNull();
    put('auto_save_0', JSON.stringify(save('auto')));
    expect(await file.getLocalSaveFile()).toEqual(save('auto'));
    file.saveIntervalData(save('i'));
    expect(await file.getLocalSaveFile()).toEqual(save('i'));
  });

  it("don't count as saved when the storage is full", async () => {
    isFull = true;
    await expect(file.saveDataToServer([save('a')])).rejects.toThrow('storage');
    const told = vi.fn();
    CoreObserver.instance.watchToast(told);
    file.saveIntervalData(save('i'));
    await turn();
    expect(told).not.toHaveBeenCalled();
    await file.uploadDataToServer(1, save('b'));
    expect(told).toHaveBeenCalledWith('保存失败，请重试!', expect.anything(), '');
  });

  it('need a save for a slot, and are read again once forgotten', async () => {
    await file.uploadDataToServer(0, null);
    expect(stored.size).toBe(0);
    await file.uploadDataToServer(0, save('a'));
    put('save_0', packJson([save('other')]));
    expect(await file.getAllSaveData()).toEqual([save('a')]);
    file.clearAllData();
    expect(await file.getAllSaveData()).toEqual([save('other')]);
  });
});

describe('the bookmarks on the save service', () => {
  const { FIND_INFO_LIST, FIND_INFO_LIST_OLD, ADD_INFO, CDN_URL } = HTTPURL;
  const message = { code: 200 };
  const yes = (data?: unknown): [number, unknown] => [200, { isOk: true, data, message }];
  const no = (code: number): [number, unknown] => [200, { isOk: false, message: { code } }];
  /** What the service was sent to keep. */
  const written = () =>
    sent
      .filter(([url]) => url === ADD_INFO)
      .map(([, , , , form]) => unpackJson((form as { fileStr: string }).fileStr));

  beforeEach(() => {
    ProjectMgr.isAlone = false;
    UserMgr.token = base64Encode('42:fox:key');
    service = { [FIND_INFO_LIST]: yes('saves/42'), [ADD_INFO]: yes() };
  });

  it('are found, fetched and written for the reader', async () => {
    service[`${CDN_URL}saves/42`] = [200, packJson({ UserSave: [save('a')], intervalSave: save('i') })];
    expect(await file.getAllSaveData()).toEqual([save('a')]);
    await file.uploadDataToServer(1, save('b'));
    expect(written()).toEqual([{ UserSave: [save('a'), save('b')], intervalSave: save('i') }]);
    expect(sent.map(([url, method, reply]) => [url, method, reply])).toEqual([
      [`${FIND_INFO_LIST}?token=${UserMgr.token}&uid=42&projectId=0`, 'get', 'json'],
      [`${CDN_URL}saves/42`, 'get', 'text'],
      [ADD_INFO, 'post', 'json'],
    ]);
    expect(sent[2][4]).toMatchObject({ uid: '42', token: UserMgr.token, projectId: '0' });
    expect(sent[2][5]).toEqual({ 'Content-Type': 'application/json' });
  });

  it('move from the older service, and the save that moved them keeps them', async () => {
    const items = [
      { content: packJson(save('a')), save_index: 0 },
      { content: 'broken', save_index: 1 },
      { content: JSON.stringify(save('c')), save_index: 2 },
    ];
    Object.assign(service, { [FIND_INFO_LIST]: yes(''), [FIND_INFO_LIST_OLD]: yes(items) });
    const moved = [save('a'), save('c')];
    file.saveIntervalData(save('i'));
    await vi.waitFor(() => expect(written()).toHaveLength(2));
    expect(written()).toEqual([moved, { UserSave: moved, intervalSave: save('i') }]);
    expect(await file.getAllSaveData()).toEqual(moved);
  });

  it('wait with a save until the first file is written', async () => {
    service[FIND_INFO_LIST] = yes('saves/gone');
    expect(await file.getAllSaveData()).toBeNull();
    expect(written()).toEqual([[]]);
    file.clearAllData();
    held = [];
    const saving = file.uploadDataToServer(0, save('a'));
    const release = async () => {
      for (const answer of held!.splice(0)) answer();
      await turn();
    };
    await release();
    await release();
    expect(written()).toHaveLength(2);
    await release();
    expect(written()).toHaveLength(3);
    await release();
    await saving;
    expect(written().at(-1)).toEqual({ UserSave: [save('a')], intervalSave: null });
  });

  it.each([
    ['the service refuses', { [FIND_INFO_LIST]: no(1) }],
    ['the login has expired', { [FIND_INFO_LIST]: no(3050) }],
    ['the older service refuses', { [FIND_INFO_LIST]: yes(''), [FIND_INFO_LIST_OLD]: no(1) }],
    ['the file server is down', { [`${CDN_URL}saves/42`]: [502, '<html>'] as [number, unknown] }],
  ])('are left alone when %s', async (_reason, answers) => {
    Object.assign(service, answers);
    await expect(file.getAllSaveData()).rejects.toBeDefined();
    await file.uploadDataToServer(0, save('a'));
    expect(written()).toEqual([]);
  });

  it('keep what was saved while a read was under way', async () => {
    service[`${CDN_URL}saves/42`] = [200, packJson([save('a')])];
    held = [];
    const answer = async (request?: () => void) => {
      request?.();
      await turn();
    };
    const saving = [file.uploadDataToServer(1, save('b')), file.uploadDataToServer(2, save('c'))];
    const [first, second] = held.splice(0);
    await answer(first);
    await answer(held.shift());
    expect(written()).toEqual([{ UserSave: [save('a'), save('b')], intervalSave: null }]);
    await answer(second);
    while (held.length > 0) await answer(held.shift());
    await Promise.all(saving);
    expect(written().at(-1)).toEqual({ UserSave: [save('a'), save('b'), save('c')], intervalSave: null });
  });

  it('ask a reader without a login for one, once', async () => {
    const asked = vi.fn();
    NqCommon.observer.watch('noLogin', asked);
    service[ADD_INFO] = no(3050);
    await expect(file.saveDataToServer([])).rejects.toEqual({ code: 3050 });
    expect(asked.mock.calls).toEqual([[undefined]]);
    UserMgr.clearToken();
    await expect(file.saveDataToServer([])).rejects.toEqual({ code: 3050 });
    expect(asked.mock.calls).toEqual([[undefined], ['登录后使用书签功能。']]);
    NqCommon.observer.removeWatch('noLogin', asked);
  });
});
