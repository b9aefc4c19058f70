/** "#ff8000" as numbers from 0 to 255; eight digits give the alpha as a fourth one. */
export function get16To10Color(colour = '#000000'): number[] {
  const digits = colour.replace('#', '').match(/..?/g) ?? [];
  const numbers = digits.map(pair => Number.parseInt(pair, 16));
  if (numbers.length < 3) numbers.push(255);
  return numbers;
}

/** The sum of red, green and blue from which on a colour is light. */
const LIGHT = 384;

/** Takes "#ff8000", or red, green and blue from 0 to 255. */
export function isLight(colour: string | readonly number[]): boolean {
  const [red, green, blue] = typeof colour === 'string' ? get16To10Color(colour) : colour;
  return red + green + blue >= LIGHT;
}
