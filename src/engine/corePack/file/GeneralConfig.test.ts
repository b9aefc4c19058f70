import { expect, it } from 'vitest';
import { cms47 } from './cms47';
import { GeneralConfig } from './GeneralConfig';

it('a tap’s look is an animation from a sheet', () => {
  GeneralConfig.instance.initData(cms47);
  const { frame_rate, style } = GeneralConfig.instance.getEffectConfig()!;
  const sheet = style.find(({ type }) => type === 5)?.sprite_sheet;
  expect([frame_rate, sheet]).toMatchObject([
    60,
    { item_num: 13, item_column: 5, item_w: 400, item_space: 1 },
  ]);
  expect(sheet?.src).toMatch(/^\/\/.+\/res_ver3\/(..)\/\1[0-9a-f]{30}$/);
});
