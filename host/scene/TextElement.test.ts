import { afterEach, beforeEach, expect, test } from 'vitest';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { HostApi, HostElement, TextStyle } from '../HostApi';

const SIZE = 40;
const RED = [255, 0, 0] as const;
const BLUE = [0, 0, 255] as const;

let stage: Stage;
let host: HostApi;

beforeEach(async () => {
  stage = await openStage({ width: 600, height: 300 });
  host = stage.host.api;
});
afterEach(() => stage.close());

/** A red text on the stage; its top left corner at the point. */
function write(text: string, x = 0, y = 0, size = SIZE, ...styles: TextStyle[]): HostElement {
  const element = host.SALText('');
  host.SAL_resetElement(element, text);
  host.SAL_setTextColor(element, host.SALColor(...RED, 255));
  host.SAL_setPosition(element, x, y);
  host.SAL_setTextFontSize(element, size);
  for (const style of styles) host.SAL_setTextStyle(element, style);
  host.SAL_addElement(stage.canvas, element);
  return element;
}

/** Edges of what is drawn in a colour (right and bottom ones lie outside), and how many pixels that are. */
async function inkOf(color: readonly number[] = RED) {
  await stage.frames();
  const { canvas } = stage.machine.surfaces[0];
  const { data, width } = canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height);
  const ink = { left: Infinity, top: Infinity, right: 0, bottom: 0, pixels: 0 };
  for (let i = 0; i < data.length; i += 4) {
    if (data[i + 3] < 128 || color.some((value, channel) => Math.abs(data[i + channel] - value) > 60))
      continue;
    const x = (i / 4) % width;
    const y = Math.floor(i / 4 / width);
    ink.left = Math.min(ink.left, x);
    ink.top = Math.min(ink.top, y);
    ink.right = Math.max(ink.right, x + 1);
    ink.bottom = Math.max(ink.bottom, y + 1);
    ink.pixels++;
  }
  return ink;
}

test('draws a character where it stands, in its colour, and takes it away again', async () => {
  const text = write('国', 100, 50);
  const ink = await inkOf();
  // The frame of this ideograph nearly fills its square, which stands in the middle of a line of 50 pixels.
  expect(ink.left).toBeGreaterThan(100);
  expect(ink.left).toBeLessThan(108);
  expect(ink.right).toBeGreaterThan(132);
  expect(ink.right).toBeLessThan(140);
  expect(ink.top).toBeGreaterThan(55);
  expect(ink.bottom).toBeLessThan(96);
  expect(ink.bottom - ink.top).toBeGreaterThan(32);

  host.SAL_setTextColor(text, host.SALColor(...BLUE, 255));
  expect((await inkOf()).pixels).toBe(0);
  expect((await inkOf(BLUE)).pixels).toBeGreaterThan(0);

  host.SAL_resetElement(text, '');
  expect((await inkOf(BLUE)).pixels).toBe(0);
});

test('characters of one line stand on one line, whatever they and their sizes are', async () => {
  const bottoms: number[] = [];
  // Smaller ones are placed lower by the difference, as the players do it.
  for (const [character, size] of [
    ['H', 40],
    ['x', 40],
    ['n', 40],
    ['H', 62],
    ['E', 24],
  ] as const) {
    const text = write(character, 20, 30.4 + 62 - size, size);
    bottoms.push((await inkOf()).bottom);
    host.SAL_destroyElement(text);
  }
  expect(new Set(bottoms.slice(0, 3)).size).toBe(1);
  expect(Math.max(...bottoms) - Math.min(...bottoms)).toBeLessThanOrEqual(1);
});

test.each<[text: string, size: [number, number]]>([
  ['', [0, 0]],
  ['雪', [40, 50]],
  ['Ab', [40, 50]],
  ['雪，ab', [120, 50]],
  ['雪\n夜里', [80, 100]],
  ['雪\r\n夜\n', [40, 150]],
  // A pair of code units is drawn as one character.
  ['😀', [80, 50]],
])('tells the size of %j at once', (text, size) => {
  const element = write(text);
  expect(host.SAL_getTextSize(element)).toEqual(size);
  expect([host.SAL_getElementWidth(element), host.SAL_getElementHeight(element)]).toEqual(size);
});

test('line height and letter spacing count, and a new size alone brings back the font’s own line height', () => {
  const text = write('雪夜\n里');
  host.SAL_setTextFontSize(text, 20, 32, 5);
  expect(host.SAL_getTextSize(text)).toEqual([45, 64]);
  host.SAL_setTextFontSize(text, 20);
  expect(host.SAL_getTextSize(text)).toEqual([45, 50]);
});

test.each<[name: string, text: string, box: number, size: [number, number]]>([
  ['ideographs break anywhere', '一二三四五', 100, [80, 150]],
  ['a mark stays with the ideograph before it', '一二三。', 120, [80, 100]],
  ['a word moves whole', 'one two three', 160, [160, 100]],
  ['a word longer than a line is broken', 'abcdefghij', 100, [100, 100]],
  ['a character wider than the box stands alone', '一二', 15, [40, 100]],
  ['without a box nothing breaks', '一二三四五', 0, [200, 50]],
])('in a box %s', (_name, text, box, size) => {
  const element = write(text);
  host.SAL_setElementSize(element, box, 0);
  expect(host.SAL_getTextSize(element)).toEqual(size);
});

test('effects add up', async () => {
  const text = write('一', 100, 100);
  const plain = await inkOf();
  host.SAL_setTextStyle(text, { style: 3 });
  expect((await inkOf()).pixels).toBeGreaterThan(plain.pixels * 1.2);

  host.SAL_setTextStyle(text, { style: 1, width: 3, color: host.SALColor(...BLUE, 255) });
  const outline = await inkOf(BLUE);
  expect(outline.left).toBeLessThan(plain.left);
  expect(outline.bottom).toBeLessThan(plain.bottom + 6);

  host.SAL_setTextStyle(text, { style: 2, width: 0, color: BLUE, offsetX: 0, offsetY: 20 });
  const both = await inkOf(BLUE);
  expect(both.top).toBe(outline.top);
  expect(both.bottom).toBe(outline.bottom + 20);
  expect((await inkOf()).pixels).toBeGreaterThan(plain.pixels * 1.2);
});

test('the outline of a letter cuts into no other', async () => {
  const text = write('W', 100, 100, SIZE, { style: 1, width: 4, color: host.SALColor(...BLUE, 255) });
  const { pixels } = await inkOf();
  host.SAL_resetElement(text, 'WWW');
  expect((await inkOf()).pixels).toBeGreaterThan(pixels * 2.8);
});

test('underlined neighbours share one line without gaps, blanks included', async () => {
  let x = 10.6;
  for (const character of 'ab 一 c') {
    write(character, x, 20, 41.3, { style: 4 });
    x += 41.3 / (character === '一' ? 1 : 2);
  }
  await stage.frames();
  const { canvas } = stage.machine.surfaces[0];
  const { bottom, right } = await inkOf();
  const row = canvas.getContext('2d').getImageData(11, bottom - 1, right - 12, 1).data;
  expect([...row].filter((_value, index) => index % 4 === 3).every(alpha => alpha === 255)).toBe(true);
  expect(right).toBeGreaterThanOrEqual(Math.floor(x));
});

test('an anchored text keeps its middle where it is when it changes', async () => {
  const text = write('王', 300, 100);
  host.SAL_setElementAnchor(text, 0.5, 0);
  const { left, right } = await inkOf();
  expect(Math.abs((left + right) / 2 - 300)).toBeLessThan(3);
  host.SAL_resetElement(text, '王王王');
  const longer = await inkOf();
  expect(Math.abs((longer.left + longer.right) / 2 - 300)).toBeLessThan(3);
});
