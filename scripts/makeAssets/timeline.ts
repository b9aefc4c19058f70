import { type Context, picture } from './draw';
import { drawLines, TOUCH } from './menu/common';

/** The colour of the frames around earlier moments. */
const FRAME = '#1b2340';

/** Closes the timeline. It stands on the narrow panel, and the free room around it takes taps too. */
function close(context: Context, width: number, height: number): void {
  const reach = 13;
  drawLines(context, width / 2, height / 2, [
    [
      [-reach, -reach],
      [reach, reach],
    ],
    [
      [reach, -reach],
      [-reach, reach],
    ],
  ]);
}

/** Leads from a frame down to its point. */
function arrow(context: Context, width: number, height: number): void {
  context.fillStyle = FRAME;
  context.beginPath();
  context.moveTo(0, 0);
  context.lineTo(width, 0);
  context.lineTo(width / 2, height);
  context.fill();
}

/** The pictures of the way that the reader has come, by their files. */
export const timeline = {
  'img/close.png': picture(TOUCH, TOUCH, close, 'png'),
  'img/arrow.png': picture(48, 24, arrow, 'png'),
};
