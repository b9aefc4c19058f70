/** One character of a laid-out text; an emoji is one, with all that is joined to it. */
export interface CharacterRecord {
  text: string;
  /** Left edge of the character and top edge of its line, as fractions of the screen. */
  x: number;
  y: number;
  lineNum: number;
  /** Whether the character before stands on another line. */
  isNewLine: boolean;
  /** Pixels, as are the other sizes and the width. */
  fontSize: number;
  /** The text's own size. */
  originFontSize: number;
  /** The largest size on the line. */
  maxFontSize: number;
  isUsedEffectFontSize: boolean;
  /** Red, green, blue and perhaps alpha, 0 to 255. */
  color: number[];
  /** The text's own colour. */
  originColor: number[];
  isUsedEffectColor: boolean;
  width: number;
  fontWeight: string;
  fontStyle: string;
  /** Whether the text around is slanted. */
  italic: boolean;
  hasUnderline: boolean;
  /** Whether the character belongs to a term, and to which; -1 for none. */
  isEntry: boolean;
  entryIndex: number;
  isLastEntry: boolean;
  /** Letter spacing after this character. */
  fontSpace: number;
}

/** A place where the text stops: for a time, or until the reader taps. */
export interface PauseRecord {
  text?: undefined;
  lineNum: number;
  /** Milliseconds. */
  textWait?: number;
  block?: boolean;
}

export type TextRecord = CharacterRecord | PauseRecord;

export function isCharacter(record: TextRecord | undefined): record is CharacterRecord {
  return Boolean(record?.text);
}
