import { BitmapFont } from '../display/BitmapFont';
import { OContainer } from '../display/OContainer';
import { styleText } from '../display/OText';
import { rt } from '../runtime/globals';
import { type HostColor, type HostElement, host } from '../runtime/host';

/** Of the font's height. */
const LINE_SPACING = 1.5;
/** For fonts without a space. */
const SPACE_WIDTH = 6;

/** A text in the work's font, with the outline or shadow that the work gives its texts. */
export function bitmapText(text: string, color: HostColor): HostElement {
  const { effectStyle, effectColor } = rt.tv.data.System;
  const element = BitmapFont.getInstance().findBitmapTxt(text, color);
  styleText({ element }, effectStyle, effectColor);
  return element;
}

/** Some characters that were written at once. */
interface Letter {
  readonly element: HostElement;
  text: string;
  color: HostColor;
  /** Pixels; measured when something follows, for most lines end with what is written at once. */
  width: number | undefined;
}

/**
 * Writes a text on the screen from left to right, as far as its author goes before a line break. The host's texts are
 * kept from line to line: writing one more character makes nothing new.
 */
export class Letters {
  readonly view = new OContainer();
  private readonly _letters: Letter[] = [];
  private _count = 0;
  private _last: Letter | undefined;
  private _x = 0;
  private _y = 0;

  write(text: string, color: HostColor): void {
    this._passLast();
    const letter = this._letters[this._count] ?? this._add(text, color);
    this._count++;
    this._last = letter;
    const { element } = letter;
    if (letter.text !== text) {
      letter.text = text;
      letter.width = undefined;
      host.SAL_resetElement(element, text);
    }
    if (letter.color !== color) {
      letter.color = color;
      host.SAL_setTextColor(element, color);
    }
    host.SAL_setPosition(element, Math.trunc(this._x), this._y);
    host.SAL_setElementVisible(element, true);
  }

  /** Moves on behind what was written last. */
  private _passLast(): void {
    const last = this._last;
    if (!last) return;
    last.width ??= host.SAL_getElementWidth(last.element);
    this._x += last.width;
    this._last = undefined;
  }

  private _add(text: string, color: HostColor): Letter {
    const element = bitmapText(text, color);
    host.SAL_addElement(this.view.element, element);
    const letter = { element, text, color, width: undefined };
    this._letters.push(letter);
    return letter;
  }

  space(): void {
    this._passLast();
    this._x += BitmapFont.getInstance().blankSpaceW || SPACE_WIDTH;
  }

  breakLine(): void {
    this._last = undefined;
    this._x = 0;
    this._y += Math.floor(BitmapFont.getInstance().fontHeight * LINE_SPACING);
  }

  /** Ready for another text. */
  clear(): void {
    for (let at = 0; at < this._count; at++) {
      host.SAL_setElementVisible(this._letters[at].element, false);
    }
    this._count = 0;
    this._x = 0;
    this._y = 0;
    this._last = undefined;
  }
}
