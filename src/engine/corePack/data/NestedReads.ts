/** Reads that one read may lead on to. */
const MOST_READS = 300;

/**
 * Counts the reads within one read: values refer to others, and keys hold the values of others. Where one leads to
 * itself, that would go on for ever.
 */
export class NestedReads {
  private _depth = 0;
  private _left = 0;

  /** False when there were too many; else `end` has to follow. */
  begin(): boolean {
    if (this._depth === 0) this._left = MOST_READS;
    if (--this._left < 0) return false;
    this._depth++;
    return true;
  }

  end(): void {
    this._depth--;
  }
}
