/** The colours that the pictures of the snowy night share. */
export const INK = '#33202a';
export const WOOD = '#7c4c39';
export const DARK_WOOD = '#4d3128';
export const PAPER = '#fbf2dc';
export const GREEN = '#2f6b58';
export const DARK_GREEN = '#1d4a3b';
export const RED = '#b0392f';
export const GOLD = '#e6b878';
export const BLUSH = '#f2a07a';

/** A drawing with its size in pixels. */
export const drawing = (width: number, height: number, title: string, ...parts: string[]): string => `\
<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
  <title>${title}</title>
  ${parts.join('\n  ')}
</svg>
`;

/**
 * The text in more goes into the tag as it stands, so it has to be complete attributes, such as
 * opacity=".5".
 */
export const path = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`;

/** A round-ended line. */
export const line = (d: string, colour: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;

export const ellipse = (cx: number, cy: number, rx: number, ry: number, fill: string, more = '') =>
  `<ellipse cx="${cx}" cy="${cy}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`;

/**
 * Equal radii make the ellipse round, so the element in the file is an ellipse, not a circle.
 */
export const disc = (cx: number, cy: number, r: number, fill: string, more = '') =>
  ellipse(cx, cy, r, r, fill, more);

/**
 * The last argument is the corner radius, not further attributes as in the other shapes. Without
 * ry, SVG uses rx for both directions.
 */
export const rect = (x: number, y: number, w: number, h: number, fill: string, rx = 0) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${rx}" fill="${fill}"/>`;

/**
 * Takes strings only; a list has to be spread or joined first. Several transforms in one text
 * apply from right to left.
 */
export const group = (transform: string, ...parts: string[]) =>
  `<g transform="${transform}">${parts.join('')}</g>`;

/** Colours from the top to the bottom, evenly spread; used as `url(#id)`. */
export const upright = (id: string, ...colours: string[]) => {
  // Dividing by the last index puts three colours at 0, 0.5 and 1. At least two are needed, as a
  // single one would give 0 / 0.
  const stops = colours.map(
    (colour, at) => `<stop offset="${at / (colours.length - 1)}" stop-color="${colour}"/>`,
  );
  // The coordinates are fractions of the filled shape, so the same gradient stretches to the
  // height of whatever uses it.
  return `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1">${stops.join('')}</linearGradient>`;
};

/** A glow that fades to nothing at its edge. */
export const glow = (id: string, colour: string, opacity: number) =>
  `<radialGradient id="${id}"><stop offset="0" stop-color="${colour}" stop-opacity="${opacity}"/>` +
  `<stop offset=".45" stop-color="${colour}" stop-opacity="${opacity * 0.36}"/>` +
  `<stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient>`;

export const defs = (...parts: string[]) => `<defs>${parts.join('')}</defs>`;
