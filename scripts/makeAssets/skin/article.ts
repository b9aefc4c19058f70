import {
  barBacks,
  footerPictures,
  headerIcons,
} from '../../../src/engine/corePack/core/ArticleCore/articleAtlas';
import type { AtlasRect } from '../../../src/engine/corePack/file/UIData';
import { at, type Context, disc, type Paint, picture, TURN } from '../draw';
import { heartPath, type Shape, starPath } from '../shapes';
import { Atlas } from './Atlas';
import { bandTimes } from './bands';
import { optionsAbove, optionsOn, optionTimes } from './options';
import { INK } from './paper';

/*
 * The page of a post: white paper, and bars with fine line icons that differ from site to site.
 */

const PAGE = '#fffdf8';
const FOOTER = '#f5eee1';
const LINE = '#cfc4b2';
const FIELD = '#ffffff';

// Icons, drawn around their middle with a pen of one width

const STROKE = 5;

/** A line through points, and perhaps back to its start. */
function line(context: Context, points: number[][], isClosed = false): void {
  context.beginPath();
  for (const [x, y] of points) context.lineTo(x, y);
  if (isClosed) context.closePath();
  context.stroke();
}

const back: Paint = context => {
  line(context, [
    [10, -24],
    [-14, 0],
    [10, 24],
  ]);
};

const cross: Paint = context => {
  line(context, [
    [-20, -20],
    [20, 20],
  ]);
  line(context, [
    [20, -20],
    [-20, 20],
  ]);
};

const more: Paint = context => {
  for (const x of [-22, 0, 22]) {
    disc(context, x, 0, 5);
    context.fill();
  }
};

const search: Paint = context => {
  disc(context, -4, -4, 19);
  context.stroke();
  line(context, [
    [10, 10],
    [23, 23],
  ]);
};

const share: Paint = context => {
  context.beginPath();
  context.moveTo(-24, 20);
  context.quadraticCurveTo(-20, -8, 8, -8);
  context.lineTo(8, -22);
  context.lineTo(26, 0);
  context.lineTo(8, 20);
  context.lineTo(8, 7);
  context.quadraticCurveTo(-12, 6, -24, 20);
  context.closePath();
  context.stroke();
};

const comment: Paint = context => {
  context.beginPath();
  context.arc(0, -2, 23, TURN * 0.36, TURN * 1.26);
  context.lineTo(-17, 25);
  context.closePath();
  context.stroke();
};

/** Shapes are about 2 across. */
const outline =
  (path: Shape, size: number): Paint =>
  context => {
    at(context, 0, 0, () => path(context), 0, size);
    context.stroke();
  };

const like = outline(heartPath, 25);
const keep = outline(starPath(5, 0.5), 27);

const pencil: Paint = context => {
  at(
    context,
    0,
    0,
    () => {
      context.beginPath();
      context.roundRect(-6, -24, 12, 36, 2);
      context.stroke();
      line(context, [
        [-6, 12],
        [0, 24],
        [6, 12],
      ]);
    },
    TURN / 8,
  );
};

const up: Paint = context => {
  line(
    context,
    [
      [-15, 10],
      [0, -13],
      [15, 10],
    ],
    true,
  );
};

// What they stand on

/** A field to write or to tap in, with an icon at its left. */
const field =
  (icon: Paint): Paint =>
  (context, width, height) => {
    context.fillStyle = FIELD;
    context.beginPath();
    context.roundRect(0, 10, width, height - 20, (height - 20) / 2);
    context.fill();
    at(context, 56, height / 2, () => icon(context, width, height), 0, 0.85);
  };

/** Icons that share a strip. */
const strip =
  (...icons: Paint[]): Paint =>
  (context, width, height) => {
    for (const [i, icon] of icons.entries()) {
      at(context, (width * (i + 0.5)) / icons.length, height / 2, () => icon(context, width, height));
    }
  };

const plain =
  (colour: string): Paint =>
  (context, width, height) => {
    context.fillStyle = colour;
    context.fillRect(0, 0, width, height);
  };

/** The upmost pixels of a back aren't stretched: they are its edge. */
const edged: Paint = (context, width, height) => {
  plain(FOOTER)(context, width, height);
  context.fillStyle = LINE;
  context.fillRect(0, 0, width, 1);
};

const { weibo, weixin, zhihu, qq } = headerIcons;
const parts: [AtlasRect, Paint][] = [
  [barBacks.tallHeader, plain(PAGE)],
  [barBacks.footer, edged],
  [weibo.left, strip(back)],
  [weibo.right[0], strip(more)],
  [weixin.left, strip(cross)],
  [weixin.right[0], strip(more)],
  [zhihu.left, strip(back)],
  [zhihu.right[0], strip(search)],
  [qq.left, strip(back)],
  [qq.right[0], strip(more)],
  [qq.right[1], strip(search)],
  [footerPictures.weibo[0], field(pencil)],
  [footerPictures.weibo[1], strip(share, comment, like)],
  [footerPictures.zhihu[0], field(up)],
  [footerPictures.zhihu[1], strip(keep, comment, like)],
  ...footerPictures.qq.map((region, i): [AtlasRect, Paint] => [
    region,
    strip([like, comment, keep, share][i]),
  ]),
];

function bars(context: Context): void {
  for (const [{ x, y, w, h }, paint] of parts) {
    at(context, x, y, () => {
      context.strokeStyle = INK;
      context.fillStyle = INK;
      context.lineWidth = STROKE;
      context.lineCap = 'round';
      context.lineJoin = 'round';
      paint(context, w, h);
    });
  }
}

/** Pictures of the mode, by their files. */
export const articlePictures = {
  'pictures/article/atlas.png': picture(1014, 462, bars, 'png'),
  'pictures/article/back.png': picture(8, 8, plain(PAGE), 'png'),
};

const atlas = new Atlas(1770, 300);

/** The description of the mode, of which only choices are read; the player adds the path of the picture. */
export const articleLook = {
  animation: { ...bandTimes, ...optionTimes },
  // Few stand above the footer, the others are scrolled: the post is read above them.
  diff_text: { ...optionsOn(atlas), viewport: optionsAbove(1626, 4) },
};
export const articleAtlas = () => atlas.file;
