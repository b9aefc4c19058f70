const SHIFTS = [
  [7, 12, 17, 22],
  [5, 9, 14, 20],
  [4, 11, 16, 23],
  [6, 10, 15, 21],
];
const SINES = Array.from({ length: 64 }, (_, i) => Math.floor(Math.abs(Math.sin(i + 1)) * 2 ** 32));
const START = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476];

/**
 * The MD5 digest of a text in lower-case hexadecimal digits: all 32 of them for 32 bits given as a number or a
 * text, else the middle 16. Servers compare digests of ASCII texts, where each character is one byte.
 */
export function MD5(text: string, bit?: number | string): string {
  const words = paddedWords(bytesOf(text));
  const state = [...START];
  for (let block = 0; block < words.length; block += 16) digestBlock(state, words, block);
  const digits = state.map(hexadecimal).join('');
  return String(bit) === '32' ? digits : digits.slice(8, 24);
}

/** One byte for each character below 256, two for the others. */
function bytesOf(text: string): number[] {
  const bytes: number[] = [];
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i);
    if (unit > 255) bytes.push(unit >> 8);
    bytes.push(unit & 255);
  }
  return bytes;
}

function paddedWords(bytes: number[]): Uint32Array {
  const words = new Uint32Array((((bytes.length + 8) >> 6) + 1) * 16);
  bytes.forEach((byte, i) => {
    words[i >> 2] |= byte << ((i % 4) * 8);
  });
  words[bytes.length >> 2] |= 0x80 << ((bytes.length % 4) * 8);
  words[words.length - 2] = bytes.length * 8;
  words[words.length - 1] = Math.floor(bytes.length / 2 ** 29);
  return words;
}

function digestBlock(state: number[], words: Uint32Array, block: number): void {
  let [a, b, c, d] = state;
  for (let step = 0; step < 64; step++) {
    const round = step >> 4;
    const [mixed, word] = mix(round, step, b, c, d);
    const sum = (a + mixed + SINES[step] + words[block + word]) | 0;
    const shift = SHIFTS[round][step % 4];
    a = d;
    d = c;
    c = b;
    b = (b + ((sum << shift) | (sum >>> (32 - shift)))) | 0;
  }
  [a, b, c, d].forEach((value, i) => {
    state[i] = (state[i] + value) | 0;
  });
}

/** The round's function of three state words, and which word of the block the step takes. */
function mix(round: number, step: number, b: number, c: number, d: number): [mixed: number, word: number] {
  if (round === 0) return [(b & c) | (~b & d), step];
  if (round === 1) return [(d & b) | (~d & c), (5 * step + 1) % 16];
  if (round === 2) return [b ^ c ^ d, (3 * step + 5) % 16];
  return [c ^ (b | ~d), (7 * step) % 16];
}

/** Eight digits, lowest byte first. */
function hexadecimal(word: number): string {
  return [0, 8, 16, 24].map(shift => ((word >>> shift) & 255).toString(16).padStart(2, '0')).join('');
}
