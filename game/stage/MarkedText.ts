import { rt } from '../runtime/globals';

/** Codes that came in with a value, and now stand in the text as their author wrote them. */
const WRITTEN_CODE = /\\[ktvcx]\[.*\]/s;
/** All that is written as it stands, up to the next space or mark. */
const WORD = /[^ \u00c8-\u00d3]+/y;
const HIDDEN = '□';

/** What is still to be written of a line: characters, and marks that tell how. */
export class MarkedText {
  private _text = '';
  private _at = 0;

  get isEmpty(): boolean {
    return this._at >= this._text.length;
  }

  /** Takes a text with its codes as marks. */
  set(text: string): void {
    this._at = 0;
    this._text = WRITTEN_CODE.test(text) ? rt.utils.TextAnalysis(rt.utils.madeString(text)) : text;
  }

  clear(): void {
    this._text = '';
    this._at = 0;
  }

  /** The next character or mark. */
  take(): string {
    // Emoji are two units long, and one character.
    const character = String.fromCodePoint(this._text.codePointAt(this._at) ?? 0);
    this._at += character.length;
    return character;
  }

  /** What comes behind the last character. */
  get next(): string | undefined {
    return this._text[this._at];
  }

  /** The rest of the word that the last character belongs to. */
  takeWord(): string {
    WORD.lastIndex = this._at;
    const [word] = WORD.exec(this._text) ?? [''];
    this._at += word.length;
    return word;
  }

  /** What stands in brackets behind a mark. */
  takeArgument(): string {
    const open = this._text.indexOf('[', this._at);
    const close = this._text.indexOf(']', this._at);
    if (open !== this._at || close < 0) return '';
    this._at = close + 1;
    return this._text.slice(open + 1, close).replaceAll(' ', '');
  }

  /** Puts a value in, to be written next. */
  insert(text: string | number): void {
    this.set(text + this._text.slice(this._at));
  }

  hide(count: number): void {
    const hidden = Math.max(0, count || 0);
    this._at += hidden;
    this.insert(HIDDEN.repeat(hidden));
  }
}
