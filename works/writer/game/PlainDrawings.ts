import { LATIN_FONTS } from './font';
import type { ButtonPlace, ButtonStyle } from './records';

/** Everything is laid out for a game whose shorter side has so many pixels, and grows with it. */
const SHORT_SIDE = 720;

export const DARK = '#161b2e';
export const RAISED = '#2c3654';
export const LIT = '#d9a35b';
/** Pressed, when it's lit already. */
const BRIGHT = '#f2c98c';
const TEXT = '#f6efe0';
/** Light texts can be read on it. */
const DEEP = '#9c6528';
const PAPER = '#fbf5e9';
const FONT = `'Noto Sans CJK SC', 'PingFang SC', 'Microsoft YaHei', sans-serif`;

interface Size {
  width: number;
  height: number;
}

/** A line whose middle stands at a point; pixels. */
interface Caption {
  text: string;
  x: number;
  y: number;
  size: number;
}

/** A rectangle. */
interface Shape extends Size {
  fill?: string;
  opacity?: number;
  radius?: number;
}

export interface Drawing extends Shape {
  /** Lie on it. */
  shapes?: readonly (Shape & { x: number; y: number })[];
  /** Stands in the middle. */
  text?: string;
  textSize?: number;
  textColour?: string;
  captions?: readonly Caption[];
}

/** The height of a button's text, and how far below its middle a line has its feet. */
const LABEL = 0.42;
const FEET = 0.36;

const escaped = (text: string) =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replace(/[‘’]/g, `<tspan font-family="${LATIN_FONTS}">$&</tspan>`);

const rectangle = ({ width, height, fill = DARK, opacity = 1, radius = 0 }: Shape, x = 0, y = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ` +
  `fill-opacity="${opacity}"/>`;

function draw(drawing: Drawing): string {
  const { width, height, shapes = [], text, textColour = TEXT, captions = [] } = drawing;
  const size = drawing.textSize ?? Math.round(height * LABEL);
  const label = text ? [{ text, x: width / 2, y: height / 2, size }] : [];
  const lines = [...label, ...captions].map(
    line =>
      `<text x="${line.x}" y="${line.y + line.size * FEET}" font-size="${line.size}" text-anchor="middle" ` +
      `font-family="${FONT}" fill="${textColour}">${escaped(line.text)}</text>`,
  );
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">` +
    `${rectangle(drawing)}${shapes.map(shape => rectangle(shape, shape.x, shape.y)).join('')}` +
    `${lines.join('')}</svg>`
  );
}

/** What the plain drawings are painted with, where a work has colours of its own. */
export interface PlainColours {
  /** Behind everything, of buttons and cards, of what matters most, and of words. */
  dark?: string;
  raised?: string;
  lit?: string;
  text?: string;
}

const PLAIN: Required<PlainColours> = { dark: DARK, raised: RAISED, lit: LIT, text: TEXT };

type AddStyle = (name: string, normal: string, pressed: string) => ButtonStyle;

/** The drawings of works that bring none of their own, and the buttons made of them. */
export class PlainDrawings {
  /** By their paths. */
  readonly files: Record<string, string> = {};
  readonly width: number;
  readonly height: number;
  private readonly _unit: number;
  private _close?: ButtonPlace;

  constructor(
    { width, height }: Size,
    private readonly _addStyle: AddStyle,
    private readonly _colours: PlainColours = {},
  ) {
    this.width = width;
    this.height = height;
    this._unit = Math.min(width, height) / SHORT_SIDE;
  }

  px = (length: number) => Math.round(length * this._unit);

  private _draw(drawing: Drawing): string {
    const own = Object.entries(this._colours) as [keyof PlainColours, string][];
    return own.reduce((drawn, [name, colour]) => drawn.replaceAll(PLAIN[name], colour), draw(drawing));
  }

  /** Answers the file's name in its folder of "Graphics/". */
  drawing = (folder: string, name: string, settings: Drawing): string => {
    this.files[`Graphics/${folder}/${name}.svg`] = this._draw(settings);
    return `${name}.svg`;
  };

  style = (name: string, size: Size, text = '', look: Partial<Drawing> = {}): ButtonStyle => {
    const shape = { ...size, radius: this.px(14), text, textSize: look.textSize };
    return this._addStyle(
      name,
      this.drawing('Button', name, { ...shape, fill: RAISED, opacity: 0.94, ...look }),
      this.drawing('Button', `${name}-pressed`, {
        ...shape,
        fill: look.fill === LIT ? BRIGHT : LIT,
        textColour: DARK,
      }),
    );
  };

  /** What players ask with before an advert; they lay it out in pixels that are the same in every game. */
  drawAdverts(): void {
    const pictures: Record<string, Drawing> = {
      bg: { width: 420, height: 330, radius: 20 },
      icon: { width: 88, height: 88, radius: 44, fill: LIT, text: '▶', textColour: DARK },
      confirm: { width: 160, height: 60, radius: 14, fill: DEEP },
      cancel: { width: 160, height: 60, radius: 14, fill: RAISED },
      play: { width: 36, height: 36, radius: 18, fill: LIT, text: '▶', textColour: DARK },
    };
    for (const [name, drawing] of Object.entries(pictures))
      this.files[`Graphics/ad/${name}.png`] = this._draw(drawing);
  }

  /** Behind the name of who speaks; wider ones are for long names. */
  namePlate(width = 0): string {
    const usual = { width: this.px(220), height: this.px(56), radius: this.px(16), fill: RAISED };
    if (width <= usual.width) return this.drawing('UI', 'plain-name', usual);
    return this.drawing('UI', `plain-name-${width}`, { ...usual, width });
  }

  /** Behind the messages of a chat, which are black. */
  get bubble(): string {
    return this.drawing('UI', 'plain-bubble', { width: 48, height: 48, radius: 12, fill: PAPER });
  }

  /** In the corner of every page. */
  get close(): ButtonPlace {
    const size = this.px(84);
    const style = this._close?.style ?? this.style('plain-close', { width: size, height: size }, '×');
    this._close ??= style.at(this.width - size - this.px(24), this.px(24));
    return this._close;
  }

  /** Lies behind every page. */
  get shade(): string {
    const { width, height } = this;
    return this.drawing('UI', 'plain-page', { width, height, opacity: 0.9 });
  }
}
