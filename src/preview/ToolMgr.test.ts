/*
 * Checks how `ToolMgr` tells the host from the word `plat` in the start data and from the objects
 * the host leaves on `windowInfo`, and which bridge-independent facts follow: the reported pair of
 * numbers and the app's version.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fakeReader } from '../../tests/kit/fakeReader';
import { WindowStatic } from '../engine/root/WindowStatic';
import type { PelBox } from './appObjects';
import { ToolMgr } from './ToolMgr';

const framed = { postMessage: () => {} };
const app = { getAppVer: () => '3.1' } as PelBox;

beforeEach(() => fakeReader());
afterEach(() => {
  // This is no stubbed global, so `unstubAllGlobals` would leave it, and the next test would still
  // find a word for its platform.
  WindowStatic.GameInfo = undefined;
  vi.unstubAllGlobals();
});

describe('the platform', () => {
  it.each([
    ['KuaiYingYong', { iOSinfo: '2.0', pel_box: app }, ToolMgr.KUAIYINGYONG, [5, '20']],
    ['', { iOSinfo: '2.0', parent: framed }, ToolMgr.IOS, [4, '4']],
    ['', { iOSinfo: '1.8', parent: framed }, ToolMgr.M, [3, '20']],
    ['', { iOSinfo: { ver: '3' }, parent: framed, pel_box: app }, ToolMgr.ANDROID, [1, '8']],
    ['wx_routine', { iOSinfo: { ver: '3' }, parent: globalThis, pel_box: app }, ToolMgr.IOS, [4, '4']],
    ['wx_routine', { pel_box: app }, ToolMgr.XIAOCHENGXU, [0, '0']],
    ['PEL_preview', {}, ToolMgr.PEL_PREVIEW, [5, '21']],
  ])('for the word %j and the objects of the host', (plat, objects, code, report) => {
    // The channel '8' turns up only in the Android row's report; the other rows report fixed
    // values.
    WindowStatic.GameInfo = { plat, channel_type: '8' };
    Object.assign(windowInfo, objects);
    expect([ToolMgr.GetPlat(), ToolMgr.GetPlatTypeAndChannelType()]).toEqual([code, report]);
  });

  it('is a mobile page when nobody says anything', () => {
    expect(ToolMgr.GetPlat()).toBe(ToolMgr.M);
  });
});

// An app object without `getAppVer` gives the empty text, just as no app does.
it.each([
  [{ iOSinfo: { ver: '2.4' } }, '2.4'],
  [{ pel_box: app }, '3.1'],
  [{ pel_box: {} as PelBox }, ''],
  [{}, ''],
])('makes the one bridge and knows the version of the app', (objects, version) => {
  Object.assign(windowInfo, objects);
  const manager = new ToolMgr();
  manager.ready();
  expect(manager.app_ver).toBe(version);
});
