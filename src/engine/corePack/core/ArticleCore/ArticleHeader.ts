import { across, down } from '../../../root/designPixels';
import { LAdaptText } from '../../../root/LAdaptText';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { barBacks, headerIcons } from './articleAtlas';
import type { ArticleExpression } from './articleLook';
import { atlasPicture, stretchBack } from './barPictures';

// Design pixels
const TEXT_SIZE = 48;
const ICON_SIZE = 100;
/** What icons and margins take of the text's line. */
const BESIDE_TEXT = 300;
const BACK_AREA = { width: 200, height: 134 };

const INK = '#262626';
const ICON_STRENGTH = 0.6;

interface HeaderStyle {
  back: typeof barBacks.header;
  icons: (typeof headerIcons)[keyof typeof headerIcons];
  /** Where the left icon begins. */
  left: number;
  /** Where the right icons begin: as fractions of the screen's width, or counted from its right edge. */
  right: readonly (number | { fromEdge: number })[];
  /** Absent on a bar without a text. */
  text?: (article: ArticleExpression) => string;
  isTextCentred?: boolean;
}

const { header, tallHeader } = barBacks;

const STYLES: Record<number, HeaderStyle | undefined> = {
  1: {
    back: header,
    icons: headerIcons.weibo,
    left: 22,
    right: [0.9],
    text: ({ author = '发文人' }) => author,
    isTextCentred: true,
  },
  2: {
    back: tallHeader,
    icons: headerIcons.weixin,
    left: 12,
    right: [0.89],
    text: ({ author = '文章标题' }) => author,
  },
  3: {
    back: header,
    icons: headerIcons.zhihu,
    left: 15,
    right: [0.88],
    text: ({ title = '文章标题' }) => title,
  },
  4: { back: header, icons: headerIcons.qq, left: 20, right: [{ fromEdge: 120 }, { fromEdge: 240 }] },
};

/** The bar at the top of an article, in the style of a site. Its left end leads back out of the article. */
export class ArticleHeader extends LSprite {
  /** Takes the tap that leaves the article. */
  readonly backArea = new LSprite();
  /** How far it reaches down, with all that's on it, in screen pixels. */
  readonly fullHeight: number;

  constructor(article: ArticleExpression) {
    super();
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const style = STYLES[article.topStyle ?? 1];
    if (style) this._show(style, article);
    const { width, height } = BACK_AREA;
    this.backArea.resizeWidthHeight(width * scale, height * scale);
    this.backArea.mouseEnable = true;
    this.addChild(this.backArea);
    this.fullHeight = Math.max(height, style?.back.h ?? 0) * scale;
  }

  private _show({ back, icons, left, right, text, isTextCentred }: HeaderStyle, article: ArticleExpression) {
    const { BASE_RATIO_SCALE: scale, SCREEN_WIDTH } = WindowStatic;
    stretchBack(this, back);
    const top = down((back.h - ICON_SIZE) / 2);
    const addIcon = (src: typeof back, x: number) => {
      const icon = atlasPicture(src);
      icon.x = x;
      icon.y = top;
      this.addChild(icon);
      return icon;
    };
    addIcon(icons.left, across(left));
    if (text) {
      const label = this._write(text(article), back.h);
      const beside = (2 * left + ICON_SIZE) * scale;
      label.x = (isTextCentred ? (SCREEN_WIDTH - label.width) / 2 : beside) / SCREEN_WIDTH;
    }
    icons.right.forEach((src, at) => {
      const place = right[at];
      const x = typeof place === 'number' ? place : 1 - across(place.fromEdge);
      addIcon(src, x).alpha = ICON_STRENGTH;
    });
  }

  /** One line; what has no room between the icons is cut off. */
  private _write(text: string, barHeight: number): LAdaptText {
    const { BASE_RATIO_SCALE: scale, SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    const label = new LAdaptText(text, INK, TEXT_SIZE * scale, false);
    label.convertEffectText(SCREEN_WIDTH - BESIDE_TEXT * scale);
    label.showAllText();
    label.y = (barHeight * scale - label.height) / 2 / SCREEN_HEIGHT;
    this.addChild(label);
    return label;
  }
}
