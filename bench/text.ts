import { Container, Graphics } from 'pixi.js';
import type { Host } from '../host/Host';
import type { Machine } from '../host/Machine';
import { Painter } from '../host/scene/Painter';
import { TextElement } from '../host/scene/TextElement';
import { GlyphStore } from '../host/text/GlyphStore';
import { DEFAULT_FONT_FAMILY } from '../host/text/TextFont';
import { typical } from './Figure';

const WIDTH = 1080;
const HEIGHT = 1920;
const FONT_SIZE = 44;
const TEXT_COUNT = 300;
const PER_ROW = 20;
const CELL = 52;

/** A few more run first, so that the code is warm. */
const ROUNDS = 20;
const WARM_UP = 5;

const FIRST_IDEOGRAPH = 0x4e00;
const BLACK = { red: 20, green: 20, blue: 20, alpha: 255 };

export interface TextTimes {
  /** Milliseconds that 300 texts of known characters add to a frame when they are made and drawn in it. */
  known: number;
  /** What 300 texts of new characters add to a frame, as a multiple of drawing such characters on a canvas once. */
  fresh: number;
}

function makeCanvas(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

/** The time until the pixels are there: a browser only notes down what it's told to draw until somebody looks. */
function timeOf(canvas: HTMLCanvasElement, draw: () => void): number {
  const start = performance.now();
  draw();
  canvas.getContext('2d')?.getImageData(0, 0, 1, 1);
  return performance.now() - start;
}

/** As much of a page as drawing texts takes; without WebGL. */
const MACHINE = {
  webgl: false,
  density: 1,
  clock: { now: () => performance.now() },
  createCanvas: makeCanvas,
} as unknown as Machine;

/** A frame of the host's texts on a plain scene, drawn by PixiJS on a 2D canvas. */
class TextScene {
  readonly canvas = makeCanvas(WIDTH, HEIGHT);
  private readonly _glyphs = new GlyphStore(MACHINE);
  private readonly _painter = new Painter(MACHINE, this._glyphs);
  private readonly _stage = new Container();

  async open(): Promise<void> {
    await this._painter.ready;
    this._painter.open(this.canvas);
    this._stage.addChild(new Graphics().rect(0, 0, WIDTH, HEIGHT).fill(0xf4f0e8));
  }

  /** Frames are quickest when they show nothing: makes sure that texts arrive on the canvas. */
  check(): void {
    const text = this._show('\u56fd', 0);
    this._painter.draw(this._stage, this.canvas);
    const { data } = this.canvas.getContext('2d')!.getImageData(0, 0, CELL, CELL);
    const reds = data.filter((_value, index) => index % 4 === 0);
    // Dark letters on a light ground; an untouched canvas reads as black all over.
    if (reds[0] < 200 || !reds.some(red => red < 100)) throw new Error('no text was drawn');
    text.destroy();
  }

  /** Milliseconds of a frame in which these characters appear, a text for each. */
  frame(characters: string): number {
    const texts: TextElement[] = [];
    const time = timeOf(this.canvas, () => {
      for (let i = 0; i < characters.length; i++) texts.push(this._show(characters[i], i));
      this._painter.draw(this._stage, this.canvas);
    });
    for (const text of texts) text.destroy();
    return time;
  }

  /** The calls that a player's rich text makes for each character. */
  private _show(character: string, place: number): TextElement {
    const text = new TextElement({ glyphs: this._glyphs } as Host, '');
    text.reset(character);
    text.setColor(BLACK);
    text.setPosition((place % PER_ROW) * CELL, Math.floor(place / PER_ROW) * CELL);
    text.setFontSize(FONT_SIZE, FONT_SIZE * 1.25);
    this._stage.addChild(text.view);
    return text;
  }
}

/** How long the browser itself takes to draw these characters. */
function drawPlainly(characters: string): number {
  const canvas = makeCanvas(WIDTH, HEIGHT);
  const context = canvas.getContext('2d')!;
  return timeOf(canvas, () => {
    context.font = `${FONT_SIZE}px ${DEFAULT_FONT_FAMILY}`;
    context.fillStyle = 'rgb(20,20,20)';
    for (let i = 0; i < characters.length; i++) {
      context.fillText(characters[i], (i % PER_ROW) * CELL, (Math.floor(i / PER_ROW) + 1) * CELL);
    }
  });
}

/** Measures the host's texts. Runs in a page; every character is drawn for the first time only once in it. */
export async function measureTexts(): Promise<TextTimes> {
  const scene = new TextScene();
  await scene.open();
  scene.check();
  let next = FIRST_IDEOGRAPH;
  const unseen = (): string => {
    const codes = Array.from({ length: TEXT_COUNT }, () => next++);
    return String.fromCharCode(...codes);
  };
  const known: number[] = [];
  const fresh: number[] = [];
  const browser: number[] = [];
  for (let round = -WARM_UP; round < ROUNDS; round++) {
    const characters = unseen();
    const empty = scene.frame('');
    const firstTime = scene.frame(characters) - empty;
    const secondTime = scene.frame(characters) - scene.frame('');
    const plainTime = drawPlainly(unseen());
    if (round < 0) continue;
    fresh.push(firstTime);
    known.push(secondTime);
    browser.push(plainTime);
  }
  return { known: typical(known), fresh: typical(fresh) / typical(browser) };
}
