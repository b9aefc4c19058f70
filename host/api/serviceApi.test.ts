/*
 * Runs the service calls against a small host held in memory, so that no network, disk or decoder
 * is needed. `open` makes a fresh host for each use and hands out what it recorded: the requests
 * sent and the lines logged. The tests then compare what reaches the callbacks, and whether it
 * comes within the call or later. File loading is faked by address, and the listener for a
 * regained network is kept so that a test can trigger it.
 */
import { describe, expect, it } from 'vitest';
import type { Host } from '../Host';
import type { PreloadItem, ReplyType } from '../HostApi';
import type { NetworkReply, NetworkRequest } from '../Machine';
import { serviceApi } from './serviceApi';

const bytes = (text: string) => new TextEncoder().encode(text);

interface Reply {
  status?: number;
  text?: string;
}

/**
 * `answer` decides the reply to each request and may throw, which stands for a request that
 * couldn't go out. What it leaves out becomes status 200 and the text '{}'.
 */
function open(answer: (request: NetworkRequest) => Reply = () => ({})) {
  const sent: NetworkRequest[] = [];
  const log: string[] = [];
  const stored = new Map<string, string>();
  // Addresses loaded so far. Pictures and sounds share `load` and so this set, but only `peek` of
  // the pictures reads it.
  const held = new Set<string>();
  let goOnline = () => {};
  const load = async (url: string) => {
    // An address containing "broken" fails before it is held, whatever kind of file it names.
    if (url.includes('broken')) throw new Error('404');
    held.add(url);
  };
  const host = {
    pictures: { load, peek: (url: string) => (held.has(url) ? {} : undefined) },
    machine: {
      log: (line: string) => log.push(line),
      sound: { preload: load },
      onOnline: (listener: () => void) => {
        // Setting up the service registers its listener here; calling it later plays the return of
        // the network.
        goOnline = listener;
      },
      network: {
        async send(request: NetworkRequest): Promise<NetworkReply> {
          // Recorded before the answer is asked for, so a request whose answer throws counts as
          // sent, too.
          sent.push(request);
          const { status = 200, text = '{}' } = answer(request);
          return { status, bytes: bytes(text) };
        },
      },
      store: {
        get: (key: string) => stored.get(key) ?? null,
        set: (key: string, text: string) => {
          // More than 10 characters don't fit: 'one' is stored, 'much too long' with its 13
          // throws.
          if (text.length > 10) throw new Error('full');
          stored.set(key, text);
        },
        remove: (key: string) => stored.delete(key),
        clear: () => stored.clear(),
        keys: () => [...stored.keys()],
      },
    },
  } as unknown as Host;
  const api = serviceApi(host);
  // Turns the callback into a promise of the list of its arguments, so a test sees a missing
  // second argument as a shorter list.
  const request = (
    url: string,
    method = 'get',
    type: ReplyType = 'json',
    form?: unknown,
    headers?: Record<string, string>,
  ) =>
    new Promise<unknown[]>(resolve => {
      api.SAL_request(url, method, type, (...answer) => resolve(answer), form, headers);
    });
  return { api, sent, log, request, goOnline: () => goOnline() };
}

describe('storage', () => {
  it('answers before the read returns, and with nothing as the empty text', () => {
    const { api } = open();
    // Filled without any `await` in between, which shows that the callbacks run within the calls.
    const read: unknown[] = [];
    api.SAL_setStorage('a', 'one');
    api.SAL_getStorage('a', text => read.push(text));
    api.SAL_removeStorage('a');
    api.SAL_getStorage('a', text => read.push(text));
    expect(read).toEqual(['one', '']);
  });

  it('throws when the store is full, and calls nothing back', () => {
    const { api } = open();
    const done: string[] = [];
    // The error reaches the caller directly, and since it is thrown before the callback's turn,
    // `done` stays empty.
    expect(() => api.SAL_setStorage('a', 'much too long', () => done.push('stored'))).toThrow('full');
    expect(done).toEqual([]);
  });
});

describe('requests', () => {
  // The rows show how statuses are folded: 201 becomes 200, 404 stays but loses its well-formed
  // data, and a reply of status 200 that can't be parsed becomes 502.
  it.each([
    ['any success is 200', { status: 201, text: '{"a":1}' }, 'json', [200, { a: 1 }]],
    ['text', { text: '{"a":1}' }, 'text', [200, '{"a":1}']],
    ['bytes', { text: 'ab' }, 'arraybuffer', [200, bytes('ab').buffer]],
    ['a failed request has no data', { status: 404, text: '{"a":1}' }, 'json', [404]],
    ['a malformed reply is a failed one', { text: '<html>' }, 'json', [502]],
  ] as const)('answers once: %s', async (_name, reply, type, answer) => {
    expect(await open(() => reply).request('/a', 'get', type)).toEqual(answer);
  });

  it('answers -1 and logs a line, without the login in the address, when the request could not go out', async () => {
    // `send` is async, so this throw arrives as a rejected promise, as a lost connection would.
    const { request, log } = open(() => {
      throw new Error('offline');
    });
    expect(await request('/a?token=secret')).toEqual([-1]);
    // The address is cut before its query, so '/a?token=secret' appears as '/a'.
    expect(log).toEqual(['GET /a failed: Error: offline']);
  });

  it('names a malformed reply in the log without the login in the address', async () => {
    const { request, log } = open(() => ({ text: '<html>' }));
    // The form of a get request travels in the address, which is why the log line has to leave the
    // query out here as well.
    await request('/a', 'get', 'json', { token: 'secret' });
    expect(log).toEqual(["GET /a: the reply isn't JSON"]);
  });

  // Row by row: undefined fields are dropped and lists become percent-encoded JSON; a JSON content
  // type sends the form as JSON; null becomes an empty value, with the header's name in another
  // case; and a get puts its form into the address as UTF-8.
  it.each([
    ['post', undefined, { a: 'x&y', b: [1], c: undefined }, '/a', 'a=x%26y&b=%5B1%5D'],
    ['post', { 'content-type': 'application/json' }, [7], '/a', '[7]'],
    ['post', { 'Content-Type': 'application/x-www-form-urlencoded' }, { a: null }, '/a', 'a='],
    ['get', undefined, { a: '狐' }, '/a?a=%E7%8B%90', undefined],
  ])('encodes the form of a %s with headers %o', async (method, headers, form, url, body) => {
    const { request, sent } = open();
    await request('/a', method, 'json', form, headers);
    // Without an expected body the key is left out of the pattern, and the next line checks that
    // none was sent.
    expect(sent[0]).toMatchObject({ method: method.toUpperCase(), url, ...(body && { body }) });
    if (!body) expect(sent[0].body).toBeUndefined();
  });

  it('uploads fields and picture, and refuses what is no picture', async () => {
    const { api, sent } = open();
    const upload = (dataUrl: string) =>
      new Promise<number>(resolve => api.SAL_uploadImage('/up', { uid: 5 }, dataUrl, resolve));
    // The base64 text AAEC decodes to the bytes 0, 1 and 2, and the media type comes from the data
    // URL. The number 5 is read back as '5' because form data holds text.
    expect(await upload('data:image/png;base64,AAEC')).toBe(200);
    const body = sent[0].body as FormData;
    const file = body.get('file') as File;
    expect([body.get('uid'), file.type, [...new Uint8Array(await file.arrayBuffer())]]).toEqual([
      '5',
      'image/png',
      [0, 1, 2],
    ]);
    // Refused before anything is sent, so the count of requests stays at 1.
    expect(await upload('http://elsewhere/a.png')).toBe(-1);
    expect(sent).toHaveLength(1);
  });
});

describe('preloading', () => {
  // Collects the reports until the progress is exactly 1; if that value never came, the test would
  // time out.
  const preload = (urls: string[]) =>
    new Promise<[number, PreloadItem?][]>(resolve => {
      const reports: [number, PreloadItem?][] = [];
      open().api.SAL_preload(null, urls, (progress, item) => {
        reports.push([progress, item]);
        if (progress === 1) resolve(reports);
      });
    });

  it('reports once for each file, failed ones too, and reaches 1', async () => {
    // A picture, a failing picture, a sound recognised in spite of its query, and a failing sound.
    const urls = ['a.png', 'broken', 'b.mp3?v=1', 'broken.mp3'];
    const reports = await preload(urls);
    expect(reports.map(([progress]) => progress)).toEqual([0.25, 0.5, 0.75, 1]);
    // Compared as a map by address, since the order in which files finish isn't part of the
    // promise; the progress values above are compared in order.
    expect(new Map(reports.map(([, item]) => [item?.url, item?.success]))).toEqual(
      new Map([
        ['a.png', true],
        ['broken', false],
        ['b.mp3?v=1', true],
        ['broken.mp3', false],
      ]),
    );
  });

  it('is complete at once without files', () => {
    const reports: number[] = [];
    open().api.SAL_preload(null, [], progress => reports.push(progress));
    expect(reports).toEqual([1]);
  });

  it('needs no second time for what is held, nor for what could not be had in this network', async () => {
    const { api, goOnline } = open();
    // The first one loads, the second fails, and the third is never asked for.
    const urls = ['a.png', 'broken.png', 'never.png'];
    const areThere = () => urls.map(url => api.SAL_checkSRCPreloaded(null, url));
    expect(areThere()).toEqual([false, false, false]);
    await new Promise<void>(resolve => {
      api.SAL_preload(null, urls.slice(0, 2), progress => progress === 1 && resolve());
    });
    expect(areThere()).toEqual([true, true, false]);
    // Clears the failures only: the broken picture may be tried again, while the loaded one stays
    // held.
    goOnline();
    expect(areThere()).toEqual([true, false, false]);
  });
});
