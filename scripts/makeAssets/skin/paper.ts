import { type Context, upright } from '../draw';

/*
 * What all modes are drawn from: warm paper for what is said, night blue for what is thought or told beside it, amber
 * for what the reader does.
 */

export const INK = '#3a2f45';
/** Beside or below something more important. */
export const PALE_INK = '#675b6e';
export const PAPER = ['#fffaf0', '#f8eedd'];
export const EDGE = '#dcc39b';
export const NIGHT = '#2c3a60';
export const DUSK = ['#304069', '#232d50'];
export const DUSK_EDGE = '#6f82b5';
export const AMBER = '#e9a24a';
export const GLOW = ['#ffe7b8', '#ffd48e'];
export const WHITE = '#ffffff';

/** The two sizes of text. */
export const TEXT_SIZE = 44;
export const SMALL_SIZE = 38;

/** The upper edge of the buttons along the foot of the screen. */
export const BUTTONS_TOP = 1794;
/** What is read ends here, above the buttons. */
export const READ_TO = BUTTONS_TOP - 18;

/** Grounds behind a head, by the group of the mood: even, glad, upset, moved. */
export const MOODS = [
  ['#8fa3cf', '#5c6ea3'],
  ['#f3c276', '#d98a46'],
  ['#d98c84', '#a5525c'],
  ['#8cc0b0', '#4c8579'],
];

/** Room for the shadow around a card, in pixels of the atlas. */
export const MARGIN = 14;

/** A card with a shadow and a fine line along its edge. */
export function card(
  context: Context,
  width: number,
  height: number,
  colours: string[],
  edge: string,
  radius = 34,
): void {
  const [w, h] = [width - 2 * MARGIN, height - 2 * MARGIN];
  context.shadowColor = 'rgba(18, 14, 34, 0.42)';
  context.shadowBlur = 12;
  context.shadowOffsetY = 4;
  context.fillStyle = upright(context, height, ...colours);
  context.beginPath();
  context.roundRect(MARGIN, MARGIN - 2, w, h, radius);
  context.fill();
  context.shadowColor = 'transparent';
  context.strokeStyle = edge;
  context.lineWidth = 3;
  context.beginPath();
  context.roundRect(MARGIN + 8, MARGIN + 6, w - 16, h - 16, radius - 8);
  context.stroke();
}

/** A smaller one without the line, close to what it lies on. */
export function plainCard(
  context: Context,
  width: number,
  height: number,
  colour: string,
  radius: number,
): void {
  context.shadowColor = 'rgba(18, 14, 34, 0.4)';
  context.shadowBlur = 8;
  context.shadowOffsetY = 3;
  context.fillStyle = colour;
  context.beginPath();
  context.roundRect(8, 6, width - 16, height - 18, radius);
  context.fill();
}

/** A paper frame around the ground of a mood; heads look out of it. */
export function portraitFrame(context: Context, width: number, height: number, colours: string[]): void {
  plainCard(context, width, height, '#fffaf0', 34);
  context.shadowColor = 'transparent';
  context.fillStyle = upright(context, height, ...colours);
  context.beginPath();
  context.roundRect(16, 14, width - 32, height - 34, 27);
  context.fill();
}
