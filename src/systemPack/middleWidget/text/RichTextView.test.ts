/*
 * Drags texts with a finger and checks how far they move. A subclass opens the protected text
 * container, whose position is what a drag changes. The box is 400 by 300, with lines of 50 pixels
 * from a font size of 40 and a line height of 125 percent, so a text can be dragged once it passes
 * six lines.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openWidgetStage, type WidgetStage } from '../../../../tests/kit/scenes/widgetStage';
import type { Attributes } from '../../interface/CultivateInterface';
import { RichTextView } from './RichTextView';

/** In which the text lies, to see where it is. */
class OpenText extends RichTextView {
  get place(): number[] {
    return [this._textContainer.x, this._textContainer.y];
  }
}

let opened: WidgetStage;

beforeEach(async () => {
  opened = await openWidgetStage({ width: 600, height: 600, drawsOnDemand: true });
});
afterEach(() => opened.stage.close());

/**
 * The break is a typed backslash and n, not a real line feed.
 */
const lines = (count: number) => Array.from({ length: count }, (_, at) => `line ${at + 1}`).join('\\n');

async function text(attributes: Attributes): Promise<OpenText> {
  const widget = opened.place(new OpenText(), {
    w: 400,
    h: 300,
    fontSize: 40,
    lineHeight: 125,
    ...attributes,
  });
  await opened.stage.frames(2);
  return widget;
}

async function drag(x: number, y: number): Promise<void> {
  const { stage } = opened;
  await stage.press(200, 150);
  // Goes in four steps, so that each move adds its own part of the way.
  for (let step = 1; step <= 4; step++) await stage.move(200 + (x * step) / 4, 150 + (y * step) / 4);
  await stage.release(200 + x, 150 + y);
}

it('a long text is dragged between its ends, shown in its box alone, and begins anew when it changes', async () => {
  const widget = await text({ text: lines(10), clickEvents: 'next' });
  expect(widget.textHeight).toBe(500);
  await drag(0, 100);
  expect(widget.place).toEqual([0, 0]);
  // Lines move up and down only, so the 50 sideways are dropped.
  await drag(50, -100);
  expect(widget.place).toEqual([0, -100]);
  // Another 420 upwards would pass the end; the text stops at 300 - 500 = -200.
  for (let times = 0; times < 3; times++) await drag(0, -140);
  expect(widget.place).toEqual([0, -200]);
  expect(opened.scene.taps).toEqual([]);
  await opened.stage.tap(200, 150);
  expect(opened.scene.taps).toEqual(['next']);
  // Eight lines are still longer than the box, so the return to 0 comes from the new layout.
  widget.text = lines(8);
  await opened.stage.frames();
  expect(widget.place).toEqual([0, 0]);
});

it('a short text stays, and columns are dragged sideways', async () => {
  const short = await text({ text: lines(2) });
  await drag(0, -100);
  expect(short.place).toEqual([0, 0]);
  short.dispose();
  const columns = await text({ text: '春眠不觉晓处处闻啼鸟'.repeat(8), composeType: 1 });
  const [start] = columns.place;
  // Columns begin at the right, so a wide text starts with its left part outside the box. Dragging
  // to the right brings that in, and the way down is ignored.
  expect(start).toBeLessThan(-100);
  await drag(100, 100);
  expect(columns.place).toEqual([start + 100, 0]);
});
