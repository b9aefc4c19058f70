import { createId } from '../utils/codec';

/** Holds the story still from its creation until it's given back. */
export class ParseGameView {
  /** Those that aren't given back yet. */
  private static readonly _open: ParseGameView[] = [];

  readonly id = createId();
  private readonly _made = new Error();

  /** Where it was made, for whoever looks for the one that was forgotten; written out only for him. */
  get stack(): string | undefined {
    return this._made.stack;
  }

  static parseGameView(): ParseGameView {
    const pause = new ParseGameView();
    ParseGameView._open.push(pause);
    return pause;
  }

  /** Takes anything; what doesn't hold the story changes nothing. */
  static resumeGameView(pause: unknown): void {
    const at = ParseGameView._open.indexOf(pause as ParseGameView);
    if (at >= 0) ParseGameView._open.splice(at, 1);
  }

  /** Nobody holds the next story. */
  static releaseAll(): void {
    ParseGameView._open.length = 0;
  }

  /** Whether the story is held. */
  static checkParseGame(): boolean {
    return ParseGameView._open.length > 0;
  }
}
