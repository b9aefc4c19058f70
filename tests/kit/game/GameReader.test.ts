/*
 * Checks the platform and the picture helpers behind the game reader without starting a player:
 * the tests open a stage for the small work and call `host` directly. Opening the stage also fills
 * `settings.games`, so the work's record can be read only afterwards.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { services } from '../../../game/services/addresses';
import { settings } from '../../../platform/settings';
import { host } from '../../../src/engine/sal/host';
import type { Stage } from '../Stage';
import { findPicture, openStageForGame, tapPicture } from './GameReader';
import { smallGame } from './smallGame';

let stage: Stage;

afterEach(() => stage.close());

const root = `http://${services.webFiles}`;

/**
 * The callback's whole argument list becomes the result, so a failed request resolves as a status
 * alone, such as [404], instead of rejecting.
 */
const request = (path: string, type: 'json' | 'arraybuffer' = 'json') =>
  new Promise<[status: number, data?: unknown]>(answer =>
    host.SAL_request(`http://${services.api}/${path}`, 'get', type, (...reply: [number, unknown?]) =>
      answer(reply),
    ),
  );

it('has the pictures of a work, and finds them by their names', async () => {
  stage = await openStageForGame(smallGame().game);
  const work = settings.games[1];
  const [, , digest] = work.files.find(([path]) => path === 'Graphics/Button/door.svg')!;
  const address = `${root}shareres/${digest.slice(0, 2)}/${digest}`;
  const door = host.SALButton(address, address, '');
  host.SAL_setPosition(door, 600, 100);
  host.SAL_addElement(stage.canvas, door);
  await stage.until(() => findPicture(stage, work, 'graphics/button/door.svg'));
  // The middle of the button, not its corner: 600 + 70 and 100 + 110, for a box 140 wide and 220
  // high.
  expect(findPicture(stage, work, 'Graphics/Button/door.svg')).toEqual({ x: 670, y: 210 });
  const opened = vi.fn();
  host.SAL_addClick(door, opened);
  await tapPicture(stage, work, 'Graphics/Button/door.svg');
  expect(opened).toHaveBeenCalledOnce();
  // The work has this file but no element shows it; a path that the work lacks would throw.
  expect(findPicture(stage, work, 'Graphics/Other/lamp.svg')).toBeUndefined();
});

it('has a platform that answers, fails and loses answers as it is told', async () => {
  stage = await openStageForGame(smallGame().game, {
    // A status from `trouble` replaces the answer before the platform is asked; `losesReply` drops
    // the answer after the platform has handled the request, which arrives here as -1.
    trouble: url => (url.includes('tool/v1') ? 500 : undefined),
    losesReply: url => url.includes('getkey'),
  });
  const [status, answer] = await request('api/oapi_map.php?guid=lighthouse&version=1');
  expect([status, (answer as { data: unknown[] }).data.length]).toEqual([
    200,
    settings.games[1].files.length,
  ]);
  expect(await request('tool/v1/game/get_xyx_game_info?gindex=1')).toEqual([500]);
  expect(await request('collect/v1/index/getkey?uid=7')).toEqual([-1]);
  expect(await request('resource/web/lighthouse/1/none.bin', 'arraybuffer')).toEqual([404]);
});

it('takes the pictures of saves from the host', async () => {
  stage = await openStageForGame(smallGame().game);
  const token = Buffer.from('7:reader').toString('base64');
  const [, permit] = await request(`ajax/OssAuth/getArchiveTempAuth?token=${token}&gindex=1`);
  const { dir, host: place, policy, signature } = (permit as { data: Record<string, string> }).data;
  // Latin1 turns each character into one byte, which gives the 4 bytes counted at the end; UTF-8
  // would give 7.
  const picture = `data:image/jpeg;base64,${Buffer.from('\xff\xd8\xffx', 'latin1').toString('base64')}`;
  const fields = { key: `${dir}/pic_0.jpeg`, policy, signature };
  const status = await new Promise(sent => host.SAL_uploadImage(`http://${place}`, fields, picture, sent));
  expect(status).toBe(200);
  const [, kept] = await request(`archive/${dir}/pic_0.jpeg`, 'arraybuffer');
  expect((kept as ArrayBuffer).byteLength).toBe(4);
});
