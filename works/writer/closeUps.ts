import { DRAWING_HEAD } from './drawings';

/** A part of a drawing, in the drawing's own units. Its height follows from what it's for. */
export type Part = readonly [x: number, y: number, width: number];

/** What is seen of a figure where there is no room for the whole. */
export interface CloseUps {
  /** Head and shoulders, for frames and calls. */
  bust?: Part;
  /** The face, for chats, picture books and articles, on a ground of this colour. */
  face?: Part;
  ground?: string;
}

/** What is seen of a figure that stands like most, 810 × 1800 with its eyes at about 720, unless it says otherwise. */
const STANDING = { width: 810, height: 1800, bust: [75, 330, 660], face: [195, 480, 420] } as const;

/** The same of a portrait, which is a bust itself. */
const PORTRAIT = { width: 456, height: 660, face: [48, 130, 360] } as const;

/** None for a picture of other proportions: that is a face itself. */
export function usualCloseUps({ width, height }: { width: number; height: number }): CloseUps {
  const usual = [STANDING, PORTRAIT].find(
    each => Math.abs((height * each.width) / width - each.height) <= each.height / 10,
  );
  if (!usual) return {};
  const scale = width / usual.width;
  const part = ([x, y, wide]: Part): Part => [x * scale, y * scale, wide * scale];
  return { face: part(usual.face), ...('bust' in usual && { bust: part(usual.bust) }) };
}

/** Pixels of each, and the round of their corners: a bust stands in a frame, with its head free. */
export const SHAPES = {
  bust: { w: 456, h: 660, outline: 'M0 0H456V608q0 52-52 52H52q-52 0-52-52z' },
  face: { w: 240, h: 240, outline: 'M40 0H200q40 0 40 40V200q0 40-40 40H40q-40 0-40-40V40q0-40 40-40z' },
};

export type CloseUp = keyof typeof SHAPES;

/** Which one players take for the sizes that they ask for. */
export const closeUpOf: Readonly<Record<string, CloseUp>> = { f: 'face', s: 'face', m: 'bust' };

/** The part of a drawing as a drawing of its own. */
export function drawCloseUp(drawing: string, kind: CloseUp, { ground = 'none', ...parts }: CloseUps): string {
  const { w, h, outline } = SHAPES[kind];
  const [x, y, width] = parts[kind]!;
  const view = `<svg width="${w}" height="${h}" viewBox="${x} ${y} ${width} ${(width * h) / w}">`;
  const back = kind === 'face' ? `<rect width="${w}" height="${h}" fill="${ground}"/>` : '';
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}" viewBox="0 0 ${w} ${h}">`,
    `<defs><clipPath id="close-up"><path d="${outline}"/></clipPath></defs>`,
    `<g clip-path="url(#close-up)">${back}${drawing.replace(DRAWING_HEAD, view)}</g></svg>`,
  ].join('');
}
