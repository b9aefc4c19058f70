/*
 * Exercises the toolbox through Utils and UtilFun, as callers reach it. Much of what is set here,
 * such as the token, the start data and the picture settings, is shared by the whole module, so
 * the tests put it back or clear it afterwards.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { UserMgr } from '../corePack/data/UserMgr';
import { WindowStatic } from '../root/WindowStatic';
import { NqCommon } from '../sal/NqCommon';
import { UtilFun } from './UtilFun';
import { Utils } from './Utils';

afterEach(() => {
  UserMgr.clearToken();
  fakeUpper({ scriptDataMgr: undefined });
});

// A new resolution shows in the scale once `refreshScale` has run. 540 and 360 both give 2, and a
// scale of 0 reads as 1.
it('the picture scale follows the resolutions that pictures are made for', () => {
  const scales = [1080, 720, 540, 360].map(resolution => {
    Utils.USE_PIXS = resolution;
    Utils.refreshScale();
    return Utils.get_scale();
  });
  expect(scales).toEqual([1, 1000 / 700, 2, 2]);
  Utils.USE_PIXS = 1080;
  Utils.scale = 0;
  expect(Utils.get_scale()).toBe(1);
});

// Digits are read in pairs: '#ff80' gives only 255 and 128, and a single 255 is then added as the
// third number. An absent colour counts as black.
it.each([
  ['#ff8000', [255, 128, 0]],
  ['#ff800040', [255, 128, 0, 64]],
  ['#ff80', [255, 128, 255]],
  [undefined, [0, 0, 0]],
])('the colour %s reads as %j', (colour, numbers) => {
  expect(Utils.get16To10Color(colour)).toEqual(numbers);
});

// The answer is false, and 'noLogin' is sent, only when the current platform equals PLAT_SUPERVIEW
// and there is no token; with no platform data at all the check passes.
it('the login check asks only on the work page, and only a reader without a token', () => {
  const asked = vi.fn();
  NqCommon.observer.watch('noLogin', asked);
  expect(Utils.checkLogin()).toBe(true);
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 2, PLAT_SUPERVIEW: 1 } });
  expect(Utils.checkLogin()).toBe(true);
  expect(asked).not.toHaveBeenCalled();
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 } });
  expect(Utils.checkLogin()).toBe(false);
  expect(asked).toHaveBeenCalledTimes(1);
  UserMgr.token = 'NDI6Zm94OmtleQ==';
  expect(Utils.checkLogin()).toBe(true);
  NqCommon.observer.removeWatch('noLogin', asked);
});

// `getQueryString` and `getHashString` are two names for one function, so both look into the same
// GameInfo.
it('start values come from the start data', () => {
  expect(UtilFun.getQueryString('w_index')).toBeUndefined();
  WindowStatic.GameInfo = { w_index: '7' };
  expect(UtilFun.getQueryString('w_index')).toBe('7');
  expect(Utils.getHashString('token')).toBeUndefined();
  WindowStatic.GameInfo = undefined;
});

it('an absent packing status is kept as 0', () => {
  Utils.setIsCompressImage(1);
  expect(Utils.getIsCompressImage()).toBe(1);
  Utils.setIsCompressImage();
  Utils.isCompressData = '';
  expect([Utils.getIsCompressImage(), Utils.isCompressData]).toEqual([0, 0]);
});

describe('a cleaned record', () => {
  // The record is changed in place and returned. `b` was empty from the start and goes, while `c`
  // stays as an empty record. List entries keep their positions, even {} and null.
  it('loses absent values and empty records at any depth, but no list', () => {
    const record = { a: null, b: {}, c: { d: undefined }, list: [{}, null, { e: null, f: 0 }], text: '' };
    expect(Utils.deleteEmptyValue(record)).toBe(record);
    expect(record).toEqual({ c: {}, list: [{}, null, { f: 0 }], text: '' });
    // `toEqual` would take a member set to undefined for an absent one; the keys show that `e` is
    // really gone.
    expect(Object.keys(record.list[2]!)).toEqual(['f']);
  });

  it('is absent when nothing is left', () => {
    expect(Utils.deleteEmptyValue({ only: {} })).toBeUndefined();
  });
});

it('a line height is measured once for each font, and falls back to the size', () => {
  const measure = vi.fn(() => [40, 48]);
  for (const name of ['SALText', 'SAL_setTextFont', 'SAL_setTextFontSize', 'SAL_destroyElement']) {
    vi.stubGlobal(name, () => {});
  }
  vi.stubGlobal('SAL_getTextSize', measure);
  expect([Utils.getFontReHeight(40), Utils.getFontReHeight(40)]).toEqual([48, 48]);
  expect(measure).toHaveBeenCalledTimes(1);
  // The height for 40 is remembered by now, so only another size can show what happens without a
  // measure: 30 gives 30.
  vi.stubGlobal('SAL_getTextSize', undefined);
  expect(Utils.getFontReHeight(30)).toBe(30);
});
