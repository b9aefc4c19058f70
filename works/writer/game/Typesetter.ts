import { StoryCode } from '../../../codec/StoryCode';
import { breakLines } from '../breakLines';
import { sizeOf } from '../pictures';
import type { Caption, GameEvent } from './event';
import { cellOf, type FontSettings, letteringOf, letterWidths } from './font';
import type { Game } from './Game';
import type { ButtonStyle } from './records';

/** Where a line has its text, its face, its boxes and its way over the screen. */
const [TEXT, FACE, PLACE, HAS_BOX, EXTRA, ROLL, VOICE] = [2, 3, 5, 7, 16, 17, 18];
/** The field of a line's own name plate. */
const PLATE = 4;
const NO_BOXES = '0,|0,0,0|0,0,0|0,0,0|0,|0,0,0';

/** Codes take no room, and values about as much as these. */
const NUMBER = /\\[vx]\[[^\]]*\]/gi;
const STRING = /\\t\[[^\]]*\]/gi;
const CODE = /\\(?:[a-z]\[[^\]]*\]|[.|>=])/gi;
const COLOUR = /\\c\[[^\]]*\]/gi;
/** What is to be seen of a text. */
export const shownIn = (text: string) =>
  text.replace(NUMBER, '000').replace(STRING, '国国国').replace(CODE, '');

/** Players write a line so much below the last one, as a part of the font's height. */
const LINE_SPACING = 1.5;
/** Free on both sides of a button's text, and of a name; pixels of games whose shorter side has 720. */
const MARGIN = 20;
/** Pixels between two options. */
const GAP = 10;

/** Breaks what a work says to its boxes and buttons, with the letters of its font. */
export class Typesetter {
  private readonly _font: string;
  private readonly _widthOfLetter: (letter: string) => number;
  /** Pixels of a line. */
  private readonly _height: number;
  private readonly _sizes = new Map<string, { width: number; height: number }>();

  constructor(
    private readonly _game: Game,
    settings: FontSettings,
  ) {
    const { font, size } = letteringOf(_game, settings);
    this._font = font;
    this._widthOfLetter = letterWidths(font, size);
    this._height = cellOf(size);
  }

  set = (events: readonly GameEvent[]): GameEvent[] =>
    events.flatMap(event => {
      if (event.code === StoryCode.LINE) return this._setLine(event);
      return event.captions ? [this._setOptions(event, event.captions)] : [event];
    });

  /** A name beside something else. */
  caption(text: string, width: number) {
    const { drawings, look } = this._game;
    const margin = drawings.px(MARGIN);
    const lines = this._break(text, width - 2 * margin);
    const colour = `rgb(${look.uiColour.slice(0, 3)})`;
    return { lines, font: this._font, colour, lineHeight: this._height, width, margin };
  }

  /** How many options have room on the screen. */
  get mostOptions(): number {
    const { height } = this._sizeOf(`Graphics/Button/${this._game.look.option.normal}`);
    return Math.floor((this._game.height + GAP) / (height + GAP));
  }

  /** Whether an option stands on its button. */
  fits(title: string, style = this._game.look.option): boolean {
    const lines = this._onButton(title, style).split('\\n').length;
    return lines * this._height <= this._sizeOf(`Graphics/Button/${style.normal}`).height;
  }

  private _widthOf = (text: string) =>
    [...shownIn(text)].reduce((width, letter) => width + this._widthOfLetter(letter), 0);

  private _break = (text: string, room: number) =>
    room > 0 ? breakLines(text.replaceAll('\\n', '\n'), room, this._widthOf) : [text];

  // Lines

  /** Whether the whole of what somebody says can be seen. What is longer than its box goes on after a tap. */
  hasRoom({ argv }: GameEvent): boolean {
    if (!argv[TEXT] || argv[ROLL]) return true;
    const { lines, box, most } = this._layOut(argv);
    if (argv[HAS_BOX] === '1') return most > 0 || box.height === 0;
    const { height, look } = this._game;
    const { y: edge } = look.box.place;
    const [, at] = (argv[EXTRA] ?? '').split('|').map(field => field.split(',').map(Number));
    const usual = [edge, (height - box.height) / 2, height - edge - box.height][Number(argv[PLACE])];
    const top = at?.[0] === 1 ? at[2] : usual;
    return lines.length <= this._linesIn(height - top - look.box.text.y);
  }

  private _linesIn = (height: number) =>
    Math.floor((height - this._height) / Math.floor(this._height * LINE_SPACING)) + 1;

  private _layOut(argv: readonly string[]) {
    const { look } = this._game;
    const [picture] = (argv[EXTRA] ?? '').split('|');
    const box = this._sizeOf(`Graphics/UI/${picture.split(',')[1] || look.box.picture}`);
    const isBesideFace = look.box.face === 'half-body' && argv[FACE];
    const face = isBesideFace ? this._sizeOf(`Graphics/Face/${argv[FACE]}`).width : 0;
    const lines = this._break(argv[TEXT], box.width - 2 * look.box.text.x - face);
    return { lines, box, most: this._linesIn(box.height - look.box.text.y) };
  }

  private _setLine(line: GameEvent): GameEvent[] {
    const { argv } = line;
    if (!argv[TEXT] || argv[ROLL]) return [line];
    const { lines, most } = this._layOut(argv);
    const isOnePage = argv[HAS_BOX] !== '1' || most < 1 || lines.length <= most;
    return pagesOf(lines, isOnePage ? lines.length : most).map((text, page) => {
      const own = [...argv];
      own[TEXT] = text;
      if (page > 0 && own[VOICE]) own[VOICE] = '';
      return { ...line, argv: this._withPlate(own) };
    });
  }

  /** Names that are too long for the plain plate get a wider one. */
  private _withPlate(argv: string[]): string[] {
    const { look, drawings } = this._game;
    const [name] = argv;
    const plate = look.box.name.picture;
    const width = this._widthOf(name) + 2 * drawings.px(MARGIN);
    const fits = !name || width <= this._sizeOf(`Graphics/UI/${plate}`).width;
    if (fits || plate !== drawings.namePlate()) return argv;
    const fields = (argv[EXTRA] || NO_BOXES).split('|');
    if (fields[PLATE].startsWith('1')) return argv;
    fields[PLATE] = `1,${drawings.namePlate(width)}`;
    const own = Array.from({ length: Math.max(argv.length, VOICE + 1) }, (_, at) => argv[at] ?? '');
    own[EXTRA] = fields.join('|');
    return own;
  }

  // Options

  private _setOptions(choice: GameEvent, captions: readonly Caption[]): GameEvent {
    const argv = [...choice.argv];
    for (const { at, style } of captions)
      argv[at] = this._onButton(argv[at], style ?? this._game.look.option);
    return { ...choice, argv };
  }

  private _onButton(text: string, { normal }: ButtonStyle): string {
    const { width } = this._sizeOf(`Graphics/Button/${normal}`);
    const lines = this._break(text, width - 2 * this._game.drawings.px(MARGIN));
    return lines.join('\\n');
  }

  private _sizeOf(path: string): { width: number; height: number } {
    const known = this._sizes.get(path);
    if (known) return known;
    const content = this._game.find(path);
    const { width, height } = content ? sizeOf(content) : { width: 0, height: 0 };
    this._sizes.set(path, { width, height });
    return { width, height };
  }
}

/** A text that is too high for its box goes on after a tap, in the colour that it had. */
function pagesOf(lines: readonly string[], most: number): string[] {
  const pages: string[] = [];
  let colour = '';
  for (let at = 0; at < lines.length; at += most) {
    const text = lines.slice(at, at + most).join('\\n');
    pages.push(colour + text);
    colour = text.match(COLOUR)?.at(-1) ?? colour;
  }
  return pages;
}
