import { at, type Context, picture } from './draw';
import { AMBER, EDGE, PAPER } from './skin/paper';

/** Cells of the sheet, which go down its columns. */
const CELL = { width: 170, height: 204 };
const SIDE = 10;
const CELLS = SIDE * SIDE;
/** Pages that are turned until the sheet begins again. */
const PAGES = 2;

const HALF = 66;
const HEIGHT = 84;

/** Half of a book, from its spine; it gets narrower while it turns, and lifts its outer edge. */
function page(context: Context, width: number, lift = 0): void {
  context.fillStyle = PAPER[0];
  context.strokeStyle = EDGE;
  context.lineWidth = 2;
  context.beginPath();
  context.moveTo(0, 0);
  context.quadraticCurveTo(width * 0.5, -12 - lift, width, -lift);
  context.lineTo(width, HEIGHT - lift);
  context.quadraticCurveTo(width * 0.5, HEIGHT - 12 - lift, 0, HEIGHT);
  context.closePath();
  context.fill();
  context.stroke();
}

function book(context: Context, part: number): void {
  context.fillStyle = AMBER;
  context.beginPath();
  context.roundRect(-HALF - 7, 6, 2 * HALF + 14, HEIGHT + 3, 8);
  context.fill();
  for (const side of [-1, 1]) page(context, side * HALF);
  const turned = (1 - Math.cos(part * Math.PI)) / 2;
  page(context, HALF * Math.cos(turned * Math.PI), 22 * Math.sin(turned * Math.PI));
}

/** A book whose pages turn until the work is there. */
export const loadingSheet = picture(CELL.width * SIDE, CELL.height * SIDE, context => {
  for (let cell = 0; cell < CELLS; cell++) {
    const x = Math.floor(cell / SIDE) * CELL.width + CELL.width / 2;
    const y = (cell % SIDE) * CELL.height + (CELL.height - HEIGHT) / 2;
    at(context, x, y, () => book(context, ((cell * PAGES) / CELLS) % 1));
  }
});
