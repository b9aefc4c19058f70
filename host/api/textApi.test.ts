/*
 * Checks the text calls on a real stage, by measured sizes and by the colours of single pixels.
 * Each test gets a new stage of 200 by 100 with one of the two letter pictures in its files.
 * Measuring answers at once, but drawing and callbacks need frames, so tests let `stage.frames`
 * pass before they read pixels or count calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { coloredPicture } from '../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { HostApi } from '../HostApi';

/** Two letters beside each other on the first picture, one on the second. */
const LETTERS = [
  { character: 'a', page: 0, x: 0, y: 0, width: 10, height: 20 },
  { character: 'b', page: 0, x: 10, y: 0, width: 30, height: 20 },
  { character: 'c', page: 1, x: 0, y: 0, width: 8, height: 20 },
];
/**
 * The `page` of a letter is an index into this list. Only the first file is given to the stage, so
 * loading the second one fails.
 */
const PAGES = ['letters$1.png', 'letters$2.png'];

let stage: Stage;
let host: HostApi;

beforeEach(async () => {
  const files = { 'letters$1.png': coloredPicture('#ffffff', 40, 20) };
  stage = await openStage({ width: 200, height: 100, files });
  host = stage.host.api;
});
afterEach(() => stage.close());

function pixelAt(x: number, y: number): number[] {
  // Red, green, blue and alpha of one pixel of the first surface.
  return [...stage.machine.surfaces[0].canvas.getContext('2d').getImageData(x, y, 1, 1).data];
}

test('a global bitmap font sets the texts that ask for it, also those made before it came', async () => {
  // The third argument asks for the global bitmap font, which doesn't exist yet at this point.
  const early = host.SALText('ab', null, true);
  host.SAL_setTextColor(early, host.SALColor(0, 200, 0, 255));
  host.SAL_addElement(stage.canvas, early);
  await stage.frames();
  const loaded = vi.fn();
  host.SAL_setBitmapFont(stage.canvas, LETTERS, PAGES, loaded);
  expect(loaded).not.toHaveBeenCalled();
  // Sizes come from the letter table and not from the pictures: 10 + 30 wide and 20 high, before
  // anything has loaded.
  expect(host.SAL_getTextSize(early)).toEqual([40, 20]);
  await stage.frames(2);
  // The second picture is missing: the font is ready without it.
  expect(loaded).toHaveBeenCalledTimes(1);
  expect(stage.machine.lines.join()).toContain('letters$2.png');
  // The letters are 40 wide, so x 39 is still inside and takes the text colour in place of the
  // picture's white, while x 41 is empty.
  expect(pixelAt(39, 10)).toEqual([0, 200, 0, 255]);
  expect(pixelAt(41, 10)[3]).toBe(0);
  // The unknown '?' adds no width: 10 for 'a' and 8 for 'c', which counts although its picture is
  // missing.
  expect(host.SAL_getTextSize(host.SALText('a?c', null, true))).toEqual([18, 20]);
  // A text that doesn't ask for the global font keeps the measures of an ordinary one.
  expect(host.SAL_getTextSize(host.SALText('a'))).toEqual([12, 30]);
});

test('letters of a bitmap font have their outline and shadow behind them, in colours of their own', async () => {
  host.SAL_setBitmapFont(stage.canvas, LETTERS, PAGES);
  const text = host.SALText('ab', null, true);
  host.SAL_setTextColor(text, host.SALColor(0, 200, 0, 255));
  host.SAL_setPosition(text, 50, 50);
  host.SAL_addElement(stage.canvas, text);
  // The text covers x 50 to 90 and y 50 to 70, so the points lie 2 to its left, on the seam of
  // both letters, and 3 below it.
  const colors = async () => {
    await stage.frames(2);
    // Beside the text, within it where its letters meet, and below it.
    return [pixelAt(48, 60), pixelAt(60, 60), pixelAt(70, 73)];
  };
  const [red, green, blue, none] = [
    [255, 0, 0, 255],
    [0, 200, 0, 255],
    [0, 0, 255, 255],
    [0, 0, 0, 0],
  ];
  expect(await colors()).toEqual([none, green, none]);
  host.SAL_setTextStyle(text, { style: 1, width: 2, color: host.SALColor(255, 0, 0, 255) });
  // An outline of 2 reaches x 48 but not y 73, and the seam stays green because the outline lies
  // behind both letters.
  expect(await colors()).toEqual([red, green, none]);
  host.SAL_setTextStyle(text, { style: 2, color: host.SALColor(0, 0, 255, 255), offsetX: 3, offsetY: 3 });
  // The shadow moved down by 3 reaches the lowest point. The outline set before stays, so styles
  // add up.
  expect(await colors()).toEqual([red, green, blue]);
  // Outline and shadow don't count towards the size.
  expect(host.SAL_getTextSize(text)).toEqual([40, 20]);
  host.SAL_setTextFont(text, '黑体');
  host.SAL_resetElement(text, ' ');
  expect(await colors()).toEqual([none, none, none]);
});

test('a font of its own is given to single texts, and a family name takes it away again', async () => {
  // The last argument, false, keeps the font from becoming the global one, as the text that asks
  // for the global font shows below. The returned value is what SAL_setTextFont takes.
  const font = host.SAL_setBitmapFont(stage.canvas, LETTERS, PAGES, null, false);
  const text = host.SALText('b');
  host.SAL_setTextFont(text, font);
  expect(host.SAL_getTextSize(text)).toEqual([30, 20]);
  expect(host.SAL_getTextSize(host.SALText('b', null, true))).toEqual([12, 30]);
  host.SAL_setTextFont(text, '黑体');
  expect(host.SAL_getTextSize(text)).toEqual([12, 30]);
});

test('the caption of a button takes the text functions; other elements and destroyed texts pass them by', () => {
  const button = host.SALButton('', '', 'Yes');
  host.SAL_setTextFontSize(button, 40);
  // A button answers with the size of its caption, at the new font size.
  expect(host.SAL_getTextSize(button)).toEqual([60, 50]);
  const gone = host.SALText('gone');
  host.SAL_destroyElement(gone);
  // Each of these calls must return without throwing, and the size of what has no text is 0 by 0.
  for (const element of [null, undefined, gone, host.SALContainer(10, 10)]) {
    host.SAL_setTextColor(element, host.SALColor(1, 2, 3, 255));
    host.SAL_setTextFont(element, 'serif');
    host.SAL_setTextFontSize(element, 12);
    host.SAL_setTextStyle(element, { style: 3 });
    expect(host.SAL_getTextSize(element)).toEqual([0, 0]);
  }
});

test('a text is ready after the call, once, and never when it was destroyed before', async () => {
  const ready = vi.fn();
  const never = vi.fn();
  host.SALText('now', ready);
  // Destroyed in the same turn in which it was made, so before its callback could be due.
  host.SAL_destroyElement(host.SALText('gone', never));
  expect(ready).not.toHaveBeenCalled();
  // More frames than the callback needs, so a second call would show up as well.
  await stage.frames(3);
  expect(ready).toHaveBeenCalledTimes(1);
  expect(never).not.toHaveBeenCalled();
});
