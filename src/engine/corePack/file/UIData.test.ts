import { afterEach, expect, it } from 'vitest';
import { HTTPURL } from '../../config/HTTPURL';
import { cms47 } from './cms47';
import { GeneralConfig } from './GeneralConfig';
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

it('a tap’s look is an animation from a sheet', () => {
  GeneralConfig.instance.initData(cms47());
  const { frame_rate, style } = GeneralConfig.instance.getEffectConfig()!;
  const sheet = style.find(({ type }) => type === 5)?.sprite_sheet;
  expect([frame_rate, sheet]).toMatchObject([
    60,
    { item_num: 13, item_column: 5, item_w: 400, item_space: 1 },
  ]);
  expect(sheet?.src).toMatch(/^\/\/.+\/res_ver3\/(..)\/\1[0-9a-f]{30}$/);
});
