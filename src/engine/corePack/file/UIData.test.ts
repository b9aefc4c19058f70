import { afterEach, expect, it } from 'vitest';
import { HTTPURL } from '../../config/HTTPURL';
import { UIData } from './UIData';

afterEach(() => {
  UIData.play_id = 0;
  UIData.commonUiData = null;
});

it('hands out the look of a mode in the work’s own play and style', () => {
  const plain = { pic_src: 'plain' };
  UIData.init('2_0_1', { pic_src: 'old' });
  UIData.init('2_0_1', plain);
  UIData.init('2_0_1', null);
  expect([UIData.coreUiData(2), UIData.coreUiData(3)]).toEqual([plain, undefined]);
  UIData.play_id = 7;
  expect(UIData.coreUiData(2)).toBeUndefined();
  UIData.commonUiData = { click_se: 'click.mp3' };
  expect(UIData.BASE_SE_URL).toBe(`${HTTPURL.CDN_URL}click.mp3`);
});
