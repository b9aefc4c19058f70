/*
 * Pairs each part's name with a size and a paint, and has `packSheet` lay them all out in one
 * picture when the module loads. The result holds the PNG and the table of frames that belongs to
 * it.
 */
import { type Context, type Paint, upright } from './draw';
import { type Drawing, packSheet } from './menu/sheet';
import { card, DUSK, DUSK_EDGE, EDGE, NIGHT, PAPER } from './skin/paper';

const paper: Paint = (context, width, height) => card(context, width, height, PAPER, EDGE);
const night: Paint = (context, width, height) => card(context, width, height, DUSK, DUSK_EDGE);

/**
 * Covers the whole area from the part's own corner; the colours are handed on to `upright` in
 * their order.
 */
function rounded(
  context: Context,
  width: number,
  height: number,
  radius: number,
  ...colours: string[]
): void {
  context.fillStyle = upright(context, height, ...colours);
  context.beginPath();
  context.roundRect(0, 0, width, height, radius);
  context.fill();
}

const amber: Paint = (context, width, height) =>
  rounded(context, width, height, height / 2, '#d98f3b', '#bb6d28');

/** Parts of the cards on which roles are introduced, by the names that the player asks for. */
const parts: Record<string, Drawing> = {
  小卡片: [850, 230, night],
  卡片蒙层: [
    12,
    12,
    (context, width, height) => {
      context.fillStyle = 'rgba(12, 16, 30, 0.62)';
      context.fillRect(0, 0, width, height);
    },
  ],
  '0-1底图': [940, 1540, night],
  '1-0姓名': [350, 104, (context, width, height) => rounded(context, width, height, 30, NIGHT, '#1f2a4a')],
  '1-1一句话': [
    420,
    140,
    (context, width, height) => rounded(context, width, height, 30, '#d98f3b', '#bb6d28'),
  ],
  '1-2长简介底': [800, 720, paper],
  '2-1 查看故事按钮': [400, 122, amber],
  '2-1关闭按钮': [
    220,
    122,
    (context, width, height) => rounded(context, width, height, 61, '#3a4a78', '#2c3a60'),
  ],
};

/**
 * No part may be wider than the sheet's 1024: a new row wouldn't help it, and its right side would
 * be lost.
 */
export const roleCard = packSheet('atlas.png', parts);
