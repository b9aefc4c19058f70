/*
 * Tests the platform over real HTTP, with a small game published into a fresh temporary folder for
 * each test. That folder is both the resource folder and the place of state.json, so a restart
 * within a test finds the published files and the saved state again. Requests for JSON go through
 * one helper, and a second one adds the signature that the save routes check. The settings are
 * shared by the whole process, so what a test changes there has to be put back afterwards.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { MD5 } from '../../codec/md5';
import { services } from '../../game/services/addresses';
import { tokenOf } from '../../tests/kit/fakeReader';
import { smallGame } from '../../tests/kit/game/smallGame';
import { publishGameTo } from '../../works/writer/game/publish';
import { type RunningPlatform, serve } from '../serve';
import { settings } from '../settings';

const published = settings.folders['/resource/'];
let folder: string;
let platform: RunningPlatform;

/**
 * Closes a running platform, if there is one, and starts another on the same state file, so that
 * readers' data has to come back from disk. Port 0 lets the system choose a free port, which is
 * why addresses are built from the running platform's url.
 */
const restart = async () => {
  platform?.close();
  platform = await serve(0, join(folder, 'state.json'));
};

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'games-'));
  settings.folders['/resource/'] = folder;
  const { game, oil } = smallGame();
  const tea = game.sells('Tea', { price: 3, changes: [oil.add(1)], returns: true });
  game.sells('Tray', { price: 10, brings: [tea] });
  settings.games[1] = publishGameTo(folder, game);
  await restart();
});

afterEach(() => {
  platform.close();
  settings.games = {};
  settings.folders['/resource/'] = published;
  rmSync(folder, { recursive: true });
});

/**
 * Fields go into the query of a GET and into the body of any other method, because the routes read
 * query and form apart. The reply is parsed as JSON, so files need a plain fetch.
 */
const ask = async (path: string, fields: Record<string, unknown> = {}, method = 'GET') => {
  const form = new URLSearchParams(fields as Record<string, string>);
  const isRead = method === 'GET';
  const url = `${platform.url}/${path}${isRead && form.size > 0 ? `?${form}` : ''}`;
  return (await fetch(url, { method, body: isRead ? undefined : form })).json();
};

it('hands out every file that it lists, with its type', async () => {
  const { guid, version } = await ask('game/work.json');
  const { data } = await ask('api/oapi_map.php', { guid, version });
  const types = new Map<string, string | null>();
  // Files lie under their digest, in a folder named by its first two characters: one whose digest
  // starts with ab is read from ab/.
  for (const [path, size, digest] of data) {
    const reply = await fetch(`${platform.url}/resource/shareres/${digest.slice(0, 2)}/${digest}`);
    expect((await reply.arrayBuffer()).byteLength).toBe(size);
    types.set(path, reply.headers.get('content-type'));
  }
  expect(types.get('Graphics/Other/lamp.svg')).toBe('image/svg+xml');
  expect(types.get('data/game.bin')).toBe('application/octet-stream');
  expect((await ask('api/oapi_map.php', { guid, version: 99 })).data).toEqual([]);
  const cover = await fetch(`${platform.url}/resource/pelora/title/${guid}_${version}.jpg`);
  expect(cover.headers.get('content-type')).toBe('image/jpeg');
});

/**
 * Must build the same text as isSigned in the routes: client_type first, then ts, then the signing
 * text.
 */
const signature = (ts: number) => MD5(`client_type=7&ts=${ts}${services.signingText}`, 32);
const cloud = (name: string, fields: object, sign = signature(5)) =>
  ask(
    `cloud/v1/index/${name}?ts=5&sign=${sign}&client_type=7`,
    { uid: 7, guid: 'lighthouse', ...fields },
    'POST',
  );

it('keeps the slots of each reader over a restart, and takes none that is not signed', async () => {
  await cloud('cloud_save', { content: '{"1":{"pos":1}}' });
  await cloud('cloud_save', { content: '{"2":{"pos":2}}' });
  // A refused save must leave slot 1 alone; had it gone through, the load below would show an
  // empty slot there.
  expect((await cloud('cloud_save', { content: '{"1":{}}' }, 'wrong')).status).toBe(0);
  await restart();
  expect(JSON.parse((await cloud('cloud_load', {})).data)).toEqual({ 1: { pos: 1 }, 2: { pos: 2 } });
  expect((await cloud('cloud_load', { uid: 8 })).data).toBe('');
  await cloud('cloud_save_ex', { varsType: 'normal', varsEx: '{"3":1}' });
  expect((await cloud('cloud_load_ex', { varsType: 'normal' })).data).toBe('{"3":1}');
});

it('keeps the pictures of saves, in the folder of whoever sends them', async () => {
  const permit = await ask('ajax/OssAuth/getArchiveTempAuth', { token: tokenOf('7'), gindex: 1 });
  const { dir, host, cdn, policy, signature: proof } = permit.data;
  // The bytes 13, 10, 45, 45 are a line break and two dashes, with which the line between two
  // parts of a form begins. They must not end the picture, as only the full boundary does.
  const picture = Uint8Array.of(0xff, 0xd8, 0xff, 13, 10, 45, 45, 0);
  const send = (key: string) => {
    const form = new FormData();
    form.append('key', key);
    form.append('policy', policy);
    form.append('signature', proof);
    form.append('file', new Blob([picture], { type: 'image/jpeg' }), 'file');
    return fetch(`http://${host}`, { method: 'POST', body: form });
  };
  await send(`${dir}/pic_0.jpeg`);
  const kept = await fetch(`http://${cdn}/${dir}/pic_0.jpeg`);
  expect(new Uint8Array(await kept.arrayBuffer())).toEqual(picture);
  expect(kept.headers.get('content-type')).toBe('image/jpeg');
  // The permit covers 7/1, so a key in 8/1 gets no answer.
  expect((await send('8/1/pic_0.jpeg')).status).toBe(404);
  expect((await ask('ajax/OssAuth/getArchiveTempAuth', { token: '', gindex: 1 })).status).toBe(0);
});

it('sells what a work has, to readers who can pay', async () => {
  const reader = { token: tokenOf('7'), gindex: 1 };
  const shop = 'PropShop/engine/';
  const buy = (goods_id: number, buy_num: number, who = reader) =>
    ask(`${shop}v2/PropOrder/createBuyOrder`, { ...who, goods_id, buy_num });
  expect((await ask(`${shop}v2/Game/get_goods_list`, reader)).data[0]).toMatchObject({
    inside_id: 1,
    prop_name: 'Tea',
    prop_price: 3,
  });
  expect((await buy(1, 2)).status).toBe(1);
  expect((await buy(2, 1)).status).toBe(1);
  // A work has 20 flowers set apart, which is 2000. Two teas take 2 * 3 * 100 = 600 and the tray
  // takes 1000, so 400 are left.
  expect((await ask(`${shop}v1/user/getMyAccountMoney`, reader)).data).toEqual({ coin_count: 400 });
  // In order: 3000 flowers are too many, goods 9 don't exist, a count below 1 is none, nobody is
  // logged in, and the tray is already owned though there are flowers enough for another.
  const refused = [buy(1, 1000), buy(9, 1), buy(1, -1), buy(1, 1, { ...reader, token: '' }), buy(2, 1)];
  expect((await Promise.all(refused)).map(({ status }) => status)).toEqual([0, 0, 0, 0, 0]);
  const { data } = await ask(`${shop}v1/user/getUserHaveAllPropNum`, reader);
  expect(data).toEqual([
    { goods_id: '1', using_num: 3 },
    { goods_id: '2', using_num: 1 },
  ]);
});

it('takes reported seconds of play from what is left of the day', async () => {
  settings.playTime = 600;
  const { data: key } = await ask('collect/v1/index/getkey', { uid: 7 });
  const data = '{"run":{"1":60,"2":30}}';
  const report = (check: string) => ask('collect/v1/index/runtime', { data, uid: 7, ts: 5, check }, 'POST');
  expect((await report(MD5(`${data}75${key}`, 32))).status).toBe(1);
  expect((await report('wrong')).status).toBe(0);
  const left = async () =>
    (await ask('collect/v1/index/addiction_prevention_time', { uid: 7 })).data.play_time;
  // 600 less the 60 and 30 reported; the report with the wrong check adds nothing.
  expect(await left()).toBe(510);
  settings.playTime = undefined;
  expect(await left()).toBeUndefined();
});
