import { StoryCode, TOLD_ON_STAGE } from '../../../codec/StoryCode';
import { noteLine } from '../authorsLine';
import type { ByteWriter } from './ByteWriter';
import { event, frames, type GameEvent } from './event';
import type { ButtonPlace, ButtonStyle, Colour, Place } from './records';
import { writeColour } from './records';
import { type GamePart, toEvents, writeEvents } from './script';
import type { Typesetter } from './Typesetter';
import { NumberValue, TextValue } from './values';

const WHITE: Colour = [255, 255, 255];

/** What stands on a screen, or floats over the story. */
export interface Control {
  kind: 'button' | 'text' | 'number' | 'picture' | 'bar';
  x: number | NumberValue;
  y: number | NumberValue;
  /** Files of "Graphics/Other/": a picture, the digits of a number in one row, a bar and what fills it. */
  picture?: string | TextValue;
  fill?: string;
  value?: NumberValue | TextValue;
  most?: NumberValue;
  style?: ButtonStyle;
  /** Names a button's style by its number, counted from 1. */
  namedStyle?: NumberValue;
  colour?: Colour;
  events?: GamePart;
}

export const button = ({ style, x, y }: ButtonPlace, ...events: GamePart[]): Control => ({
  kind: 'button',
  style,
  x,
  y,
  events,
});

export const textOf = (value: TextValue, { x, y }: Place, colour = WHITE): Control => ({
  kind: 'text',
  value,
  x,
  y,
  colour,
});

/** Written in the game's font, or with a picture that has the ten digits side by side. */
export const numberOf = (value: NumberValue, { x, y }: Place, colour = WHITE, picture?: string): Control => ({
  kind: 'number',
  value,
  x,
  y,
  colour,
  picture,
});

export const pictureOf = (picture: string | TextValue, { x, y }: Place): Control => ({
  kind: 'picture',
  picture,
  x,
  y,
});

export const barOf = (
  value: NumberValue,
  most: NumberValue,
  { x, y, picture, fill }: Place & { picture: string; fill: string },
): Control => ({ kind: 'bar', value, most, x, y, picture, fill });

const indexOf = (value: number | NumberValue) => (value instanceof NumberValue ? value.index : value);

const SCREEN_KINDS = { button: 0, text: 1, number: 2, picture: 3, bar: 4 } as const;

function writeControl(writer: ByteWriter, control: Control): void {
  const {
    kind,
    picture = '',
    fill = '',
    value,
    most,
    style,
    namedStyle,
    colour = WHITE,
    events = [],
  } = control;
  const { x, y } = control;
  const isNamed = picture instanceof TextValue;
  const hasDigits = kind === 'number' && picture !== '';
  writeEvents(writer, events)
    .int(SCREEN_KINDS[kind], isNamed)
    .text(isNamed ? '' : picture, fill)
    .int(isNamed ? picture.index : 0, x instanceof NumberValue, indexOf(x), indexOf(y))
    .int(namedStyle !== undefined || hasDigits, namedStyle?.index ?? style?.index ?? value?.index ?? 0)
    .int(most?.index ?? 0);
  writeColour(writer, colour);
}

/** What the reader can't see or answer while a screen lies over it: lines, choices, and stories that are cut to. */
const isCovered = ({ code, argv }: GameEvent) =>
  TOLD_ON_STAGE.includes(code) || (code === StoryCode.CUT && argv[0] === '1');

/** A screen of the work's own: its controls lie over the story, which stands still. */
export class Screen {
  readonly controls: Control[] = [];
  private _before: GamePart = [];
  private _after: GamePart = [];

  constructor(
    readonly index: number,
    readonly name: string,
  ) {
    noteLine(this);
  }

  /** In the order in which they're drawn. */
  shows(...controls: Control[]): this {
    this.controls.push(...controls);
    return this;
  }

  /** What happens before anything is drawn. */
  startsWith(...parts: GamePart[]): this {
    this._before = parts;
    return this;
  }

  /** What happens once it's there. */
  goesOnWith(...parts: GamePart[]): this {
    this._after = parts;
    return this;
  }

  get events(): GameEvent[] {
    return toEvents([this._before, this._after, this.controls.map(({ events = [] }) => events)]);
  }

  write(writer: ByteWriter): void {
    const covered = this.events.find(isCovered);
    if (covered) {
      throw new Error(`nobody can read "${covered.argv}" behind the screen "${this.name}"`);
    }
    writeEvents(writer, this._before);
    writeEvents(writer, this._after);
    // The effect with which it comes and the ways out by mouse and key: players know none of them.
    writer.records(this.controls, writeControl).int(0, false, false);
  }
}

const FLOATING_KINDS = { picture: 0, text: 1, number: 2, bar: 3 } as const;

/** Controls that float over the story; a tap on one runs the events of all. */
export class FloatingControl {
  constructor(
    readonly index: number,
    readonly name: string,
    private readonly _place: Place,
    readonly controls: readonly Control[],
    private readonly _events: GamePart,
  ) {}

  get events(): GameEvent[] {
    return toEvents(this._events);
  }

  write(writer: ByteWriter, { set }: Typesetter): void {
    writeEvents(writer, set(this.events));
    writer.int(this._place.x, this._place.y).text(this.name).list(this.controls, writeFloating);
  }
}

function writeFloating(writer: ByteWriter, control: Control): void {
  const { kind, x, y, picture = '', fill = '', value, most, colour = WHITE } = control;
  if (kind === 'button') throw new Error('nothing that floats is a button: pictures are tapped');
  if (x instanceof NumberValue || y instanceof NumberValue) throw new Error('what floats has a fixed place');
  const isNamed = picture instanceof TextValue;
  const shown = kind === 'bar' ? most : value;
  writer
    .int(FLOATING_KINDS[kind], x, y)
    .text(isNamed ? '' : picture)
    .int(isNamed, isNamed ? picture.index : 0, shown?.index ?? 0, value?.index ?? 0)
    .text(kind === 'bar' ? fill : colour.join());
}

// What the story does with screens

const SCREENS = {
  menu: 10001,
  log: 10002,
  pictures: 10003,
  music: 10004,
  save: 10005,
  load: 10006,
  settings: 10007,
  exit: 10008,
  autoPlay: 10009,
  shop: 10010,
} as const;

/**
 * Opens one of the player's screens, or one of the work's own; the story waits for its end. `open('shop')` is the only way
 * to what the work sells. The galleries, `pictures` and `music`, are on the title, too, and the saves in the menu.
 */
export const open = (screen: Screen | keyof typeof SCREENS, fade = 0) =>
  event(StoryCode.OPEN_SCREEN, typeof screen === 'string' ? SCREENS[screen] : screen.index, frames(fade));

/** From a screen of the work's own. */
export const backToStory = (fade = 0) => event(StoryCode.BACK_TO_STORY, 0, fade > 0, frames(fade));
export const refresh = () => event(StoryCode.REFRESH_SCREEN);

const ALL = -1;

export const showFloating = (control?: FloatingControl) =>
  event(StoryCode.FLOATING_CONTROLS, true, 0, control?.index ?? ALL);
export const hideFloating = (control?: FloatingControl) =>
  event(StoryCode.FLOATING_CONTROLS, false, 0, control?.index ?? ALL);

/** Slots count from 1; "auto" is the one that the player keeps by itself. */
type Slot = number | 'auto';
const slotOf = (slot: Slot) => (slot === 'auto' ? -100 : slot);

export const saveTo = (slot: Slot) => event(StoryCode.SAVE_OR_LOAD, 0, slotOf(slot));
export const loadFrom = (slot: Slot, { deletes = false } = {}) =>
  event(StoryCode.SAVE_OR_LOAD, 1, slotOf(slot), deletes);

export const hideTextBox = () => event(StoryCode.HIDE_TEXT_BOXES);
