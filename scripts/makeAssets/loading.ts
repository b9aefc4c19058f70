import { AMBER, EDGE, PAPER } from './skin/paper';
import { defs, drawing, group, line, rect } from './svg';

/** Cells of the sheet, which go down its columns. */
const CELL = { width: 170, height: 204 };
const SIDE = 10;
const CELLS = SIDE * SIDE;
/** Pages that are turned until the sheet begins again. */
const PAGES = 2;

const HALF = 66;
const HEIGHT = 84;

/** Half of a book, from its spine; it gets narrower while it turns, and lifts its outer edge. */
function page(width: number, lift = 0): string {
  const [x, middle, top] = [width, width / 2, -lift].map(value => Math.round(value * 10) / 10);
  const edge = `M0 0Q${middle} ${top - 12} ${x} ${top}V${HEIGHT + top}Q${middle} ${HEIGHT + top - 12} 0 ${HEIGHT}z`;
  return `<path d="${edge}"/>`;
}

const book = [
  rect(-HALF - 7, 6, 2 * HALF + 14, HEIGHT + 3, AMBER, 8),
  page(-HALF),
  page(HALF),
  line(`M0 0V${HEIGHT}`, EDGE, 2),
];

function cell(at: number): string {
  const x = Math.floor(at / SIDE) * CELL.width + CELL.width / 2;
  const y = (at % SIDE) * CELL.height + (CELL.height - HEIGHT) / 2;
  const turned = (1 - Math.cos((((at * PAGES) / CELLS) % 1) * Math.PI)) / 2;
  const turning = page(HALF * Math.cos(turned * Math.PI), 22 * Math.sin(turned * Math.PI));
  return group(`translate(${x} ${y})`, '<use href="#book"/>', turning);
}

/** A book whose pages turn until the work is there. As lines and colours it weighs next to nothing. */
export const loadingSheet = Buffer.from(
  drawing(
    CELL.width * SIDE,
    CELL.height * SIDE,
    'A book whose pages turn',
    defs(`<g id="book">${book.join('')}</g>`),
    `<g fill="${PAPER[0]}" stroke="${EDGE}" stroke-width="2">`,
    ...Array.from({ length: CELLS }, (_, at) => cell(at)),
    '</g>',
  ),
);
