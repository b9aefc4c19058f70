/** Edge of a square, in pixels. */
const SQUARE = 4;
/** Of 255: less than this nobody sees, such as letters that lie half a pixel higher. */
const FAINT = 28;

/** What one takes in of a picture at a glance: the mean colours of its small squares. */
export class Glance {
  private readonly _colours: Float32Array;

  constructor(pixels: Buffer, width: number) {
    const [columns, rows] = [Math.ceil(width / SQUARE), Math.ceil(pixels.length / 4 / width / SQUARE)];
    this._colours = new Float32Array(columns * rows * 3);
    for (let at = 0; at < pixels.length; at += 4) {
      const [x, y] = [(at / 4) % width, Math.floor(at / 4 / width)];
      const square = (Math.floor(y / SQUARE) * columns + Math.floor(x / SQUARE)) * 3;
      for (let colour = 0; colour < 3; colour++) {
        this._colours[square + colour] += pixels[at + colour] / SQUARE ** 2;
      }
    }
  }

  get size(): number {
    return this._colours.length;
  }

  /** The places that look different. */
  changesFrom({ _colours: before }: Glance): number[] {
    const changes = new Set<number>();
    this._colours.forEach((colour, at) => {
      if (Math.abs(colour - before[at]) > FAINT) changes.add(Math.floor(at / 3));
    });
    return [...changes];
  }
}
