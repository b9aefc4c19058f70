/** Decides what comes next in what is made up; the same for the same seed. */
export class Chance {
  private _state: number;
  private _lines = 0;

  constructor(readonly seed: number) {
    this._state = seed;
  }

  /** A whole number below the limit. */
  below(limit: number): number {
    // A counter whose bits are mixed well: stories of neighbouring seeds have nothing in common.
    this._state = (this._state + 0x9e3779b9) | 0;
    let mixed = Math.imul(this._state ^ (this._state >>> 16), 0x21f0aaad);
    mixed = Math.imul(mixed ^ (mixed >>> 15), 0x735a2d97);
    return ((mixed ^ (mixed >>> 15)) >>> 0) % limit;
  }

  /** True once in so many times. */
  once(times: number): boolean {
    return this.below(times) === 0;
  }

  oneOf<T>(choices: readonly T[]): T {
    return choices[this.below(choices.length)];
  }

  /** A text that the story has nowhere else. */
  newText(): string {
    return `'${++this._lines}.'`;
  }
}
