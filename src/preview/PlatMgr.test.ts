/*
 * Checks what record `PlatMgr` delivers for each of the three hosts, and that the token in it has
 * reached `UserMgr` by the time `ready` settles. The hosts are plain objects set on `windowInfo`,
 * and the start data is the same before each test, so a value in the result shows by its digits
 * which source it came from.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../tests/kit/fakeHost';
import { fakeReader, tokenOf } from '../../tests/kit/fakeReader';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { WindowStatic } from '../engine/root/WindowStatic';
import type { PelBox } from './appObjects';
import { PlatMgr } from './PlatMgr';

beforeEach(() => {
  fakeReader();
  WindowStatic.GameInfo = { chapter_id: '3', s_id: '12', select_index: '1', project_id: '9' };
});

afterEach(() => {
  WindowStatic.GameInfo = undefined;
  vi.unstubAllGlobals();
});

it('takes the chapter of the Android app, or else of the start data', async () => {
  const app = { GetToken: () => tokenOf('5'), GetChapterId: () => '', GetProjectId: () => '8' };
  windowInfo.pel_box = app as PelBox;
  expect(await new PlatMgr(PlatMgr.ANDROID).ready).toEqual({
    token: tokenOf('5'),
    chapter_id: '3',
    project_id: '8',
    s_id: '12',
    select_index: '1',
  });
  expect(UserMgr.userId).toBe('5');
  app.GetChapterId = () => '4';
  expect((await new PlatMgr(PlatMgr.ANDROID).ready).chapter_id).toBe('4');
});

it('begins with what it has when the Android app fails', async () => {
  const host = fakeHost({ SAL_alert: () => {} });
  windowInfo.pel_box = { GetToken: () => tokenOf('5') } as PelBox;
  // Without `GetChapterId` the read throws right after the token, so not even the start data's
  // `s_id` gets into the record.
  expect(await new PlatMgr(PlatMgr.ANDROID).ready).toEqual({ token: tokenOf('5') });
  expect(host.of('SAL_alert')).toHaveLength(1);
});

it('waits for the iOS app, whose answer counts more', async () => {
  const posted: unknown[] = [];
  windowInfo.iOSinfo = { token: tokenOf('5') };
  windowInfo.webkit = { messageHandlers: { iOSWKMethod: { postMessage: message => posted.push(message) } } };
  const manager = new PlatMgr(PlatMgr.IOS);
  // An answer before anyone waits is merged into the record all the same: chapter '6' is still
  // there at the end.
  windowInfo.previewComplete({ chapter_id: '6' });
  // Reading the getter posts the request at once, so the message can be checked before the promise
  // settles.
  const { ready } = manager;
  expect(posted).toEqual([{ key: 'previewComplete', data: null, callBack: 'previewComplete' }]);
  windowInfo.previewComplete({ token: tokenOf('7'), extra: 1 });
  expect(await ready).toMatchObject({ chapter_id: '6', s_id: '12', token: tokenOf('7'), extra: 1 });
  expect(UserMgr.userId).toBe('7');
});

it('gives a page without a chapter the empty text', async () => {
  WindowStatic.GameInfo = { project_id: '9' };
  expect(await new PlatMgr(PlatMgr.H5).ready).toMatchObject({ chapter_id: '', project_id: '9' });
  expect(UserMgr.token).toBe('');
});
