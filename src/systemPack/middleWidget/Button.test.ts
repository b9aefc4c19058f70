/*
 * Places buttons on a stage opened afresh for each test and checks how picture and text fit each
 * other. A button goes through `button`, which waits some frames, or straight onto the stage where
 * completions are counted. Sizes are then read from the widget, and text positions from the stage.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { coloredPicture } from '../../../tests/kit/coloredPicture';
import { openWidgetStage, type WidgetStage } from '../../../tests/kit/scenes/widgetStage';
import type { Attributes } from '../interface/CultivateInterface';
import { Button } from './Button';

let opened: WidgetStage;

beforeEach(async () => {
  opened = await openWidgetStage({
    width: 800,
    height: 500,
    drawsOnDemand: true,
    files: { 'face.png': coloredPicture('#c00', 100, 60), 'wide.png': coloredPicture('#c00', 300, 60) },
  });
});
afterEach(() => opened.stage.close());

/**
 * `textRange` runs top, bottom, left, right, so 20 pixels stay free on either side: a text 200
 * wide needs 240.
 */
const growing = { check9Grid: 'true', scale9Grid: '10,10,10,10', textRange: '5,5,20,20' };

async function button(attributes: Attributes): Promise<Button> {
  const widget = opened.place(new Button(), { text: 'Buy', fontSize: 40, ...attributes });
  // The picture needs time to load: until it has a size, `_fitPicture` returns without fitting
  // anything.
  await opened.stage.frames(3);
  return widget;
}

/** Where the text begins, and how wide the button is drawn. */
function measures(widget: Button): number[] {
  const { stage } = opened;
  const left = Math.round(stage.find(String(widget.text))!.x);
  return [left, widget.width];
}

it('has its text in the middle of its picture', async () => {
  const widget = await button({ src: 'wide.png', alignHorizontal: 1, alignVertical: 1 });
  // 150 is half the picture's width of 300; 30 below is half its height of 60, and a precision of
  // -1 allows a difference under 5.
  expect(measures(widget)).toEqual([150, 300]);
  expect(opened.stage.find('Buy')!.y).toBeCloseTo(30, -1);
});

it('grows with its text, and shrinks with it, but never below its picture', async () => {
  const widget = await button({ src: 'face.png', ...growing });
  const textWidth = (text: string) => {
    // Setting the text fits the button at once, so the width can be read without another frame.
    widget.text = text;
    return widget.width;
  };
  const short = textWidth('Buy');
  const long = textWidth('Buy all of them now');
  expect(short).toBeGreaterThanOrEqual(100);
  expect(long).toBeGreaterThan(300);
  expect(textWidth('Buy them all')).toBeLessThan(long);
  expect(textWidth('A')).toBe(100);
});

it('is at least as wide as its picture, whatever its author says', async () => {
  const widget = await button({ src: 'wide.png', w: 200, ...growing });
  // The given 200 is less than the picture's 300, so `_fitPicture` takes 300 as the given size and
  // starts again.
  expect(widget.w).toBe(300);
});

it('is complete with each picture, with one that is missing, and without any', async () => {
  let completions = 0;
  const widget = new Button();
  // Listens before the button is placed, so that the completion without a picture counts too: one
  // for that, then one for each source.
  widget.addEventListener('loadcomplete', () => completions++);
  opened.place(widget, { text: 'Buy' });
  await opened.stage.frames(2);
  expect(completions).toBe(1);
  for (const src of ['face.png', 'nothing.png']) {
    widget.src = src;
    await opened.stage.frames(3);
  }
  expect(completions).toBe(3);
});

it('takes taps on its picture and its text', async () => {
  await button({ src: 'wide.png', clickEvents: 'buy', alignHorizontal: 1 });
  await opened.stage.tap(10, 10);
  await opened.stage.tapText('Buy');
  // Ten pixels beyond the right edge of the picture, so this tap adds no third entry.
  await opened.stage.tap(310, 10);
  expect(opened.scene.taps).toEqual(['buy', 'buy']);
});
