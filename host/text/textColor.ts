import type { HostColor, TextStyle } from '../HostApi';

const BLACK = '#000000';
const HEX = /^#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i;

/** A colour as a canvas takes it; black for what is none, since a canvas would go on with the colour before. */
export function toCss(color: TextStyle['color']): string {
  if (!color) return BLACK;
  if (typeof color === 'string') return HEX.test(color) ? color : BLACK;
  const [red, green, blue, alpha = 255] = 'red' in color ? channelsOf(color) : color;
  return `rgba(${red},${green},${blue},${alpha / 255})`;
}

/** Without the alpha. */
export function toTint({ red, green, blue }: HostColor): number {
  return (red << 16) | (green << 8) | blue;
}

function channelsOf({ red, green, blue, alpha }: HostColor): readonly number[] {
  return [red, green, blue, alpha];
}
