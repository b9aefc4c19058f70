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
let isUnreadable: boolean;
let file: SlotFile;
let warn: ReturnType<typeof vi.spyOn>;

type Sent = Parameters<HostApi['SAL_request']>;
type Reply = [status: number, data: unknown];
/** What the service answers: status and data by the address before the query. */
let service: Record<string, Reply | ((form: unknown) => Reply) | undefined>;
let sent: Sent[];
/** Answers are held back while this is set. */
let held: (() => void)[] | null;

beforeEach(() => {
  stored = new Map();
  isFull = false;
  isUnreadable = false;
  service = {};
  sent = [];
  held = null;
  fakeHost({
    SAL_getStorage: (key, callback) => {
      if (isUnreadable) throw new Error('refused');
      callback(stored.get(key));
    },
    SAL_setStorage: (key, text) => {
      if (isFull) throw new Error('full');
      stored.set(key, text);
      return true;
    },
    SAL_removeStorage: key => void stored.delete(key),
    SAL_request: (...request: Sent) => {
      sent.push(request);
      const answer = () => {
        const reply = service[request[0].split('?')[0]] ?? [404, ''];
        request[3](...(typeof reply === 'function' ? reply(request[4]) : reply));
      };
      if (held) held.push(answer);
      else answer();
    },
    SAL_setTimeout: (callback, time) => Number(setTimeout(() => callback?.(), time)),
    SAL_clearTimeout: timer => clearTimeout(Number(timer)),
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
    ['a file that has nothing else', packJson({ intervalSave: save('i') }), [], save('i')],
    ['a file with other things among its saves', packJson([7, 'a', [], save('a'), true]), [save('a')], null],
    ['a file with other things for them', packJson({ UserSave: 'a', intervalSave: 7 }), [], null],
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

  it('are left alone while the storage refuses to be read', async () => {
    await file.uploadDataToServer(0, save('a'));
    isUnreadable = true;
    const later = new SlotFile();
    await expect(later.getAllSaveData()).rejects.toThrow('refused');
    expect(await later.uploadDataToServer(0, save('b'))).toBe(false);
    isUnreadable = false;
    await later.uploadDataToServer(0, save('b'));
    expect(await later.getAllSaveData()).toEqual([save('a'), save('b')]);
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

const { FIND_INFO_LIST, FIND_INFO_LIST_OLD, ADD_INFO, CDN_URL } = HTTPURL;
const FILE = `${CDN_URL}saves/42`;
const message = { code: 200 };
const yes = (data?: unknown): Reply => [200, { isOk: true, data, message }];
const no = (code: number): Reply => [200, { isOk: false, message: { code } }];

function readOnWorkPage(): void {
  ProjectMgr.isAlone = false;
  UserMgr.token = base64Encode('42:fox:key');
  const keep = (form: unknown) => {
    service[FILE] = [200, (form as { fileStr: string }).fileStr];
    return yes();
  };
  service = { [FIND_INFO_LIST]: yes('saves/42'), [ADD_INFO]: keep };
}

/** What the service was sent to keep. */
const written = () =>
  sent
    .filter(([url]) => url === ADD_INFO)
    .map(([, , , , form]) => unpackJson((form as { fileStr: string }).fileStr));

describe.each([
  ['on the device', () => {}],
  ['on the save service', readOnWorkPage],
])('bookmarks %s, of a work that is open twice,', (_place, read) => {
  let other: SlotFile;
  const there = () => new SlotFile().getAllSaveData();

  beforeEach(async () => {
    read();
    other = new SlotFile();
    await file.uploadDataToServer(0, save('a'));
  });

  it('are all kept, the new ones behind those that are there by then', async () => {
    await Promise.all([other.uploadDataToServer(0, save('b')), other.uploadDataToServer(1, save('c'))]);
    other.saveIntervalData(save('i'));
    await turn();
    await file.uploadDataToServer(1, save('d'));
    expect(await there()).toEqual(['a', 'b', 'c', 'd'].map(save));
    expect(await file.getIntervalData()).toEqual(save('i'));
  });

  it('are replaced where they stand by now, and none that has come in their place', async () => {
    const both = [save('a'), save('b')];
    await other.saveDataToServer([save('new'), ...both]);
    await file.uploadDataToServer(1, save('b2'), null, both);
    await file.uploadDataToServer(0, save('a2'), null, both);
    expect(await there()).toEqual(['new', 'a2', 'b2'].map(save));
    await file.uploadDataToServer(0, save('a3'), null, both);
    expect(await there()).toEqual(['new', 'a2', 'b2', 'a3'].map(save));
  });

  it('are left alone when there is no room for another one', async () => {
    const ten = Array.from({ length: 10 }, (_, at) => save(String(at)));
    await other.saveDataToServer(ten);
    expect(await file.uploadDataToServer(1, save('b'))).toBe(false);
    expect(await there()).toEqual(ten);
  });
});

describe('the bookmarks on the save service', () => {
  beforeEach(readOnWorkPage);

  /** Answers one after the other, until all that was asked for is done. */
  async function answerAll(): Promise<void> {
    for (await turn(); held?.length; await turn()) held.shift()!();
  }

  it('are found, fetched and written for the reader', async () => {
    // What some hosts say in place of 200.
    service[FILE] = [0, packJson({ UserSave: [save('a')], intervalSave: save('i') })];
    expect(await file.getAllSaveData()).toEqual([save('a')]);
    const read = [
      [`${FIND_INFO_LIST}?token=${UserMgr.token}&uid=42&projectId=0`, 'get', 'json'],
      [expect.stringMatching(`^${FILE}\\?version=\\d+$`), 'get', 'text'],
    ];
    expect(sent.splice(0).map(([url, method, reply]) => [url, method, reply])).toEqual(read);
    await file.uploadDataToServer(1, save('b'));
    expect(written()).toEqual([{ UserSave: [save('a'), save('b')], intervalSave: save('i') }]);
    const [url, method, reply, , form, headers] = sent.at(-1)!;
    expect([url, method, reply]).toEqual([ADD_INFO, 'post', 'json']);
    expect(form).toMatchObject({ uid: '42', token: UserMgr.token, projectId: '0' });
    expect(headers).toEqual({ 'Content-Type': 'application/json' });
  });

  it('come from the older service until the first save moves them', async () => {
    const items = [
      { content: packJson(save('a')), save_index: 0 },
      { content: 'broken', save_index: 1 },
      { content: JSON.stringify(save('c')), save_index: 2 },
    ];
    Object.assign(service, { [FIND_INFO_LIST]: yes(''), [FIND_INFO_LIST_OLD]: yes(items) });
    const moved = [save('a'), save('c')];
    expect([await file.getAllSaveData(), written()]).toEqual([moved, []]);
    await file.uploadDataToServer(2, save('d'));
    expect(written()).toEqual([{ UserSave: [...moved, save('d')], intervalSave: null }]);
  });

  it('begin with the first save when the file is missing, and with none before', async () => {
    service[FIND_INFO_LIST] = yes('saves/gone');
    expect([await file.getAllSaveData(), written()]).toEqual([null, []]);
    await file.uploadDataToServer(0, save('a'));
    expect(written()).toEqual([{ UserSave: [save('a')], intervalSave: null }]);
  });

  it.each<[string, typeof service]>([
    ['the service refuses', { [FIND_INFO_LIST]: no(1) }],
    ['the service is down', { [FIND_INFO_LIST]: [503, ''] }],
    ['there is no connection', { [FIND_INFO_LIST]: [-1, undefined] }],
    ['the login has expired', { [FIND_INFO_LIST]: no(3050) }],
    ['the older service refuses', { [FIND_INFO_LIST]: yes(''), [FIND_INFO_LIST_OLD]: no(1) }],
    ['the file server is down', { [FILE]: [502, '<html>'] }],
    ['the file server says so in place of the file', { [FILE]: [200, '{"code":503}'] }],
    ['a network answers with its login page', { [FILE]: [200, '<html>'] }],
  ])('are left alone when %s', async (_reason, answers) => {
    Object.assign(service, answers);
    await expect(file.getAllSaveData()).rejects.toBeDefined();
    expect([await file.uploadDataToServer(0, save('a')), written()]).toEqual([false, []]);
    expect(warn.mock.lastCall).toEqual([expect.stringMatching(/: (?!\[object)./)]);
  });

  it.each(['', packJson([save('a'.repeat(99))]).slice(0, 60)])(
    'are none in a file without a sense, over which only the reader writes: "%s"',
    async text => {
      service[FILE] = [200, text];
      expect(await file.getAllSaveData()).toBeNull();
      file.saveIntervalData(save('i'));
      await turn();
      expect(written()).toEqual([]);
      expect(await file.uploadDataToServer(0, save('b'))).toBe(true);
    },
  );

  it('wait for those that were saved before, for a while', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    held = [];
    const first = file.uploadDataToServer(0, save('a'));
    const second = file.uploadDataToServer(0, save('b'));
    vi.advanceTimersByTime(30_000);
    vi.useRealTimers();
    expect(await first).toBe(false);
    held.shift();
    await answerAll();
    expect(await second).toBe(true);
    expect(await file.getAllSaveData()).toEqual([save('b')]);
  });

  it('stay with the reader who made them when another one logs in meanwhile', async () => {
    service[FILE] = [200, packJson([save('a')])];
    held = [];
    const saving = file.uploadDataToServer(1, save('b'));
    UserMgr.token = base64Encode('7:owl:key');
    file.clearAllData();
    await answerAll();
    expect(await saving).toBe(true);
    expect([sent.at(-1)![4], file.allData]).toEqual([expect.objectContaining({ uid: '42' }), []]);
  });

  it('are nobody else’s, who has his own at once', async () => {
    service[FILE] = [200, packJson({ UserSave: [save('a')], intervalSave: save('i') })];
    await file.getAllSaveData();
    held = [];
    void file.readAgain();
    UserMgr.token = base64Encode('7:owl:key');
    expect([file.allData, await file.getLocalSaveFile()]).toEqual([[], null]);
    const answers = held;
    held = null;
    service[FILE] = [200, packJson([save('owl')])];
    expect(await file.getAllSaveData()).toEqual([save('owl')]);
    for (const answer of answers) answer();
    await turn();
    expect(file.allData).toEqual([save('owl')]);
  });

  it('ask a reader without a login for one, once', async () => {
    const asked = vi.fn();
    NqCommon.observer.watch('noLogin', asked);
    service[ADD_INFO] = no(3050);
    await expect(file.saveDataToServer([])).rejects.toEqual({ code: 3050 });
    expect(asked.mock.calls).toEqual([[undefined]]);
    UserMgr.clearToken();
    await expect(file.saveDataToServer([])).rejects.toEqual({ code: 3050 });
    expect(asked.mock.calls.splice(0)).toEqual([[undefined], ['登录后使用书签功能。']]);
    // What he doesn't do himself is no reason to ask.
    service[FIND_INFO_LIST] = no(3050);
    file.saveIntervalData(save('i'));
    await turn();
    expect(asked).not.toHaveBeenCalled();
    await expect(file.readAgain()).rejects.toEqual({ code: 3050 });
    expect(asked.mock.calls).toEqual([['登录后使用书签功能。']]);
    NqCommon.observer.removeWatch('noLogin', asked);
  });
});
