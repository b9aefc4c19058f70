import type { ByteWriter } from './ByteWriter';

/** Pixels of the game. */
export interface Place {
  x: number;
  y: number;
}

export interface Area extends Place {
  width: number;
  height: number;
}

/** Red, green, blue and, where it isn't solid, how much it covers; each from 0 to 255. */
export type Colour = readonly [red: number, green: number, blue: number, alpha?: number];

/** The pictures of a button, at rest and pressed. Whatever is tapped has one of a game's styles, by its number. */
export class ButtonStyle {
  constructor(
    readonly index: number,
    readonly name: string,
    readonly normal: string,
    readonly pressed: string,
  ) {}

  at = (x: number, y: number): ButtonPlace => ({ style: this, x, y });
}

export interface ButtonPlace extends Place {
  style: ButtonStyle;
}

const LIBRARY = 1;

export const writeFile = (writer: ByteWriter, name: string) =>
  writer.record(record => record.int(LIBRARY).text(name));

const LOUD = 80;

export const writeSound = (writer: ByteWriter, name: string) =>
  writer.record(record => {
    writeFile(record, name);
    record.int(LOUD);
  });

export const writeArea = (writer: ByteWriter, { x, y, width, height }: Area) =>
  writer.record(record => record.int(x, y, width, height));

export const writeButton = (writer: ByteWriter, { style, x, y }: ButtonPlace) =>
  writer.record(record => record.int(style.index, x, y));

export const writePlace = (writer: ByteWriter, { x, y }: Place) => writer.int(x, y);

export const writeColour = (writer: ByteWriter, colour: Colour) => writer.text(colour.join());
