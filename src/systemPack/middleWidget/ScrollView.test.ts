import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { openWidgetStage, type WidgetStage } from '../../../tests/kit/scenes/widgetStage';
import { Container } from './Container';
import { ScrollView } from './ScrollView';

const SIDE = 500;
const SLOWLY = 150;

let opened: WidgetStage;
let content: Container;
let scroller: ScrollView;
let taps: number;

beforeEach(async () => {
  // As high as the design: 500 pixels of a finger are 1100 of the content.
  opened = await openWidgetStage({ width: SIDE, height: 2200 });
  taps = 0;
});
afterEach(() => opened.stage.close());

/** A view of 500 by 500 on something with a button that fills it. */
function scroll(orientation = 'vertical', length = 2000): void {
  content = new Container();
  const button = new Container();
  button.setWH(SIDE, length);
  button.click(() => taps++);
  content.setWH(...((orientation === 'vertical' ? [SIDE, length] : [length, SIDE]) as [number, number]));
  content.addChild(button);
  scroller = new ScrollView();
  scroller.orientation = orientation;
  scroller.content = content;
  scroller.setWH(SIDE, SIDE);
  opened.root.addChild(content);
  opened.root.addChild(scroller);
}

/** In design pixels of the content. */
const way = (pixels: number) => (pixels * 1100) / SIDE;

async function drag(from: number, to: number, { steps = 4, hold = 0 } = {}): Promise<void> {
  const { stage } = opened;
  await stage.press(250, from);
  for (let step = 1; step <= steps; step++) await stage.move(250, from + ((to - from) * step) / steps);
  await stage.wait(hold);
  await stage.release(250, to);
}

describe('a finger', () => {
  it('drags, and after a rest leaves the content where it is', async () => {
    scroll();
    await drag(400, 300, { hold: SLOWLY });
    const { y } = content;
    // The last step counts once more as the finger lifts.
    expect(y).toBeCloseTo(-way(125));
    await opened.stage.wait(500);
    expect(content.y).toBe(y);
  });

  it('throws the content, which comes to rest by itself, or at its end', async () => {
    scroll();
    await drag(400, 320);
    const left = content.y;
    await opened.stage.wait(2000);
    expect(content.y).toBeLessThan(left - 300);
    expect(content.y).toBeGreaterThan(-1500);
    for (let times = 0; times < 3; times++) await drag(450, 50);
    await opened.stage.wait(2000);
    expect(content.y).toBe(-1500);
    for (let times = 0; times < 4; times++) await drag(50, 450);
    await opened.stage.wait(2000);
    expect(content.y).toBe(0);
  });

  it('moves nothing that fits, and nothing across', async () => {
    scroll('vertical', 300);
    await drag(400, 100);
    expect(content.y).toBe(0);
    scroll('horizontal');
    await drag(400, 100);
    expect([content.x, content.y]).toEqual([0, 0]);
  });

  it('that leaves the view lets go', async () => {
    scroll();
    await drag(400, 600, { steps: 2 });
    const { y } = content;
    await opened.stage.wait(500);
    expect([content.y, scroller.$touchStatus]).toEqual([y, 0]);
  });
});

describe('what lies in the content', () => {
  it('takes taps, also of a finger that slips, but no drags', async () => {
    scroll();
    await drag(300, 300);
    await drag(300, 305);
    expect(taps).toBe(2);
    await drag(400, 300);
    expect(taps).toBe(2);
  });

  it('takes no touch that stops a quick glide, and the one after it', async () => {
    scroll('vertical', 20_000);
    await drag(450, 150);
    await opened.stage.tap(250, 250);
    expect(taps).toBe(0);
    const { y } = content;
    await opened.stage.wait(300);
    expect(content.y).toBe(y);
    await opened.stage.tap(250, 250);
    expect(taps).toBe(1);
  });
});
