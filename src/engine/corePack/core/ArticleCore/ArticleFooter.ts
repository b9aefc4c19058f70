import { down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { AtlasRect } from '../../file/UIData';
import { barBacks, footerPictures } from './articleAtlas';
import { atlasPicture, stretchBack } from './barPictures';

// Design pixels
const BELOW = 150;
const MARGIN = 40;

const BACK_STRENGTH = 0.5;
const PICTURE_STRENGTH = 0.6;

/** Middles of the icons that are spread over the bar, as fractions of the screen's width. */
const SPREAD = [0.085, 0.38, 0.65, 0.91];

const { weibo, zhihu, qq } = footerPictures;

/** The sites by their numbers; the second one has no footer. */
const STYLES: Record<
  number,
  { pictures: readonly AtlasRect[]; top: number; isSpread?: boolean } | undefined
> = {
  1: { pictures: weibo, top: 15 },
  3: { pictures: zhihu, top: 20 },
  4: { pictures: qq, top: 20, isSpread: true },
};
export const WITHOUT_FOOTER = 2;

/** The bar at the bottom of an article: it only looks as on the site, and takes no taps. */
export class ArticleFooter extends LSprite {
  constructor(style: number) {
    super();
    const { BASE_RATIO_SCALE: scale, SCREEN_WIDTH } = WindowStatic;
    this.y = 1 - down(barBacks.footer.h + BELOW);
    this.visible = style !== WITHOUT_FOOTER;
    // What is left of the screen below the bar belongs to it.
    const ground = new LSprite();
    stretchBack(ground, inner(barBacks.footer), barBacks.footer.h + BELOW);
    // Apart from the bar: its pictures are stronger.
    const back = new LSprite();
    stretchBack(back, barBacks.footer);
    back.alpha = BACK_STRENGTH;
    this.addChild(ground);
    this.addChild(back);
    const { pictures, top, isSpread } = STYLES[style] ?? { pictures: [], top: 0 };
    pictures.forEach((region, at) => {
      const picture = atlasPicture(region);
      const width = region.w * scale;
      const beside = at === 0 ? MARGIN * scale : SCREEN_WIDTH - MARGIN * scale - width;
      picture.x = (isSpread ? SPREAD[at] * SCREEN_WIDTH - width / 2 : beside) / SCREEN_WIDTH;
      picture.y = down(top);
      picture.alpha = PICTURE_STRENGTH;
      this.addChild(picture);
    });
  }
}

/** A bar's back without its edge. */
const inner = ({ x, y, w, h }: AtlasRect): AtlasRect => ({ x: x + 2, y: y + 2, w: w - 4, h: h - 4 });
