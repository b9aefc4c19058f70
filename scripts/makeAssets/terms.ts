import { type Context, disc, picture } from './draw';
import { sparkle } from './shapes';

const INK = '#35415f';
const TERM_BLUE = 'rgb(75, 133, 255)';

/** What of the card lies beyond the left edge of the screen when it rests. */
const CARD_HIDDEN = 105;

/** The round mark in the picture of the close button. */
const CLOSE = { left: 22, size: 88 };

/** A small star behind a term, as footnotes have. */
function mark(context: Context): void {
  context.translate(5.5, 6);
  context.scale(5.5, 6);
  context.fillStyle = TERM_BLUE;
  sparkle(context);
}

/** A dark ribbon that comes in from the left; white text stands on it. */
function card(context: Context, width: number, height: number): void {
  context.shadowColor = 'rgba(10, 16, 36, 0.45)';
  context.shadowBlur = 14;
  context.shadowOffsetY = 4;
  context.fillStyle = '#2c3a60';
  context.beginPath();
  context.roundRect(-30, 12, width + 14, height - 30, 26);
  context.fill();
  context.shadowColor = 'transparent';
  context.fillStyle = '#8fb2ff';
  context.beginPath();
  context.roundRect(CARD_HIDDEN + 18, 48, 6, height - 102, 3);
  context.fill();
}

/** Its middle stretches: 15 pixels on every side stay as they are. */
function panel(context: Context, width: number, height: number): void {
  context.fillStyle = '#fbfaf6';
  context.strokeStyle = '#c9d3ea';
  context.lineWidth = 2;
  context.beginPath();
  context.roundRect(1, 1, width - 2, height - 2, 14);
  context.fill();
  context.stroke();
}

/** Stands in the panel's upper right corner; the free room around it takes taps too. */
function close(context: Context): void {
  context.translate(CLOSE.left, 0);
  context.fillStyle = '#e6ebf7';
  disc(context, CLOSE.size / 2, CLOSE.size / 2, CLOSE.size / 2 - 2);
  context.fill();
  context.strokeStyle = INK;
  context.lineWidth = 6;
  context.lineCap = 'round';
  const [from, to] = [CLOSE.size * 0.34, CLOSE.size * 0.66];
  context.beginPath();
  context.moveTo(from, from);
  context.lineTo(to, to);
  context.moveTo(to, from);
  context.lineTo(from, to);
  context.stroke();
}

function shade(context: Context, width: number, height: number): void {
  context.fillStyle = 'rgba(12, 16, 30, 0.62)';
  context.fillRect(0, 0, width, height);
}

/** The pictures of the glossary, by their files. */
export const terms = {
  'term/mark.png': picture(12, 12, mark, 'png'),
  'term/card.png': picture(740, 242, card, 'png'),
  'term/panel.png': picture(60, 60, panel, 'png'),
  'term/close.png': picture(146, 156, close, 'png'),
  'term/mask-back.png': picture(40, 40, shade, 'png'),
};
