/** Characters that values bring into a text on the screen: more than anybody reads at once. */
const MOST_SHOWN = 10_000;

/**
 * The room that a text has for its values. Those may hold codes for further values, and one that names itself twice
 * would double with each round.
 */
export class TextRoom {
  constructor(
    /** Hears once that there was too little room. */
    private readonly _tell: () => void,
    /** Characters. */
    private _left = MOST_SHOWN,
  ) {}

  /** As much of a value as there is room for. */
  take(value: string): string {
    const taken = value.slice(0, this._left);
    if (taken.length < value.length) this._tell();
    this._left -= taken.length;
    return taken;
  }
}
