/*
 * Draws the pieces of an ending's card and describes where each of them goes. While the
 * description is built, each atlas.add asks for a piece by its size and painter, and the result
 * becomes a src; the file of the atlas is therefore read only afterwards, through a function.
 * Painters count from the corner of their own piece, the description from the sky's position. The
 * round portrait is a picture of its own, outside the atlas.
 */
import type { EndingDescription, TextLayout } from '../../../src/engine/corePack/ending/base/endingLayout';
import {
  at,
  type Context,
  chance,
  disc,
  drawHills,
  glow,
  type Paint,
  picture,
  pill,
  TURN,
  upright,
} from '../draw';
import { sparkle } from '../shapes';
import { Atlas } from './Atlas';
import { card, DUSK_EDGE, EDGE, GLOW, MOODS, PAPER, SMALL_SIZE, TEXT_SIZE, WHITE } from './paper';

/*
 * The card with which an ending is shared: a night sky in a paper frame. What friends get is the sky alone, so everything
 * that they are to see stands on it.
 */

const PALE = '#c9d3ee';
/**
 * The function line sets a text's y 0.625 of its size above the given middle. At 56 that is 35
 * pixels, so the chapter's name, with its middle at y + 170, gets y + 135.
 */
const HEADING_SIZE = 56;

/** The sky; it's what the card's picture shows. */
const SKY = { x: 90, y: 56, w: 900, h: 1530 };
/** Of the paper around it. */
const RIM = 26;
/**
 * The paper ends at 56 + 1530 + 26 = 1612, which leaves 28 pixels above the buttons. They stand on
 * either side of 540, the sky's middle, from 100 to 520 and from 560 to 980, so a greater width
 * lets them grow outwards.
 */
const BUTTON = { y: 1640, w: 420, h: 132 };

const atlas = new Atlas(1024, 1477);

function sky(context: Context, width: number, height: number): void {
  context.fillStyle = upright(context, height, '#141b38', '#263358', '#4d4668');
  context.fillRect(0, 0, width, height);
  // The order matters: each range has a larger top and a darker colour than the one before, and is
  // painted over it.
  for (const hills of [
    { top: 0.72, wave: 0.02, colour: '#2b3760' },
    { top: 0.79, wave: 0.016, colour: '#212c50' },
    { top: 0.87, wave: 0.01, colour: '#182139' },
  ]) {
    // The start hangs on top, with 28.8, 31.6 and 34.8 for the three, so moving a range also
    // changes where its waves begin.
    drawHills(context, width, height, hills, { from: hills.top * 40, turns: 0.8, step: 5 });
  }
}

/** A moon with its stars. */
function moon(context: Context, width: number, height: number): void {
  // The glow comes first, so that the disc lies over it. Both stand at fixed pixels that suit a
  // piece 900 wide: the disc reaches from 774 to 850.
  glow(context, 812, 84, 140, 'rgba(255, 231, 184, 0.26)', 'rgba(255, 231, 184, 0)');
  context.fillStyle = GLOW[0];
  disc(context, 812, 84, 38);
  context.fill();
  // They keep to the edges, where nothing is written.
  const random = chance(7);
  // Each star takes four numbers in a fixed order: distance from the side, size, opacity, height.
  // One more call in between would shift all that follow.
  for (let i = 0; i < 22; i++) {
    const x = random() * 64;
    const size = 2 + random() * 3;
    context.fillStyle = `rgba(255, 246, 220, ${0.3 + random() * 0.5})`;
    const paint = () => sparkle(context);
    // Odd stars stand at the left, even ones at the right. Numbers 0, 5, 10, 15 and 20 are three
    // times as large as their size says.
    at(context, i % 2 ? x : width - x, random() * height, paint, 0, size * (i % 5 ? 1 : 3));
  }
}

/** A ribbon with a notch at its end. */
function ribbon(context: Context, width: number, height: number): void {
  context.fillStyle = upright(context, height, '#d98f3b', '#bb6d28');
  context.beginPath();
  // On an empty path the first lineTo only sets the start, and fill closes the outline by itself.
  // At 216 by 76 pixels the notch reaches in to 196, 38.
  for (const [x, y] of [
    [0, 0],
    [width, 0],
    [width - 20, height / 2],
    [width, height],
    [0, height],
  ])
    context.lineTo(x, y);
  context.fill();
}

/**
 * Makes a painter for one flat colour. A piece of 12 pixels is enough, as it looks the same
 * however far it's stretched.
 */
const plain =
  (colour: string): Paint =>
  (context, width, height) => {
    context.fillStyle = colour;
    context.fillRect(0, 0, width, height);
  };

/** Stands for readers who have brought no picture. */
function portrait(context: Context, width: number, height: number): void {
  disc(context, width / 2, height / 2, width / 2);
  // All that follows is cut to the round, so the ground can be a plain rectangle and the shoulders
  // may run over the lower edge.
  context.clip();
  context.fillStyle = upright(context, height, ...MOODS[1]);
  context.fillRect(0, 0, width, height);
  context.fillStyle = PAPER[0];
  disc(context, width / 2, height * 0.4, width * 0.18);
  context.fill();
  context.beginPath();
  // At 160 pixels the head ends at 64 + 28.8 = 92.8 and the shoulders begin at 156.8 - 54.4 =
  // 102.4; the ground shows between them.
  context.ellipse(width / 2, height * 0.98, width * 0.34, height * 0.34, 0, 0, TURN);
  context.fill();
}

/**
 * PNG keeps the corners outside the round transparent.
 */
export const reader = picture(160, 160, portrait, 'png');

/** A line of text by the height of its middle; the card puts the parts of a line side by side. */
const line = (
  middle: number,
  textSize: number,
  textColor: string,
  text = '',
): TextLayout & { center: number } => ({
  common_type: 2,
  text,
  textColor,
  textSize,
  center: 0,
  y: middle - textSize * 0.625,
});

/**
 * Both states have the same size, so the button keeps its outline when they change. With "as
 * const" common_type stays the literal 0 instead of widening to number.
 */
const button = (x: number, text: string, colours: string[], pressed: string[]) =>
  ({
    common_type: 0,
    x,
    y: BUTTON.y,
    choose_src: atlas.add(BUTTON.w, BUTTON.h, pill(...colours)),
    no_choose_src: atlas.add(BUTTON.w, BUTTON.h, pill(...pressed)),
    text: { text, fontSize: TEXT_SIZE, fontColor: WHITE },
  }) as const;

const { x, y, w, h } = SKY;

/**
 * Offsets from y run down the sky and have to stay within its 1530 pixels: the screenshot takes
 * 304 to 1094, the QR code 1238 to 1448, and the last line has its middle at 1484. The ribbon and
 * its text move together: 336 plus half of 76 is the text's 374.
 */
export const endingLook: EndingDescription = {
  QRCode: {
    veil: {
      common_type: 1,
      src: atlas.add(12, 12, plain('rgba(10, 12, 24, 0.83)')),
      sizeGrid: [4, 4, 4, 4],
      percentWidth: 100,
      percentHeight: 100,
    },
    paper: {
      common_type: 1,
      x: x - RIM,
      y: y - RIM,
      src: atlas.add(140, 140, (context, width, height) => card(context, width, height, PAPER, EDGE)),
      sizeGrid: [60, 60, 60, 60],
      width: w + 2 * RIM,
      height: h + 2 * RIM,
    },
    main: {
      common_type: 3,
      // Soft enough to be drawn at half its size.
      bg: {
        common_type: 1,
        x,
        y,
        src: atlas.add(w / 2, h / 2, sky),
        sizeGrid: [1, 1, 1, 1],
        width: w,
        height: h,
      },
      decorate: { common_type: 1, x, y, src: atlas.add(w, 300, moon) },
      fromWorkLabel: line(y + 74, SMALL_SIZE, PALE, '来自'),
      // Both names end before the moon.
      fromWorkName: { ...line(y + 74, TEXT_SIZE, WHITE), width: 540, height: 70 },
      finishEndingLabel: line(y + 170, SMALL_SIZE, PALE, '达成结局'),
      roleHeaderImgBg: { common_type: 1 },
      roleHeaderImg: { common_type: 1, y: y + 120, width: 100, height: 100 },
      chapterName: { ...line(y + 170, HEADING_SIZE, GLOW[1]), width: 570, height: 90 },
      chapterSynopsis: line(y + 252, SMALL_SIZE, WHITE),
      screenShotBg: { common_type: 1, src: atlas.add(12, 12, plain(PAPER[0])) },
      screenShot: { common_type: 1, y: y + 304, width: 780, height: 790 },
      endingTypeLabel: { common_type: 1, y: y + 336, src: atlas.add(216, 76, ribbon) },
      endingTypeText: line(y + 374, SMALL_SIZE, WHITE),
      userHeaderBg: {
        common_type: 1,
        src: atlas.add(104, 104, (context, width, height) => {
          // Four pixels wider than the reader's picture, which leaves a rim of 2 when both share a
          // middle.
          context.fillStyle = DUSK_EDGE;
          disc(context, width / 2, height / 2, width / 2);
          context.fill();
        }),
      },
      userHeaderImg: { common_type: 1, width: 100, height: 100 },
      endingProgressLabel: line(y + 1166, SMALL_SIZE, PALE, '已发现结局'),
      endingProgressNum: line(y + 1166, HEADING_SIZE, GLOW[1], '1+'),
      QRCodeImg: { common_type: 1, x: 540 - 105, y: y + 1238, width: 210, height: 210 },
      invitation: line(y + 1484, SMALL_SIZE, PALE, '扫一扫，走进这个故事'),
    },
    shareBtn: button(540 + 20, '分享', ['#d98f3b', '#bb6d28'], ['#bb6d28', '#a35c1f']),
    cancelBtn: button(540 - 20 - BUTTON.w, '返回', ['#3a4a78', '#2c3a60'], ['#2c3a60', '#232d50']),
  },
};
export const endingAtlas = () => atlas.file;
