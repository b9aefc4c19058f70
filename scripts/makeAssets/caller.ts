import { disc, picture, upright } from './draw';

/** Who calls when a story names nobody: head and shoulders without a face. */
export const caller = picture(510, 510, (context, width, height) => {
  context.fillStyle = upright(context, height, '#f1eef8', '#c3c0d6');
  disc(context, width / 2, height * 0.4, width * 0.17);
  context.fill();
  context.beginPath();
  context.ellipse(width / 2, height, width * 0.36, height * 0.36, 0, 0, Math.PI * 2);
  context.fill();
});
