/*
 * Builds two views in a row and checks their backdrops: the shared flag lets the first go without
 * a picture, and building that one sets the flag again for the second.
 */
import { expect, it } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import { openStage } from '../../../../tests/kit/Stage';
import { STATIC_RES } from '../../resources/STATIC_RES';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import type { BaseCore } from './BaseCore';
import { BaseView } from './BaseView';

class EmptyView extends BaseView {
  declare readonly viewCore: BaseCore;
}

it('covers the screen with black, except behind a chapter that comes without a curtain', async () => {
  const black = STATIC_RES.get('engine/img/black.png');
  const stage = await openStage({ files: { [black]: coloredPicture('#000', 10, 20) } });
  WindowStatic.reset();
  NqCommon.isShowBlackGround = false;
  const views = [new EmptyView(), new EmptyView()];
  await stage.frames(2);
  // Loading sets the scale: 1080 / 10 is 108 and 1920 / 20 is 96. Without a picture nothing loads,
  // and 1 remains.
  expect(views.map(({ bg }) => [bg.src || null, bg.scaleX, bg.scaleY])).toEqual([
    [null, 1, 1],
    [black, 108, 96],
  ]);
  stage.close();
});
