/** The first tag of a drawing, with what it says of the whole. */
export const DRAWING_HEAD = /<svg\b[^>]*>/;

export interface Size {
  width: number;
  height: number;
}

const attributeOf = (head: string, name: string) =>
  new RegExp(`\\s${name}\\s*=\\s*["']([^"']*)["']`, 'i').exec(head)?.[1].trim();

/** Pixels; shares of the page that shows a drawing aren't any. */
const pixelsIn = (text = '') => (/^[\d.]+(px)?$/.test(text) ? Number.parseFloat(text) : 0);

/** How large a drawing is by its width and height, or else by its `viewBox`. */
export function sizeOf(drawing: string): Size | undefined {
  const [head = ''] = DRAWING_HEAD.exec(drawing) ?? [];
  const [width, height] = ['width', 'height'].map(side => pixelsIn(attributeOf(head, side)));
  if (width && height) return { width, height };
  const [, , across, down] = (attributeOf(head, 'viewBox') ?? '').split(/[\s,]+/).map(Number);
  if (!(across && down)) return undefined;
  if (width) return { width, height: (width * down) / across };
  return height ? { width: (height * across) / down, height } : { width: across, height: down };
}

/** How large a drawing is in its own units, in which its parts are told. */
export function unitsOf(drawing: string): Size | undefined {
  const [head = ''] = DRAWING_HEAD.exec(drawing) ?? [];
  const [, , width, height] = (attributeOf(head, 'viewBox') ?? '').split(/[\s,]+/).map(Number);
  return width && height ? { width, height } : sizeOf(drawing);
}

/** A drawing needs no pixels of its own for each size: the numbers at its head are enough. */
export function resized(drawing: string, share = 1): string {
  const size = sizeOf(drawing);
  if (!size) return drawing;
  return drawing.replace(DRAWING_HEAD, head => {
    const { width, height } = size;
    // Without it a smaller drawing would only be cut off.
    const view = attributeOf(head, 'viewBox') ? '' : ` viewBox="0 0 ${width} ${height}"`;
    const sides = ` width="${Math.round(width * share)}" height="${Math.round(height * share)}"`;
    return head
      .replace(/\s(width|height)\s*=\s*("[^"]*"|'[^']*')/gi, '')
      .replace('<svg', `<svg${sides}${view}`);
  });
}
