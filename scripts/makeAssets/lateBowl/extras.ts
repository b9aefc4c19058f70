/*
 * Paints three goods around an origin of their own and hands them to goods, which makes the
 * finished pictures. The photograph works differently: it cuts a piece out of a picture that the
 * caller has already painted and puts a cat on top.
 */
import type { Canvas } from '@napi-rs/canvas';
import type { Context } from '../draw';
import { goods } from './interface';
import { box, ellipse, fill, line, sheet, shine } from './paint';
import { CREAM, DARK_WOOD, INK, LAMP, RED, WOOD } from './palette';

/*
 * Small pictures: what the notebook sells, and a photograph in the chat.
 */

const stool = (context: Context) => {
  // Both legs come from one drawing, with side as the sign of x; a pale block stands under each
  // foot.
  for (const side of [-1, 1]) {
    line(context, `M${side * 20}-30L${side * 36} 34`, DARK_WOOD, 10);
    box(context, side * 38 - 13, 34, 26, 24, '#e9c184', 3);
  }
  line(context, 'M-28 8H28', DARK_WOOD, 7);
  ellipse(context, 0, -34, 50, 14, WOOD);
  ellipse(context, 0, -38, 42, 9, '#c98a58');
};

const jar = (context: Context) => {
  fill(context, 'M-44-30Q-56 4-46 50Q0 66 46 50Q56 4 44-30z', '#8a4a34');
  for (const [x, y] of [
    [-22, 8],
    [2, -4],
    [24, 12],
    [-6, 26],
    [18, 36],
    [-26, 36],
  ])
    ellipse(context, x, y, 12, 11, '#f0cf9a');
  box(context, -50, -52, 100, 26, RED, 8);
  line(context, 'M-42 0Q-46 20-40 42', '#ffffff66', 6);
};

const bunch = (context: Context) => {
  for (const lean of [-26, -12, 2, 16, 30]) {
    // The stalks meet near the foot, where only a quarter of the lean is left: 30 at the top is
    // 7.5 below. Leans that divide by four, -12 and 16, get the lighter green.
    line(context, `M${lean * 0.25} 40L${lean} -56`, lean % 4 ? '#4f9a52' : '#77b964', 10);
    line(context, `M${lean * 0.25} 40l${-lean * 0.1} 18`, CREAM, 11);
  }
  line(context, 'M-16 10H18', RED, 9);
};

export const goodsPictures = (): Record<string, Canvas> => ({
  'goods-blocks': goods(stool),
  'goods-garlic': goods(jar),
  'goods-bunch': goods(bunch),
});

/** She is at home, and the cat has found its place. */
export const homePhoto = (openCase: Canvas): Canvas =>
  sheet(400, 300, context => {
    // The piece of 620 by 465 has the same proportions as the photograph of 400 by 300, so nothing
    // is stretched.
    context.drawImage(openCase, 240, 90, 620, 465, 0, 0, 400, 300);
    context.save();
    context.translate(196, 176);
    ellipse(context, 0, 12, 92, 54, '#00000044');
    ellipse(context, 0, 0, 90, 52, '#e89a4e');
    line(context, 'M60 30Q20 62-44 44', '#e89a4e', 24);
    for (const x of [-20, 8, 36]) line(context, `M${x}-44q10 20 4 40`, '#b9692f', 9);
    fill(context, 'M-104-16L-100-58-76-42H-52L-32-60-26-18Q-34 18-66 18T-104-16z', '#f0a659');
    for (const x of [-82, -50]) line(context, `M${x - 7}-14q7 7 14 0`, INK, 5);
    ellipse(context, -66, -4, 5, 4, RED);
    context.restore();
    // Comes last, so that the light falls on the cat too.
    shine(context, 320, 20, 300, LAMP, 0.5);
  });
