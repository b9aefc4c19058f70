import type { AtlasRect } from '../../file/UIData';

/**
 * Where the parts of an article's bars lie in their atlas picture, "article/atlas.png", which is at least 1014 by 462.
 * All of them are drawn in design pixels of a 1080 by 1920 screen and placed by `ArticleHeader` and `ArticleFooter`.
 * The page itself is "article/back.png", a light picture of any size: all but its outermost pixels are stretched over
 * the whole screen.
 */

const region = (x: number, y: number, w: number, h: number): AtlasRect => ({ x, y, w, h });
const icon = (x: number, y: number): AtlasRect => region(x, y, 100, 100);

/**
 * Backs of the bars, of which all but the outermost pixels are stretched. `header` is the upper part of `tallHeader`,
 * so a line below the bar can't be part of either; both are best drawn in one plain colour that "#262626" can be read on.
 */
export const barBacks = {
  header: region(202, 216, 200, 128),
  tallHeader: region(202, 216, 200, 144),
  /** The edge is shown at half its strength; the rest also fills the screen below the bar. */
  footer: region(0, 216, 200, 144),
};

/**
 * What stands in the header of each site: at the left end what leads back, at the right end what the site has there,
 * the outermost first and shown at 60 % of its strength.
 */
export const headerIcons = {
  weibo: { left: icon(914, 258), right: [icon(812, 258)] },
  weixin: { left: icon(202, 360), right: [icon(404, 318)] },
  zhihu: { left: icon(506, 318), right: [icon(0, 362)] },
  qq: { left: icon(710, 258), right: [icon(608, 216), icon(506, 216)] },
};

/** What stands in the footer of each site from left to right, shown at 60 % of its strength. */
export const footerPictures = {
  /** A field for a comment, and what one can do with a post. */
  weibo: [region(0, 0, 503, 106), region(505, 0, 426, 106)],
  zhihu: [region(386, 108, 374, 106), region(0, 108, 384, 106)],
  /** Four icons, spread over the bar. */
  qq: [icon(404, 216), icon(812, 360), icon(710, 360), icon(608, 318)],
};
