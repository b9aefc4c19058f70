import { chance } from './draw';

/*
 * Drawings of works, written as SVG: colours of the palette, few shapes, whole numbers.
 */

/** A drawing with its size in pixels. */
export const drawing = (width: number, height: number, title: string, ...parts: string[]): string => `\
<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
  <title>${title}</title>
  ${parts.join('\n  ')}
</svg>
`;

export const path = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`;

/** A round-ended line. */
export const line = (d: string, colour: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;

export const ellipse = (cx: number, cy: number, rx: number, ry: number, fill: string, more = '') =>
  `<ellipse cx="${cx}" cy="${cy}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`;

export const disc = (cx: number, cy: number, r: number, fill: string, more = '') =>
  ellipse(cx, cy, r, r, fill, more);

export const rect = (x: number, y: number, w: number, h: number, fill: string, rx = 0) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${rx}" fill="${fill}"/>`;

export const group = (transform: string, ...parts: string[]) =>
  `<g transform="${transform}">${parts.join('')}</g>`;

/** Colours from the top to the bottom, evenly spread; used as `url(#id)`. */
export const upright = (id: string, ...colours: string[]) => {
  const stops = colours.map(
    (colour, at) => `<stop offset="${at / (colours.length - 1)}" stop-color="${colour}"/>`,
  );
  return `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1">${stops.join('')}</linearGradient>`;
};

/** A glow that fades to nothing at its edge. */
export const glow = (id: string, colour: string, opacity: number) =>
  `<radialGradient id="${id}"><stop offset="0" stop-color="${colour}" stop-opacity="${opacity}"/>` +
  `<stop offset=".45" stop-color="${colour}" stop-opacity="${opacity * 0.36}"/>` +
  `<stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient>`;

export const defs = (...parts: string[]) => `<defs>${parts.join('')}</defs>`;

/** Draws something at many places; `size` is from 0 to 1. */
export function scatter(
  seed: number,
  count: number,
  width: number,
  height: number,
  draw: (x: number, y: number, size: number) => string,
): string[] {
  const random = chance(seed);
  return Array.from({ length: count }, () =>
    draw(Math.round(random() * width), Math.round(random() * height), random()),
  );
}
