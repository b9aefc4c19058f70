/*
 * Checks through rendered pixels, shared textures and page counts how texts obtain, share and
 * return glyphs. Each test opens its own store with a budget of two pages, writes texts onto one
 * stage and draws that stage to a small canvas. Glyphs get their cells during a draw, so counts
 * and textures are read only after one.
 */
import '../node/navigator';
import { Container } from 'pixi.js';
import { beforeAll, expect, test } from 'vitest';
import type { Machine } from '../Machine';
import { makeCanvas, preparePixi } from '../node/pixiInNode';
import { Painter } from '../scene/Painter';
import { TextElement } from '../scene/TextElement';
import { GlyphStore } from './GlyphStore';

const SIZE = 60;
const BUDGET = 2;
/** How many characters of this size the budget has room for, and how many it hasn't. */
const FEW = 200;
/**
 * A plain ideograph of size 60 needs about 66 by 73 pixels, which rounds to a cell of 80 by 80. A
 * page of 1024 holds 12 rows of 12, so two pages hold 288: 200 fit, 700 take five pages.
 */
const MANY = 700;

beforeAll(preparePixi);

/** A store with few pages, and a canvas that its texts are drawn on. */
async function openStore() {
  const machine = {
    webgl: false,
    density: 1,
    clock: { now: () => 0 },
    createCanvas: makeCanvas,
  } as unknown as Machine;
  const glyphs = new GlyphStore(machine, BUDGET);
  const painter = new Painter(machine, glyphs);
  await painter.ready;
  const canvas = makeCanvas(200, 100);
  painter.open(canvas);
  const stage = new Container();

  const write = (text: string): TextElement => {
    const element = new TextElement({ glyphs }, text);
    element.setFontSize(SIZE);
    stage.addChild(element.view);
    return element;
  };
  const draw = (): Buffer => {
    painter.draw(stage, canvas);
    return Buffer.from(canvas.getContext('2d').getImageData(0, 0, 200, 100).data);
  };
  return { glyphs, write, draw };
}

function ideographs(from: number, count: number): string {
  return String.fromCharCode(...Array.from({ length: count }, (_, index) => 0x4e00 + from + index));
}

test('texts of one look share their glyphs; another colour or size has its own', async () => {
  const { write, draw } = await openStore();
  const [first, second, other, larger] = ['雪', '雪', '雪', '雪'].map(write);
  other.setColor({ red: 0, green: 0, blue: 0, alpha: 255 });
  larger.setFontSize(SIZE + 1);
  draw();
  const textures = [first, second, other, larger].map(
    text => (text.view.children[0] as { texture?: unknown }).texture,
  );
  expect(textures[1]).toBe(textures[0]);
  expect(new Set(textures).size).toBe(3);
});

test('glyphs out of use make room for new ones, and those on show stay as they are', async () => {
  const { glyphs, write, draw } = await openStore();
  write('雪a');
  const before = draw();
  // Without this, two blank pictures would pass as equal at the end.
  expect(before.some(value => value > 0)).toBe(true);
  // Eight rounds ask for 1600 different glyphs, far beyond 288 cells, so cells must be reused
  // while the first text keeps its own.
  for (let round = 0; round < 8; round++) {
    const text = write(ideographs(round * FEW + 1, FEW));
    text.setVisible(false);
    draw();
    text.destroy();
  }
  expect(glyphs.pageCount).toBeLessThanOrEqual(BUDGET);
  expect(draw().equals(before)).toBe(true);
});

test('living texts get pages beyond the budget, which are given back afterwards', async () => {
  const { glyphs, write, draw } = await openStore();
  const text = write(ideographs(1, MANY));
  draw();
  expect(glyphs.pageCount).toBeGreaterThan(BUDGET);
  text.destroy();
  // Destroying a text only lowers use counts. Pages go when the next waiting text makes the store
  // sweep, so another text has to be written.
  write(ideographs(MANY + 1, FEW));
  draw();
  expect(glyphs.pageCount).toBeLessThanOrEqual(BUDGET);
});

test('a letter larger than a page is drawn all the same', async () => {
  const { write, draw } = await openStore();
  const text = write('雪');
  // The cell is about 1700 pixels high, so the store makes a page of that side instead of 1024.
  text.setFontSize(1500);
  text.setPosition(-700, -900);
  expect(draw().some(value => value > 0)).toBe(true);
});

test('an apostrophe leaves no gap in a word', async () => {
  const { glyphs } = await openStore();
  const font = glyphs.font('', SIZE, false);
  expect(font.widthOf('’')).toBeLessThan(SIZE / 3);
});
