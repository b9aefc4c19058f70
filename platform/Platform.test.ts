import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { environment } from '../src/engine/config/environment';
import { HTTPURL } from '../src/engine/config/HTTPURL';
import { tokenOf } from '../tests/kit/fakeReader';
import { Platform } from './Platform';
import { allRoutes } from './routes/all';
import { StateFile } from './StateFile';
import { serve } from './serve';
import { settings } from './settings';
import { codePicture } from './workCode';

const TEXT = 'text/plain; charset=utf-8';

let folder: string;
let platform: Platform;

const open = () =>
  new Platform(
    allRoutes,
    { '/': join(folder, 'pages'), '/resource/': join(folder, 'works') },
    new StateFile(join(folder, 'state.json')),
  );

const get = (url: string) => platform.answer({ method: 'GET', url });
const pathOf = (address: string) => new URL(address).pathname;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'platform-'));
  for (const name of ['pages', 'works', 'works-drafts']) mkdirSync(join(folder, name));
  writeFileSync(join(folder, 'pages', 'index.html'), 'the page');
  writeFileSync(join(folder, 'works', '角色.json'), '{}');
  writeFileSync(join(folder, 'works-drafts', 'a.json'), 'secret');
  writeFileSync(join(folder, 'secret.json'), 'secret');
  platform = open();
});

afterEach(() => rmSync(folder, { recursive: true }));

it.each([
  ['/', 200, 'text/html; charset=utf-8'],
  ['/?demo', 200, 'text/html; charset=utf-8'],
  [`/resource/${encodeURIComponent('角色.json')}?v=1`, 200, 'application/json; charset=utf-8'],
  ['/resource/none.json', 404, TEXT],
  ['/resource/', 404, TEXT],
  ['/resource/../secret.json', 404, TEXT],
  ['/resource/..%2fsecret.json', 404, TEXT],
  ['/resource/..%2fworks-drafts/a.json', 404, TEXT],
  ['/%2e%2e/secret.json', 404, TEXT],
  ['/%', 400, TEXT],
])('serves the files of its folders only: %s', (url, status, type) => {
  expect(get(url)).toMatchObject({ status, type });
});

it('keeps saves over a restart and hands them out where it says', () => {
  const find = `${pathOf(HTTPURL.FIND_INFO_LIST)}?token=t&uid=7&projectId=12`;
  const answer = () => JSON.parse(get(find).body as string);
  expect(answer()).toMatchObject({ isOk: true, data: '' });
  platform.answer({
    method: 'POST',
    url: pathOf(HTTPURL.ADD_INFO),
    contentType: 'application/json',
    body: JSON.stringify({ uid: 7, token: 't', projectId: '12', fileStr: '雪夜' }),
  });
  platform = open();
  expect(get(pathOf(HTTPURL.CDN_URL + answer().data)).body).toBe('雪夜');
  expect(get('/saves/8/12').status).toBe(404);
});

it('keeps what a reader has read and met, by work', () => {
  const send = (address: string, form: object) => {
    const body = JSON.stringify({ uid: '7', gindex: '1', ...form });
    const reply = platform.answer({
      method: 'POST',
      url: pathOf(address),
      contentType: 'application/json',
      body,
    });
    return JSON.parse(reply.body as string).data;
  };
  for (const wordId of [3, 4, 3]) send(HTTPURL.UPLOAD_WORK_WORD, { wordId });
  send(HTTPURL.UPLOAD_READ_PROGRESS, { chapterId: 'a', readRate: '{"1":1}' });
  send(HTTPURL.UPLOAD_READ_PROGRESS, { chapterId: 'b', readRate: '{"2":1}' });
  platform = open();
  expect(send(HTTPURL.GET_WORK_WORD_LIST, {})).toEqual(['3', '4']);
  expect(send(HTTPURL.DOWNLOAD_READ_PROGRESS, {})).toEqual({ a: '{"1":1}', b: '{"2":1}' });
  expect(send(HTTPURL.DOWNLOAD_READ_PROGRESS, { gindex: '2' })).toEqual({});
});

it('knows the values of a story that come from servers', () => {
  const ask = (address: string, reader: string, form: object = {}) => {
    const body = JSON.stringify({ token: tokenOf(reader), opusId: '1', ...form });
    const request = { method: 'POST', url: pathOf(address), contentType: 'application/json', body };
    return JSON.parse(platform.answer(request).body as string).data;
  };
  for (const node of ['home', 'sea', 'home']) ask(HTTPURL.ADD_OPUS_NODE, '7', { node });
  platform = open();
  expect(ask(HTTPURL.GET_OPUS_NODE, '7')).toEqual({ count: 2 });
  expect(ask(HTTPURL.GET_OPUS_NODE, '8')).toEqual({ count: 0 });
  ask(HTTPURL.ADD_OPUS_NODE, '8', { node: 'sea' });
  expect(ask(HTTPURL.GET_END_INFO, '7').result).toEqual([
    { game_node: 'home', create_time: expect.any(Number), count: 1 },
    { game_node: 'sea', create_time: expect.any(Number), count: 2 },
  ]);
  expect(ask(HTTPURL.CHECK_OPUS_NODE, '7', { node: 'sea' })).toEqual({ check: true });
  expect(ask(HTTPURL.CHECK_OPUS_NODE, '7', { node: 'moon' })).toEqual({ check: false });
  expect(ask(HTTPURL.GET_NETWORK_TIME, '7').network_time / Date.now()).toBeCloseTo(1);
  expect(ask(HTTPURL.IS_SHARE, '7')).toEqual({ is_share: 0 });
  expect(ask(HTTPURL.GET_REWARD_CRYSTAL, '7')).toEqual({ count: 0 });
  expect(JSON.parse(get(pathOf(HTTPURL.FIND_INFO_LIST_OLD)).body as string)).toMatchObject({
    isOk: true,
    data: [],
  });
});

it('hands out the files of published works by name, and no others', () => {
  const published = settings.folders['/resource/'];
  settings.folders['/resource/'] = join(folder, 'works');
  const home = join(folder, 'works/v3/project/1/11');
  mkdirSync(home, { recursive: true });
  for (const name of ['values.bin', 'notes.txt', '../other.bin']) writeFileSync(join(home, name), '{}');
  const file = (name: string, project = '1') => {
    const query = `project_id=${project}&structure_name=["${name}"]`;
    return JSON.parse(get(`${pathOf(HTTPURL.GET_PROJECT_INFO)}?${query}`).body as string).data;
  };
  expect(file('values.bin')).toEqual([{ structureContent_v3: '{}' }]);
  const others = [file('gone.bin'), file('notes.txt'), file('../other.bin'), file('values.bin', '2')];
  expect(others.flat()).toEqual([]);
  settings.folders['/resource/'] = published;
});

it('knows who calls when a story names nobody, with a portrait', () => {
  platform = new Platform(allRoutes, settings.folders, new StateFile(join(folder, 'state.json')));
  const [role] = JSON.parse(get(pathOf(HTTPURL.GET_DEFAULT_ROLE)).body as string).data.data;
  const portrait = get(pathOf(`${HTTPURL.CDN_URL}${role.image_info_url}_m_0_0_1080`));
  expect(portrait).toMatchObject({ status: 200, type: 'image/webp' });
});

it('has what the card of an ending shows: a portrait, and a code that leads to the player', () => {
  platform = new Platform(allRoutes, settings.folders, new StateFile(join(folder, 'state.json')));
  const ask = (method: string, address: string) =>
    platform.answer({ method, url: pathOf(address), host: 'reader.local:8081' });
  const { avatar } = JSON.parse(ask('POST', HTTPURL.GET_USER_HEAD).body as string).data;
  expect(avatar).toContain('http://reader.local:8081/');
  expect(ask('GET', avatar)).toMatchObject({ status: 200, type: 'image/png' });
  const code = ask('GET', environment.looks.workCode);
  expect(code).toMatchObject({ status: 200, type: 'image/svg+xml' });
  expect(code.body).toBe(codePicture('http://reader.local:8081/'));
});

it('wraps an answer in the callback that a page names, if it is a name', () => {
  const find = (callback: string) => get(`${pathOf(HTTPURL.FIND_INFO_LIST)}?jsonCallBack=${callback}`);
  expect(find('jq_1')).toMatchObject({ type: TEXT, body: expect.stringMatching(/^jq_1\(\{.*\}\)$/) });
  expect(find('alert(1);x').body).toMatch(/^\{/);
});

it('answers over HTTP, at the next port when the wanted one is taken', async () => {
  const first = await serve(0, join(folder, 'state.json'));
  const taken = Number(new URL(first.url).port);
  const second = await serve(taken, join(folder, 'state.json'));
  expect(Number(new URL(second.url).port)).toBeGreaterThan(taken);
  const detail = `${second.url}${pathOf(HTTPURL.NQ_WORK)}/v1/web/opus/user/find/detail?w_index=1`;
  expect(await (await fetch(detail)).json()).toMatchObject({ isOk: true, data: { project_id: '1' } });
  first.close();
  second.close();
});

it('refuses over HTTP what is too large or not for whoever asks, and saves go on', async () => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { url, close } = await serve(0, join(folder, 'state.json'));
  const save = async (size: number, headers = {}) => {
    const body = new URLSearchParams({ uid: '7', projectId: 'a.html', fileStr: '<'.padEnd(size, 'x') });
    const reply = await fetch(`${url}${pathOf(HTTPURL.ADD_INFO)}?token=secret`, {
      method: 'POST',
      body,
      headers,
    });
    return reply.status;
  };
  const MEGABYTE = 2 ** 20;
  expect(await Promise.all([20, 20, 20].map(size => save(size * MEGABYTE)))).toEqual([413, 413, 413]);
  expect(await save(10, { Origin: 'http://evil.example' })).toBe(403);
  expect(complaint.mock.calls.flat().join()).not.toMatch(/secret|undefined/);
  expect(complaint).toHaveBeenCalledTimes(4);
  expect(await save(5)).toBe(200);
  const page = await fetch(`${url}/saves/7/a.html`);
  expect([page.headers.get('content-type'), page.headers.get('x-content-type-options')]).toEqual([
    TEXT,
    'nosniff',
  ]);
  expect(await page.text()).toBe('<xxxx');
  complaint.mockRestore();
  close();
});

it('sends files as packed as the browser accepts them, and as they are now', async () => {
  const published = settings.folders['/resource/'];
  settings.folders['/resource/'] = join(folder, 'works');
  const text = 'It has been snowing for three days. '.repeat(100);
  const write = (name: string, content: string) => writeFileSync(join(folder, 'works', name), content);
  write('story.bin', text);
  write('short.bin', 'Snow.');
  write('fox.png', text);
  const { url, close } = await serve(0, join(folder, 'state.json'));
  const ask = async (name: string, accepted: string) => {
    const reply = await fetch(`${url}/resource/${name}`, { headers: { 'Accept-Encoding': accepted } });
    return [reply.headers.get('content-encoding'), await reply.text()];
  };
  expect(await ask('story.bin', 'gzip, deflate, br')).toEqual(['br', text]);
  expect(await ask('story.bin', 'br;q=0, gzip;q=0.5')).toEqual(['gzip', text]);
  expect(await ask('story.bin', 'identity')).toEqual([null, text]);
  expect(await ask('short.bin', 'br')).toEqual([null, 'Snow.']);
  expect(await ask('fox.png', 'br')).toEqual([null, text]);
  write('story.bin', `${text}The end.`);
  expect(await ask('story.bin', 'br')).toEqual(['br', `${text}The end.`]);
  close();
  settings.folders['/resource/'] = published;
});

it('sends the part of a film that is asked for, so that it can go on where it broke off', async () => {
  const published = settings.folders['/resource/'];
  settings.folders['/resource/'] = join(folder, 'works');
  writeFileSync(join(folder, 'works', 'sea.mp4'), '0123456789');
  const { url, close } = await serve(0, join(folder, 'state.json'));
  const ask = async (Range: string) => {
    const reply = await fetch(`${url}/resource/sea.mp4`, {
      headers: { Range, 'Accept-Encoding': 'identity' },
    });
    return [reply.status, reply.headers.get('content-range'), await reply.text()];
  };
  expect(await ask('bytes=0-')).toEqual([206, 'bytes 0-9/10', '0123456789']);
  expect(await ask('bytes=4-')).toEqual([206, 'bytes 4-9/10', '456789']);
  expect(await ask('bytes=4-5')).toEqual([206, 'bytes 4-5/10', '45']);
  expect(await ask('bytes=8-20')).toEqual([206, 'bytes 8-9/10', '89']);
  expect(await ask('bytes=-3')).toEqual([206, 'bytes 7-9/10', '789']);
  expect(await ask('bytes=10-')).toEqual([416, 'bytes */10', '']);
  expect(await ask('lines=1-2')).toEqual([200, null, '0123456789']);
  close();
  settings.folders['/resource/'] = published;
});

it('tells how many readers took an option', () => {
  const send = (address: string, reader: string, form: object) => {
    const body = JSON.stringify({ token: tokenOf(reader), gindex: '1', s_id: 'door', ...form });
    const request = { method: 'POST', url: pathOf(address), contentType: 'application/json', body };
    return JSON.parse(platform.answer(request).body as string);
  };
  const choices = [
    ['7', 'open'],
    ['8', 'open'],
    ['9', 'wait'],
  ];
  for (const [reader, i_id] of choices) send(HTTPURL.ADD_OPUS_OPTION_PERCENTAGE, reader, { i_id });
  platform = open();
  expect(send(HTTPURL.GET_OPUS_OPTION_PERCENTAGE, '9', {})).toMatchObject({
    message: { code: 2000 },
    data: [
      { i_id: 'open', status: 0, percentage: 67 },
      { i_id: 'wait', status: 1, percentage: 33 },
    ],
  });
  expect(send(HTTPURL.GET_OPUS_OPTION_PERCENTAGE, '9', { s_id: 'window' }).data).toEqual([]);
  expect(readFileSync(join(folder, 'state.json'), 'utf8')).not.toContain(tokenOf('7'));
});

it.each(['__proto__', 'constructor'])('takes %s for a name like any other', name => {
  const post = (address: string, form: object) => {
    const body = JSON.stringify({ uid: '7', gindex: '1', s_id: 'door', token: tokenOf(name), ...form });
    return platform.answer({ method: 'POST', url: pathOf(address), contentType: 'application/json', body });
  };
  const shop = (address: string, work = name) =>
    get(`${pathOf(address)}?token=${tokenOf(name)}&gindex=${work}&goods_id=${name}&buy_num=1`);
  const asked = () => [
    post(HTTPURL.ADD_OPUS_OPTION_PERCENTAGE, { i_id: name }),
    post(HTTPURL.UPLOAD_READ_PROGRESS, { chapterId: name, readRate: '{"1":1}' }),
    shop(HTTPURL.BUY_GOODS),
    shop(`${HTTPURL.PEL_HOME_URL}pay`),
    shop(HTTPURL.GET_USER_HAVE_PROP_NUM),
    shop(HTTPURL.GET_MY_TOTAL_CONSUME_MONEY),
    shop(HTTPURL.GET_MY_ACCOUNT_ALL_MONEY),
    post(HTTPURL.GET_OPUS_OPTION_PERCENTAGE, {}),
    post(HTTPURL.DOWNLOAD_READ_PROGRESS, {}),
  ];
  asked();
  platform = open();
  const [, , order, , owned, flowers, given, picks, marks] = asked().map(({ body }) => {
    const text = String(body);
    return text.startsWith('{') ? JSON.parse(text).data : text;
  });
  expect([order, owned, flowers, given.num]).toEqual([null, [], { coin2: { coin_count: 3000 } }, 0]);
  expect(picks).toEqual([{ i_id: name, status: 1, percentage: 100 }]);
  expect(Object.entries(marks)).toEqual([[name, '{"1":1}']]);
  expect(Object.keys(Object.prototype)).toEqual([]);
  expect(get(`/saves/${name}`).status).toBe(404);
  expect(get(`/archive/${name}`).status).toBe(404);
});
