/** What a text's layout asks of the letters it is set in, a system font's or those of a bitmap font. */
export interface Typeface {
  /** Pixels from the top of the tallest character to the foot of the deepest. */
  readonly height: number;
  /** Pixels from line to line where the text sets no line height. */
  readonly lineHeight: number;
  /** How far a character, with all marks that combine with it, moves the pen. */
  widthOf(character: string): number;
}
