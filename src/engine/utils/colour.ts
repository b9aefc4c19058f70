/** "#ff8000" as numbers from 0 to 255; eight digits give the alpha as a fourth one. */
export function get16To10Color(colour = '#000000'): number[] {
  const digits = colour.replace('#', '').match(/..?/g) ?? [];
  const numbers = digits.map(pair => Number.parseInt(pair, 16));
  if (numbers.length < 3) numbers.push(255);
  return numbers;
}
