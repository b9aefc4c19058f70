import { STATIC_RES } from '../../../resources/STATIC_RES';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { AtlasRect } from '../../file/UIData';

/** Screen pixels at each edge that aren't stretched. */
const EDGES = [1, 1, 1, 1];

function cut(picture: LSprite, { x, y, w, h }: AtlasRect): void {
  picture.setAtlas(STATIC_RES.get('engine/文章模式图集/文章模式.png'), [x, y, w, h]);
}

/** A part of the article's atlas, as large as it's drawn. */
export function atlasPicture(region: AtlasRect): LSprite {
  const picture = new LSprite();
  picture.scale = WindowStatic.BASE_RATIO_SCALE;
  cut(picture, region);
  return picture;
}

/** Gives a bar its back, as wide as the screen; the height is in design pixels. */
export function stretchBack(bar: LSprite, region: AtlasRect, height = region.h): void {
  cut(bar, region);
  bar.sizeGrid(EDGES, WindowStatic.SCREEN_WIDTH, height * WindowStatic.BASE_RATIO_SCALE);
}
