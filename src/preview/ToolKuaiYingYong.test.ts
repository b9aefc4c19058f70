/*
 * Plays the quick-app host with a `system` object: what the bridge posts lands in `sent`, and the
 * tests answer through the `onmessage` that the bridge sets on it. They pin down the exact texts,
 * including the reply function named in each, and how loosely typed states are read.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type FakeReader, fakeReader } from '../../tests/kit/fakeReader';
import { NqCommon } from '../engine/sal/NqCommon';
import type { QuickAppSystem } from './appObjects';
import { ToolKuaiYingYong } from './ToolKuaiYingYong';

let reader: FakeReader;
let sent: string[];
let system: QuickAppSystem;
const error = vi.spyOn(console, 'error');

beforeEach(() => {
  reader = fakeReader();
  sent = [];
  error.mockReset().mockImplementation(() => {});
  system = { postMessage: text => void sent.push(text) };
  windowInfo.system = system;
});

afterEach(() => vi.unstubAllGlobals());

const call = (func: string, args?: unknown) => system.onmessage!(JSON.stringify({ func, args }));

it('names the function that the host answers with', () => {
  const bridge = new ToolKuaiYingYong();
  bridge.ready();
  for (const name of ['actLike', 'actFavor', 'openShare', 'toLogin', 'toPay', 'openReward']) {
    NqCommon.observer.notice(name);
  }
  // The notice brings its own words, but the dialog shows the fixed ones.
  NqCommon.observer.notice('noLogin', 'words of its own');
  expect(reader.alerts[0][1]).toBe('请及时登录继续阅读');
  reader.alerts[0][3]();
  // `openReward` left no message, as this bridge doesn't watch it. The last entry comes from the
  // dialog's button, which names no reply function, unlike the `toLogin` request.
  expect(sent).toEqual([
    '{"func":"engineReady","args":[],"callFun":"engineReadyCallBack"}',
    '{"func":"openLike","args":[],"callFun":"actLikeCallBack"}',
    '{"func":"setFavor","args":[],"callFun":"actFavorCallBack"}',
    '{"func":"openShare","args":[],"callFun":""}',
    '{"func":"toLogin","args":[],"callFun":"toLoginCallBack"}',
    '{"func":"toPay","args":[],"callFun":"toPayCallBack"}',
    '{"func":"toLogin","args":[],"callFun":""}',
  ]);
});

it('reads states as whole numbers', () => {
  new ToolKuaiYingYong();
  call('engineReadyCallBack', [1, 0]);
  expect([NqCommon.bLike, NqCommon.bFavor]).toEqual([true, false]);
  call('actFavorCallBack', ['1']);
  // true doesn't read as 1, so this switches the like off.
  call('setLike', [true]);
  expect([NqCommon.bLike, NqCommon.bFavor]).toEqual([false, true]);
  // A message without `args` still calls the method, and the missing state reads as off.
  call('setFavor');
  expect(NqCommon.bFavor).toBe(false);
  expect(error).not.toHaveBeenCalled();
});

it('drops what it does not offer, and what is no JSON', () => {
  new ToolKuaiYingYong();
  call('setFocus', [false]);
  system.onmessage!('{');
  // One error for the name that isn't offered, one for the broken text.
  expect(error).toHaveBeenCalledTimes(2);
});

it('is silent without a channel', () => {
  windowInfo.system = undefined;
  new ToolKuaiYingYong().ready();
  expect(sent).toEqual([]);
});
