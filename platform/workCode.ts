/*
 * The code that phones read off a picture, in one size that holds every address of the platform: 33 by 33 squares, with
 * room for 78 letters and a fifth as much for damage.
 */

const SIZE = 33;
const DATA_BYTES = 80;
const CHECK_BYTES = 20;
/** Two bytes less: the kind and length of what follows. */
const MOST_LETTERS = 78;
/** Tells readers the kind of correction and of pattern, from the top left corner's side on. */
const FORMAT = [1, 1, 1, 0, 1, 1, 1, 1, 1, 0, 0, 0, 1, 0, 0];
/** Light around the code, without which no phone finds it. */
const MARGIN = 4;

type Squares = (boolean | undefined)[][];

/** The code of a text as a picture, dark on a white tile. */
export function codePicture(text: string): string {
  const bytes = new TextEncoder().encode(text);
  if (bytes.length > MOST_LETTERS) throw new Error(`"${text}" is too long for a code`);
  const data = withLength(bytes);
  const squares = paint([...data, ...checkBytes(data)]);
  const dark = squares.flatMap((row, y) =>
    row.flatMap((isDark, x) => (isDark ? [`M${x + MARGIN} ${y + MARGIN}h1v1h-1z`] : [])),
  );
  const side = SIZE + 2 * MARGIN;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${side * 8}" height="${side * 8}" viewBox="0 0 ${side} ${side}">` +
    `<rect width="${side}" height="${side}" rx="3" fill="#fff"/>` +
    `<path d="${dark.join('')}" fill="#141b38" shape-rendering="crispEdges"/></svg>`
  );
}

/** Half bytes: the kind (letters), the length, the text, an end; what is left is filled up. */
function withLength(bytes: Uint8Array): number[] {
  const halves = [4, bytes.length >> 4, bytes.length & 15];
  for (const byte of bytes) halves.push(byte >> 4, byte & 15);
  halves.push(0);
  const data: number[] = [];
  for (let at = 0; at < halves.length; at += 2) data.push((halves[at] << 4) | halves[at + 1]);
  for (let filler = 0xec; data.length < DATA_BYTES; filler ^= 0xec ^ 0x11) data.push(filler);
  return data;
}

/** Multiplies in the field of 256 numbers in which the check bytes are worked out. */
function times(a: number, b: number): number {
  let product = 0;
  for (let bit = 7; bit >= 0; bit--) {
    product = (product << 1) ^ ((product >> 7) * 0x11d);
    if ((b >> bit) & 1) product ^= a;
  }
  return product;
}

/** What is left of the data, taken as a polynomial, after a division: with it readers mend what they can't see. */
function checkBytes(data: readonly number[]): number[] {
  let divisor = [1];
  for (let i = 0, root = 1; i < CHECK_BYTES; i++, root = times(root, 2)) {
    const shifted = [0, ...divisor.map(factor => times(factor, root))];
    divisor = shifted.map((factor, at) => factor ^ (divisor[at] ?? 0));
  }
  const rest = [...data, ...new Array<number>(CHECK_BYTES).fill(0)];
  for (let at = 0; at < data.length; at++) {
    const lead = rest[at];
    for (const [i, factor] of divisor.entries()) rest[at + i] ^= times(factor, lead);
  }
  return rest.slice(data.length);
}

function paint(bytes: readonly number[]): Squares {
  const squares: Squares = Array.from({ length: SIZE }, () => new Array(SIZE).fill(undefined));
  const last = SIZE - 1;
  for (let i = 8; i < SIZE - 8; i++) squares[6][i] = squares[i][6] = i % 2 === 0;
  for (const [x, y] of [
    [3, 3],
    [last - 3, 3],
    [3, last - 3],
  ])
    rings(squares, x, y, 4);
  rings(squares, last - 6, last - 6, 2);
  for (const [at, bit] of FORMAT.entries()) {
    const isDark = bit === 1;
    // Once around the top left corner, past the dotted lines, and once at the two others.
    if (at < 8) squares[8][at < 6 ? at : at + 1] = isDark;
    else squares[at < 9 ? 7 : 14 - at][8] = isDark;
    if (at < 7) squares[last - at][8] = isDark;
    else squares[8][SIZE - 15 + at] = isDark;
  }
  squares[SIZE - 8][8] = true;
  fill(squares, bytes);
  return squares;
}

/** Squares in each other; the fourth ring is light and may lie outside. */
function rings(squares: Squares, middleX: number, middleY: number, reach: number): void {
  for (let y = -reach; y <= reach; y++) {
    for (let x = -reach; x <= reach; x++) {
      const row = squares[middleY + y];
      if (!row || middleX + x < 0 || middleX + x >= SIZE) continue;
      const ring = Math.max(Math.abs(x), Math.abs(y));
      row[middleX + x] = reach === 2 ? ring !== 1 : ring !== 2 && ring !== 4;
    }
  }
}

/** Two columns at a time from the right, up and down in turn. Every other square is turned over. */
function fill(squares: Squares, bytes: readonly number[]): void {
  let bit = 0;
  let isUpwards = true;
  for (let right = SIZE - 1; right > 0; right -= 2) {
    if (right === 6) right--;
    for (let i = 0; i < SIZE; i++) {
      const y = isUpwards ? SIZE - 1 - i : i;
      for (const x of [right, right - 1]) {
        if (squares[y][x] !== undefined) continue;
        const isSet = ((bytes[bit >> 3] ?? 0) >> (7 - (bit & 7))) & 1;
        squares[y][x] = Boolean(isSet) !== ((x + y) % 2 === 0);
        bit++;
      }
    }
    isUpwards = !isUpwards;
  }
}
