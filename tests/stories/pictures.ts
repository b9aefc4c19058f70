import type { MaterialKind } from '../../works/writer/Material';
import type { Work } from '../../works/writer/Work';

const SIZES: Partial<Record<MaterialKind, [width: number, height: number]>> = {
  bgImg: [1200, 1800],
  fgImg: [1080, 1920],
  cg: [1080, 1600],
  roleImg: [810, 1800],
};

/** Each picture has its own colour, and shows where it was moved to, turned or mirrored. */
export function picturesOf(work: Work): Record<string, string> {
  const files: Record<string, string> = {};
  for (const material of work.materials) {
    const size = SIZES[material.kind];
    for (const name of size ? material.files : []) files[material.publishedName(name)] = drawing(name, size!);
  }
  return files;
}

function drawing(name: string, [width, height]: [number, number]): string {
  const hue = [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 360, 7);
  const half = `width="${width / 2}" height="${height / 2}"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <rect width="${width}" height="${height}" fill="hsl(${hue},70%,50%)" fill-opacity="0.8"/>
    <rect ${half} fill="hsl(${hue},70%,30%)"/>
  </svg>`;
}
