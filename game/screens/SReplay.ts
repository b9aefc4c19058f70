import { BitmapFont } from '../display/BitmapFont';
import { OSlideContainer } from '../display/OSlideContainer';
import { OText } from '../display/OText';
import { measureText } from '../runtime/files';
import { rt } from '../runtime/globals';
import { SystemScreen } from './SystemScreen';

const LEVEL = 6000;

/** Line breaks as authors write them, and what the message box draws by. */
const CODES = /\\n|\\N|[\u00c9-\u00cb]\[[\d,]*\]|[\u00cc-\u00cf]/g;
/** Marks of line breaks, and what stands on both sides. */
const BREAKS = /([^\u00c8]?)\u00c8+(?=(.?))/gsu;
/** Scripts that have no blanks between words, and their punctuation. */
const UNPARTED =
  /[\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}\p{scx=Thai}\p{scx=Lao}\p{scx=Khmer}\p{scx=Myanmar}\uff00-\uffef]/u;
/** Quotes and dashes alone don't tell the script. */
const TELLING = /[\p{L}\p{N}!-~]/u;

/** The lines that the reader has read, open at the newest. */
export class SReplay extends SystemScreen {
  readonly kind = 'SReplay';
  private _list: OSlideContainer | undefined;

  constructor(fadeFps = 0) {
    super(LEVEL, fadeFps);
    rt.gLoadAssets?.prepare(this, 'SReplay');
  }

  init(): void {
    const { backimage, viewport, closeButton } = rt.tv.data.System.Replay;
    this._addGround(backimage);
    const list = new OSlideContainer(viewport.width, viewport.height);
    this._list = list;
    this.addChild(list);
    list.setPosition(viewport.x, viewport.y);
    const lines = rt.tv.system.replay.replay.flatMap(line =>
      wrapped(inOneLine(line.replace(CODES, '')), viewport.width),
    );
    const end = this._write(lines, list);
    list.touchScrollBar(0, Math.min(0, viewport.height - end));
    this._addButton(closeButton, () => this.dispose());
    this._fadeIn();
  }

  /** Answers where the last line ends. */
  private _write(lines: string[], list: OSlideContainer): number {
    const { FontSize, effectStyle, effectColor } = rt.tv.data.System;
    let y = 0;
    for (const line of lines) {
      const text = new OText(line, true, FontSize);
      text.setTextStyle(effectStyle, effectColor);
      text.setPosition(0, y);
      list.addChild(text);
      y += text.height;
    }
    return y;
  }

  override update(): void {
    this._list?.update();
  }
}

/** The words of a text on both sides of a line break stay apart. */
function inOneLine(text: string): string {
  return text.replace(
    BREAKS,
    (_, before: string, after: string) => before + (arePartedWords(before, after) ? ' ' : ''),
  );
}

function arePartedWords(before: string, after: string): boolean {
  const sides = before + after;
  return before !== '' && after !== '' && TELLING.test(sides) && !UNPARTED.test(sides) && !/\s/.test(sides);
}

/** Cuts a line into pieces that aren't wider than so many pixels. */
function wrapped(line: string, room: number): string[] {
  const pieces = [''];
  let width = 0;
  for (const character of line) {
    const own = widthOf(character);
    if (pieces.at(-1) && width + own > room) {
      pieces.push('');
      width = 0;
    }
    pieces.push(pieces.pop() + character);
    width += own;
  }
  return pieces;
}

/** A work without a font has its letters in the host's own. */
const widthOf = (character: string): number =>
  BitmapFont.getInstance().getTextWidth(character) || measureText(character)[0];
